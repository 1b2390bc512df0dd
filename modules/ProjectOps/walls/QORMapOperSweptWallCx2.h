#pragma once
#include <memory>

#include "NumKit/QORMathPoint.h"
#include "ProjectOps/walls/QORMapOperSweptWall.h"
#include "geometry/QORCrvParam.h"
#include "geometry/QOREdge.h"
#include "geometry/QORLine.h"
#include "geometry/operators/QORZRKJournalList.h"

class QORMapOperSweptWallCx2 : public QORMapOperSweptWall {
 public:
  QORMapOperSweptWallCx2(const QORGeoFactory_var& factory, int option, QORZRKJournalList* journal);
  QORMapOperSweptWallCx2(const QORGeoFactory_var& factory, const QORBody_var& profile1, const QORBody_var& profile2,
                         const QORBody_var& guides, int option, const QORMathDirection& direction1,
                         const QORMathDirection& direction2, double value, QORZRKJournalList* journal);

  void Run() override;
  QORBody* GetResult() override;
  void GetWallSkins(QORBody_var& other, QORBody_var& parallel) override;
  QORBody* MapOntoWall(QORBody_var body, QORBody_var fromWall, QORBody_var toWall, QORBody_var unused,
                       int mode) override;
  void GetSweepJournals(QORZRKJournalList*& first, QORZRKJournalList*& second) override;
  virtual ~QORMapOperSweptWallCx2();

 private:
  // Where a profile touches its guide.
  struct Contact {
    QOREdge_var edge;  // of the guide; empty when there is none
    double parameter = 0;
    QORMathPoint point;
  };

  // One smooth edge in the place of all edges of a wire.
  struct SmoothWire {
    QORBody_var body;
    QORCrvLimits limits;
    QORMathPoint start;
  };

  enum Direction { FromStart, OfLastEdge };

  // Where the flat wall stands.
  struct FlatWay {
    QORMathPoint start, end;
    QORMathDirection along;
    int orientation;  // as seen from the edge of the guide
  };

  struct Continuation {
    QORBody_var wire;
    bool isGuideAlone;  // the flat way does not follow it
  };

  double GuideLength() const;
  bool RunSide(int side, double length);
  SmoothWire Smoothen(const QORBody_var& body, Direction direction) const;
  Contact FindContact(const QORBody_var& profile, const QORBody_var& guide) const;
  static FlatWay FindFlatWay(const Contact& contact, const QORMathVector& direction, double length);
  void SweepFlat(const QORLine_var& line, int orientation);
  Continuation GoOn(const SmoothWire& guide, const FlatWay& way) const;
  void KeepSkins(int side, const QORBody_var& sweep, const QORMathDirection& along, bool isGuideAlone);

  QORBody_var LayOnWall(const QORBody_var& body, const QORBody_var& wall);
  QORBody_var CutByWall(const QORBody_var& body, const QORBody_var& wall);
  QORBody_var Carry(const QORBody_var& wires, const QORListValQORSurface_var& from, const QORListValQORSurface_var& to);
  QORBody_var FillInPlane(const QORBody_var& wires, const QORSurface_var& wall);

  QORGeoFactory_var m_Factory;
  int m_Option;  // as given, like the value below: no rule depends on them
  QORBody_var m_Profile1, m_Profile2, m_Guide1, m_Guide2;
  QORMathDirection m_Direction1{1, 0, 0}, m_Direction2{1, 0, 0};
  double m_Value = 0;
  QORBody_var m_Result, m_SkinParallel, m_SkinOther;
  QORBody_var m_ProfileWire, m_GuideWire, m_LineWire;  // of the last side; journals and results refer to them
  QORZRKJournalList* m_Journal;
  std::unique_ptr<QORZRKJournalList> ownJournal;  // when the caller has none
  QORZRKJournalList *m_SweepJournal2 = nullptr, *m_SweepJournal1 = nullptr;
  bool areJournalsTaken = false;  // by the caller, who deletes them
};
