#pragma once
// The way between our objects and those of the modelling kernel. Only for source files of this library.
#include <Geom2d_Curve.hxx>
#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <Standard_Failure.hxx>
#include <TopoDS_Shape.hxx>
#include <gp_Ax2.hxx>
#include <gp_Ax3.hxx>
#include <gp_Pnt.hxx>
#include <gp_Trsf.hxx>
#include <gp_Vec.hxx>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "geometry/QORCurve.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORPCurve.h"
#include "geometry/QORPoint.h"
#include "geometry/QORSurface.h"
#include "geometry/errors.h"

namespace qor::kernel {
// The kernel shape of a body or cell. Cells come in their own orientation. Raises QORInputError for anything else.
TopoDS_Shape ShapeOf(const QORGeometry_var& bodyOrCell);
// Of features and selections too, which answer a plane or a line without being of the kernel.
Handle(Geom_Surface) SurfaceOf(const QORSurface_var&);
Handle(Geom_Curve) CurveOf(const QORCurve_var&);
Handle(Geom2d_Curve) CurveOf(const QORPCurve_var&);

// A completed body on the shape. Kernel cells, surfaces and curves that the container knows stay the objects they are;
// so never hand over a shape with a location (copy when moving), else a moved cell is taken for its source.
QORBody_var MakeBody(const QORGeoFactory_var&, const TopoDS_Shape&);

// The objects of a kernel cell, surface or curve that stands in a completed body; empty when there is none. Seams,
// degenerate edges and the vertices that only close an edge have objects too, but are in no body's table.
QORCell_var CellOf(const QORGeoFactory_var&, const TopoDS_Shape&);
QORSurface_var SurfaceObject(const QORGeoFactory_var&, const Handle(Geom_Surface) &);
QORCurve_var CurveObject(const QORGeoFactory_var&, const Handle(Geom_Curve) &);

// New geometry in the container on a kernel surface, curve or p-curve, or the object that stands on it already.
QORSurface_var MakeSurface(const QORGeoFactory_var&, const Handle(Geom_Surface) &);
QORCurve_var MakeCurve(const QORGeoFactory_var&, const Handle(Geom_Curve) &);
QORPCurve_var MakePCurve(const QORGeoFactory_var&, const QORSurface_var&, const Handle(Geom2d_Curve) &,
                         const QORCrvLimits&);

inline gp_Pnt Kernel(const QORMathPoint& p) { return {p.GetX(), p.GetY(), p.GetZ()}; }
inline gp_Vec Kernel(const QORMathVector& v) { return {v.GetX(), v.GetY(), v.GetZ()}; }
gp_Ax3 Kernel(const QORMathAxis&);
gp_Ax3 Kernel(const QORMathPlane&);
gp_Trsf Kernel(const QORMathTransformation&);  // raises QORInputError when it is no similitude
inline QORMathPoint Math(const gp_Pnt& p) { return {p.X(), p.Y(), p.Z()}; }
inline QORMathVector Math(const gp_Vec& v) { return {v.X(), v.Y(), v.Z()}; }
inline QORMathVector Math(const gp_Dir& v) { return {v.X(), v.Y(), v.Z()}; }

// Runs work on the kernel; whatever it throws leaves as QOROperatorError.
template <class Work>
auto Run(Work&& work) {
  try {
    return work();
  } catch (const Standard_Failure& failure) {
    RaiseOperator(failure.GetMessageString(), __FILE__, __LINE__);
  }
}
}  // namespace qor::kernel
