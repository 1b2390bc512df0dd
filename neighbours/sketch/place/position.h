#pragma once
// Where a sketch lies: its place relative to the plane that it stands on, which may be none.
#include <optional>

#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "features/QORISpecObject.h"

QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORPlane)

namespace neighbours {
// Features answer as the geometry of their result. What comes from a file does so from now on.
void RestoreGeometry(const QORBaseUnknown_var& feature);
QORPlane_var PlaneOf(const QORBaseUnknown_var& support);  // empty when it answers as none

QORISpecObject_var SketchAround(const QORISpecObject_var& element);
QORISpecObject_var AxisOf(const QORISpecObject_var& sketch);  // raises an error when a file has lost it

bool StandsOnFace(const QORISpecObject_var& sketch);  // of a shape; it points out of the material

QORMathTransformation FrameOf(const QORMathPlane& plane);  // carries the plane z = 0 onto that plane
QORMathPlane PlaneOfAxis(const QORISpecObject_var& axis);  // in space; raises an error when the support is no plane
QORMathTransformation FrameOfAxis(const QORISpecObject_var& axis);  // carries the plane z = 0 onto that plane
// How people moved and turned it within its support since it came there, seen from the middle of a face.
QORMathTransformation DisplacementOf(const QORISpecObject_var& axis);
void MoveAxis(const QORISpecObject_var& axis, const QORMathTransformation& motion);
// As dimensions want it there: on another support it lies as before.
void PullAxis(const QORISpecObject_var& axis, const QORMathTransformation& motion);
QORMathTransformation SupportFrame(const QORISpecObject_var& axis);  // carries the plane z = 0 onto the support
// Where the former frame is, seen from that of today, when it only goes along with the plane as that rises. It is the
// same frame when the plane has turned.
QORMathTransformation KeptPlace(const QORMathTransformation& before, const QORMathTransformation& now);
// The support was there before. The axis stays in space, as whoever moved the support moves it, too.
void StayBehind(const QORISpecObject_var& axis, const QORMathTransformation& frameBefore);
// The axis stands on that plane from now on, or free in space where it is. On a flat face it lies in the middle, with
// its normal out of the material and its second direction upwards. The face that was picked, which may be one piece of
// what it stands on, tells where that is; without it all that is left of the face in the body does. It keeps its place
// instead where people expect that.
void SupportAxis(const QORISpecObject_var& axis, const QORBaseUnknown_var& support,
                 const QORBaseUnknown_var& picked = nullptr);
// The same in place of what it stood on. From plane to plane it lies as it did on the last one.
void ExchangeSupport(const QORISpecObject_var& axis, const QORBaseUnknown_var& support,
                     const QORBaseUnknown_var& picked);
// Whether the sketch took another support since it was solved last; asked once.
bool TakeResettled(const QORISpecObject_var& axis);
// On a support that is lost: where it was built last; nothing for a copy that never was.
std::optional<QORMathTransformation> LastFrame(const QORISpecObject_var& axis);
// What another part has drawn on a face lies on a copy of that, which is about to show the face at that place. It goes
// along as if it was drawn in the part of the face itself, also where the shape was turned in these ways since.
void FollowCopiedFace(const QORISpecObject_var& copy, const QORIBRepAccess_var& face,
                      const QORMathTransformation& place, int turns);
// The same for an axis on a copy of the whole solid, which has changed already.
void FollowCopiedSolid(const QORISpecObject_var& axis, const QORISpecObject_var& copy, int turns);
// As soon as its support has changed the axis has that frame in space.
void AwaitPlace(const QORISpecObject_var& axis, const QORMathTransformation& frame);
// The same where right and left change places.
void TurnAxis(const QORISpecObject_var& axis, const QORMathTransformation& frame);
void TakeAwaitedPlace(const QORISpecObject_var& axis);  // now that this is so
// If there is one: what carries the axis has moved before that.
void MoveAwaitedPlace(const QORISpecObject_var& axis, const QORMathTransformation& motion);
// Its frame after that exchange, for a plane or a picked face.
QORMathTransformation FrameInstead(const QORISpecObject_var& axis, const QORISpecObject_var& plane,
                                   const QORBaseUnknown_var& picked);
}  // namespace neighbours
