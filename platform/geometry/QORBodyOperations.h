#pragma once
// Changes of bodies: each makes a new one and leaves what it was given alone. Cells that an operation does not touch
// are the same objects in the new body. Raises QOROperatorError when there is no sound result.
#include "geometry/QORBody.h"
#include "geometry/QORGeoFactory.h"

class QORZRKJournalList;

namespace qor {
enum class Combination { Add, Remove, Intersect };

// Neighbouring faces that continue each other are one face afterwards. A tool that misses the body leaves nothing to
// intersect; adding it gives a body of two solids, removing it one with the cells of the body.
QORBody_var CombineBodies(const QORGeoFactory_var&, Combination, const QORBody_var& body, const QORBody_var& tool,
                          QORZRKJournalList* = nullptr);
// The same for the faces of one body, which is given up for the new one if there are any.
QORBody_var MergeFaces(const QORGeoFactory_var&, const QORBody_var& body, QORZRKJournalList*);
// As operations sum it up to judge what they make: quicker than QORMassProperties3D, and less exact.
double QuickVolumeOf(const QORBody_var&);

// Edges that continue one of these without a bend go with it. A chamfer has the same length on both faces. What people
// draw on its flat faces counts from where the origin of the given plane is seen on them; without one, from where they
// begin.
QORBody_var FilletEdges(const QORGeoFactory_var&, const QORBody_var& body, const QORListValQORCell_var& edges,
                        double radius, QORZRKJournalList* = nullptr, const QORMathPlane* about = nullptr);
QORBody_var ChamferEdges(const QORGeoFactory_var&, const QORBody_var& body, const QORListValQORCell_var& edges,
                         double length, QORZRKJournalList* = nullptr, const QORMathPlane* about = nullptr);
}  // namespace qor
