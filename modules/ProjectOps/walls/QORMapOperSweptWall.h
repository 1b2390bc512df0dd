#pragma once
// Walls are surfaces that a profile draws along a guide. This operator builds them with a flat copy of equal length,
// and carries what lies on one wall over to another.
#include "NumKit/QORMathDirection.h"
#include "geometry/QORBody.h"
#include "geometry/QORGeoFactory.h"

class QORZRKJournalList;

class QORMapOperSweptWall {
 public:
  virtual void Run() = 0;
  virtual QORBody* GetResult() = 0;  // the developed wall; like all bodies here without a reference for the caller
  // The wall as it is, and the flat one beside it that touches it where the profile stands.
  virtual void GetWallSkins(QORBody_var& other, QORBody_var& parallel) = 0;

  enum Mode {
    Fill = 0,      // the result is a face in the plane of the second wall
    Backward = 1,  // from the second wall onto the first
    Outline = 2    // the result is made of wires
  };

  // Solids are cut by the wall, faces and wires laid on it.
  virtual QORBody* MapOntoWall(QORBody_var body, QORBody_var fromWall, QORBody_var toWall, QORBody_var unused,
                               int mode) = 0;
  virtual void GetSweepJournals(QORZRKJournalList*& first, QORZRKJournalList*& second) = 0;  // now the caller's own

 protected:
  ~QORMapOperSweptWall() = default;  // see Remove
};

// The first two domains of the guide body go with the two profiles. Null without a factory.
QORMapOperSweptWall* CreateQORMapOperSweptWall(const QORGeoFactory_var& factory, const QORBody_var& profile1,
                                               const QORBody_var& profile2, const QORBody_var& guides, int option,
                                               const QORMathDirection& direction1, const QORMathDirection& direction2,
                                               double value, QORZRKJournalList* journal);
// An operator made in this way serves MapOntoWall alone.
QORMapOperSweptWall* CreateQORMapOperSweptWall(const QORGeoFactory_var& factory, int option,
                                               QORZRKJournalList* journal);
void Remove(QORMapOperSweptWall*& mapping);  // deletes the operator, if there is one, and empties the pointer
