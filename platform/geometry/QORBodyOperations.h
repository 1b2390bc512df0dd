#pragma once
// Changes of bodies: each makes a new one and leaves what it was given alone. Cells that an operation does not touch
// are the same objects in the new body. Raises QOROperatorError when there is no sound result.
#include <functional>

#include "NumKit/QORMathPlane.h"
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

// What people draw on a flat face in place of that edge or corner counts from where the plane's origin is seen on it.
using PlaneOfSource = std::function<QORMathPlane(const QORCell_var& source)>;

// Edges that continue one of these without a bend go with it. A chamfer has the same length on both faces. Without
// planes, what is drawn on flat faces counts from where these begin.
QORBody_var FilletEdges(const QORGeoFactory_var&, const QORBody_var& body, const QORListValQORCell_var& edges,
                        double radius, QORZRKJournalList* = nullptr, const PlaneOfSource& = {});
QORBody_var ChamferEdges(const QORGeoFactory_var&, const QORBody_var& body, const QORListValQORCell_var& edges,
                         double length, QORZRKJournalList* = nullptr, const PlaneOfSource& = {});
}  // namespace qor
