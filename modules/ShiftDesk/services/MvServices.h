#pragma once
// The motion that lays one picked element onto another, and what all commands that move components ask first. A
// rotation makes the first element parallel to the second, by the smaller turn; the translation then brings it there.
// Both start from a point of the first element, or from the one given.
#include "NumKit/QORMathTransformation.h"
#include "NumKit/QORMathVector.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "products/QORIProduct.h"

class QORMathPoint;

QORMathVector ComputePtPtTranslation(const QORPoint_var& point, const QORPoint_var& target);
QORMathVector ComputePtLnTranslation(const QORPoint_var& point, const QORLine_var& target);
QORMathVector ComputePtPlTranslation(const QORPoint_var& point, const QORPlane_var& target);
QORMathVector ComputeLnLnTranslation(const QORLine_var& line, const QORLine_var& target, const QORMathPoint* from);
QORMathVector ComputeLnPlTranslation(const QORLine_var& line, const QORPlane_var& target, const QORMathPoint* from);
QORMathVector ComputePlPlTranslation(const QORPlane_var& plane, const QORPlane_var& target, const QORMathPoint* from);
QORMathTransformation ComputeLnLnRotation(const QORLine_var& line, const QORLine_var& target,
                                          const QORMathPoint* about);
QORMathTransformation ComputeLnPlRotation(const QORLine_var& line, const QORPlane_var& target,
                                          const QORMathPoint* about);
QORMathTransformation ComputePlPlRotation(const QORPlane_var& plane, const QORPlane_var& target,
                                          const QORMathPoint* about);

// The place of what is worked in, and its inverse. Without an editor both stay as they are.
void GetRelativePosition(QORMathTransformation& active, QORMathTransformation& inverse);

// Whether to warn before the product is moved: it is fixed, and people still want to be told.
bool QORMvCheckFixT(const QORIProduct_var& product);

// Of the assembly settings; 0: nobody is warned.
int QORMvGetWarningWhenMovingFixT();
