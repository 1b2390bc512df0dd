#pragma once
// Where a copy was taken from, and where it is pasted: the way through the assembly, as people selected it.
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"

// Where people want the paste: the first of the targets. Null when there are none.
QORPathElement* FirstPathOf(const QORListValQORBaseUnknown_var* targets);
// From the selection, down to the feature, which is the nearest to the leaf that answers the interface. Else the
// feature's own path.
QORPathElement_var PathOfCopied(const QORISpecObject_var& feature, const char* interfaceName);
QORPathElement_var PathOfPaste(const QORISpecObject_var& part);  // leads at least to the part

bool PointsAtCurvedFace(const QORPathElement* path);

// What a sketch can stand on there: a plane, or a new feature of the container for a face. Empty when people point at
// neither, and an error when the face is not flat.
QORISpecObject_var PlaneForSketch(const QORPathElement* path, const QORBaseUnknown_var& container);
