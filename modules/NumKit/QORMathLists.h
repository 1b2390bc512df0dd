#pragma once
// Lists of maths values; those of pointers own nothing.
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPoint.h"
#include "system/lists.h"

class QORMathCircleArc2D;
class QORMathDirection2D;
class QORMathLine2D;
class QORMathPlane;
class QORMathPoint2D;
class QORMathTransformation;

using QORListValQORMathPoint = QORListVal<QORMathPoint>;
using QORListValQORMathLine = QORListVal<QORMathLine>;
using QORListPtrQORMathVector = QORListPtr<QORMathVector*>;
using QORListPtrQORMathLine = QORListPtr<QORMathLine*>;
using QORListPtrQORMathPlane = QORListPtr<QORMathPlane*>;
using QORListPtrQORMathTransformation = QORListPtr<QORMathTransformation*>;
using QORListPtrQORMathPoint2D = QORListPtr<QORMathPoint2D*>;
using QORListPtrQORMathDirection2D = QORListPtr<QORMathDirection2D*>;
using QORListPtrQORMathLine2D = QORListPtr<QORMathLine2D*>;
using QORListPtrQORMathCircleArc2D = QORListPtr<QORMathCircleArc2D*>;
