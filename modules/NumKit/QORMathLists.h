#pragma once
// Lists of maths values; those of pointers own nothing.
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPoint.h"
#include "system/lists.h"

class QORMathPlane;
class QORMathTransformation;

using QORListValQORMathPoint = QORListVal<QORMathPoint>;
using QORListValQORMathLine = QORListVal<QORMathLine>;
using QORListPtrQORMathVector = QORListPtr<QORMathVector*>;
using QORListPtrQORMathLine = QORListPtr<QORMathLine*>;
using QORListPtrQORMathPlane = QORListPtr<QORMathPlane*>;
using QORListPtrQORMathTransformation = QORListPtr<QORMathTransformation*>;
