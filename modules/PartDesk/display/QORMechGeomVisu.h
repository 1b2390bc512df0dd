#pragma once
// The display of every element in space: shapes, solids, points, lines, planes. It shows one of three things:
//   - what of it leads to the current feature, when that lies inside of this element: the sketch that is drawn for a
//   pad
//   - the geometry of its result
//   - of a boolean operation the other body, as long as nobody asks for the result
// A body draws one of its shapes: that which stands for its solid (QORMechToolVisu). Its faces come from several
// shapes, and each shape colours its own.
#include "PartDesk/display/QORMMVisu.h"
#include "PartDesk/interfaces/QORI3DCstVisuAppender.h"
#include "PartDesk/interfaces/QORI3DVisuAttribute.h"
#include "PartDesk/interfaces/QORIMMUIRestore.h"
#include "PartDesk/interfaces/QORIVisuFlag.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORIBRepAccess)
class QORCstShapeVisu;

class QORMechGeomVisu
    : public qor::Answers<QORMMVisu, QORI3DVisuAttribute, QORIMMUIRestore, QORI3DCstVisuAppender, QORIVisuFlag> {
  QOR_CLASS(QORMechGeomVisu, QORMMVisu)
  QORMechGeomVisu();
  ~QORMechGeomVisu() override;

  static QORMechGeomVisu* Of(QORBaseUnknown* element);  // borrowed; null for what has another display

  // --- QORI3DGeoVisu ---
  QORRep* GetRep() override;
  QORRep* BuildRep() override;
  int ModifyRep(const QORNotification& notice) override;
  int BuildRepPath(QORPathElement& path, QORRepPath& reps) override;
  int BuildHighlightLook(QORPathElement& path, QORRepPath& reps) override;
  int DecodeGraphic(QORRepPath& picked, QORPathElement& path) override;

  void SetGraphicAttribut() override;
  int Restore() override;  // after an undo that brought the element back

  QORCstShapeVisu* GetCstVisu() override;

  void SetFlag(int* rebuild) override { rebuildFlag = *rebuild; }

  int GetFlag() override { return rebuildFlag; }

  void SelfDeathHappening() override;
  void ContainerRemoved() override;
  void FeatureRemoved(QORBaseUnknown* removed) override;

  virtual int ReleaseSubscriptions();
  // What stands for the element in the picture; both may stay empty.
  virtual void GetRepresentative(QORISpecObject_var& feature, QORBody_var& body);

  int IsUpdateWatched() const { return updateWatched; }

  int HasDrawnOwn() const { return drawOwn != 0; }

  void TakeVisuFather();

 private:
  void Subscribe();
  void WatchUpdate();
  void OnUpdate(const char*, void*, QORNotification*, void*, long);

  void ChangeRep(QORRep* bag);
  int DrawOwnGeometry(QORMMUIRepBag& bag);
  void TellOperand(int flag);  // that the current feature changed

  void ForceColorOnShape();
  void ForceColorOnFaces();
  void ShowOutOfDate();

  QORBaseUnknown_var FindGeometry() const;  // the first of the result
  QORIBRepAccess_var Select(QORBaseUnknown* cell) const;
  QORISpecObject_var FindInitialFeature(const QORIBRepAccess_var& selection) const;
  void AddInitialFeature(QORPathElement& path, const QORISpecObject_var& initial) const;

  using Action = int (QORIVisu::*)(QORPathElement&, QORRepPath&);
  bool AddCells(QORPathElement& path, QORRepPath& reps, Action action);
  template <class Default>
  int GenericRepPath(QORPathElement& path, QORRepPath& reps, Action action, Default&& byDefault);

  int updateWatched = 0;
  int drawOwn = 0;      // before a redraw: 1 to draw the geometry; afterwards what was drawn of it
  int rebuildFlag = 0;  // 1: redraw before the representation is given next
  QORBaseUnknown_var visuFather;
  qor::Var<QORCstShapeVisu> cstVisu;
};
