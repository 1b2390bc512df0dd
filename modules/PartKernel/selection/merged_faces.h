#pragma once
// Where the faces of several shapes lie flush, they are one. Whoever picks that face means the shape at that place.
#include "PartKernel/interfaces/QORIBRepAccess.h"

class QORBrpObject;
class QORBrpScope;
class QORMathPoint;
class QORReportSelect;

bool IsMerged(const QORIBRepAccess_var& face);

// The same face or edge by the name of the shape that lies at that place, told in the coordinates of the part.
QORIBRepAccess_var PartAt(const QORIBRepAccess_var& face, const QORMathPoint& place);
// The face for those to whom it is one, such as its colour.
QORIBRepAccess_var WholeFace(const QORIBRepAccess_var& part);

// Which of the nodes that were merged into the one of a face the selector names; the same node when it was none.
QORBrpObject* NamedPart(QORReportSelect* selector, QORBrpObject* node);
