#pragma once
// Local geometry of curves and surfaces from their derivatives at a point: V1, V2, V3 of a curve, Su, Sv, Suu, Suv, Svv
// of a surface. Where a length to divide by is null, SingularPoint is raised and nothing is written.
#include "NumKit/QORMathVector.h"
#include "NumKit/plane/QORMathDirection2D.h"

QORMathVector Binormal(const QORMathVector& V1, const QORMathVector& V2);
QORMathVector MainNormal(const QORMathVector& V1, const QORMathVector& V2);
double Curvature(const QORMathVector& V1, const QORMathVector& V2);
double Curvature(const QORMathVector2D& V1, const QORMathVector2D& V2);  // positive when it turns counter-clockwise
double Torsion(const QORMathVector& V1, const QORMathVector& V2, const QORMathVector& V3);

QORMathVector SurfaceNormal(const QORMathVector& Su, const QORMathVector& Sv);
long IsARegularParam(const QORMathVector& Su, const QORMathVector& Sv);
void FirstFundamentalForm(const QORMathVector& Su, const QORMathVector& Sv, double& E, double& F, double& G);
void SecondFundamentalForm(const QORMathVector& Su, const QORMathVector& Sv, const QORMathVector& Suu,
                           const QORMathVector& Suv, const QORMathVector& Svv, double& L, double& M, double& N);
double GaussianCurvature(const QORMathVector& Su, const QORMathVector& Sv, const QORMathVector& Suu,
                         const QORMathVector& Suv, const QORMathVector& Svv);
double MeanCurvature(const QORMathVector& Su, const QORMathVector& Sv, const QORMathVector& Suu,
                     const QORMathVector& Suv, const QORMathVector& Svv);
// Along a direction of the parameters; 0 for a null one.
unsigned char NormalCurvature(const QORMathVector& Su, const QORMathVector& Sv, const QORMathVector& Suu,
                              const QORMathVector& Suv, const QORMathVector& Svv, const QORMathVector2D& direction,
                              double& curvature);
// The greater one first, each with its direction in the plane of the parameters.
void PrincipalCurvatures(const QORMathVector& Su, const QORMathVector& Sv, const QORMathVector& Suu,
                         const QORMathVector& Suv, const QORMathVector& Svv, double& curvature1,
                         QORMathDirection2D& direction1, double& curvature2, QORMathDirection2D& direction2);
