#pragma once
#include <optional>
#include <vector>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "features/QORISpecObject.h"

namespace qor::naming {
struct Label;
}  // namespace qor::naming

namespace neighbours {
QORMathTransformation Sideways();  // a mirror: in the plane of a sketch right and left change places

// How the axes of a sketch lie to those that it comes to. With dimensions to the solid, planes lie alike up to 60
// degrees, else only when they are parallel. What looks the other way is mirrored, and so seen where it was, or it
// turns over.
enum class Side { Front, Back, Over, Other };
Side SideOf(const QORISpecObject_var& sketch, const QORMathTransformation& before, const QORMathTransformation& now);

// Whether all shapes that are drawn from it meet that face.
bool GoesThroughTo(const QORISpecObject_var& sketch, const QORIMfBRep_var& face);

enum class Keeping { Goes, Stays, TurnsOver, TurnsAlone };

bool IsTied(const QORISpecObject_var& sketch);  // it, or what stands on its shapes, has dimensions to the solid
// The sketch stands on shapes of the other one, and has dimensions to geometry that does not go along with that.
bool IsTiedBeside(const QORISpecObject_var& carrier, const QORISpecObject_var& sketch);

// The ways in which a sketch was turned over, and not back again: with what stands on its shapes, or while that stayed.
enum Turned { WithUsers = 1, Alone = 2 };

int TurnsOf(const QORISpecObject_var& sketch);

// Instead of going to that frame in space, on that face, the axis of a sketch keeps its place there, as far as the
// drawing is seen along the normal, from either side. One that comes to look the other way is turned over, with all
// that stands on its shape; but a slot that goes through to that face stays the same one, with all that is on it.
Keeping KeepPlace(const QORISpecObject_var& axis, const QORMathTransformation& frame, const QORIMfBRep_var& face,
                  bool isSeen);

// Where the shapes of a sketch begin: its place in space, and by name the faces that they may meet there. That is the
// face that it stands on. On a plane it is all that lie in it, the one that is nearest to the drawing first.
struct Ground {
  std::optional<QORMathTransformation> frame;
  std::vector<const qor::naming::Label*> faces;
};

Ground GroundOf(const QORISpecObject_var& sketch);

// The sketch has come from there. Edges where its shapes met that ground are where they meet the new one, and those at
// their far end the other way round: whoever picked them goes along.
void TakeRimsAlong(const QORISpecObject_var& sketch, const Ground& from);

// The sketch has moved. What stands on its shapes goes along, also where it still awaits its place in space.
void TakeAwaitingAlong(const QORISpecObject_var& sketch, const QORMathTransformation& motion);

// A sketch goes where that mirror carries it, with all that stands on its shapes; or only what stands on the shape.
void MirrorDrawing(const QORISpecObject_var& sketch, const QORMathTransformation& mirror);
void MirrorUsers(const QORISpecObject_var& shape, const QORMathTransformation& mirror);
void CarryUsers(const QORISpecObject_var& shape, const QORMathTransformation& motion);  // no mirror
// Who stands on one end of a prism stands on the other one from now on.
void ExchangeEnds(const QORISpecObject_var& prism);
}  // namespace neighbours
