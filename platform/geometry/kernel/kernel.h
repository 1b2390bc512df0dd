#pragma once
// The way between our objects and those of the modelling kernel. Only for source files of this library.
#include <Bnd_Box.hxx>
#include <Geom2d_Curve.hxx>
#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <Precision.hxx>
#include <Standard_Failure.hxx>
#include <TopoDS_Shape.hxx>
#include <gp_Ax2.hxx>
#include <gp_Ax3.hxx>
#include <gp_Pnt.hxx>
#include <gp_Trsf.hxx>
#include <gp_Vec.hxx>
#include <type_traits>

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
#include "geometry/QORVertex.h"
#include "geometry/errors.h"

class QORMathNonLinearTransformation;

namespace qor::kernel {
using qor::RaiseForeignCell, qor::RaiseInput, qor::RaiseOperand, qor::RaiseOperator;

// The kernel shape of a body or cell. Cells come in their own orientation. Raises QORInputError for anything else.
TopoDS_Shape ShapeOf(const QORGeometry_var& bodyOrCell);
// Of features and selections too, which answer a plane or a line without being of the kernel.
Handle(Geom_Surface) SurfaceOf(const QORSurface_var&);
Handle(Geom_Curve) CurveOf(const QORCurve_var&);
Handle(Geom2d_Curve) CurveOf(const QORPCurve_var&);

// A completed body on the shape. Kernel cells and surfaces that the container knows stay the objects they are. A shape
// moved by a location counts as new cells; copy when moving all the same, so that its surfaces are its own.
QORBody_var MakeBody(const QORGeoFactory_var&, const TopoDS_Shape&);

// The object of a kernel cell or surface; empty when the container does not know it. Seams and degenerate edges have
// none.
QORCell_var CellOf(const QORGeoFactory_var&, const TopoDS_Shape&);
QORSurface_var SurfaceOf(const QORGeoFactory_var&, const Handle(Geom_Surface) &);

// The same, but made when there is none: cells for open bodies, and geometry that stands alone.
QORCell_var MakeCell(const QORGeoFactory_var&, const TopoDS_Shape&);
QORSurface_var MakeSurface(const QORGeoFactory_var&, const Handle(Geom_Surface) &);
// The image of a surface of the kernel under a map that bends space, with a copy that follows it.
QORSurface_var MakeBentSurface(const QORGeoFactory_var&, const Handle(Geom_Surface) & copy,
                               const Handle(Geom_Surface) & base, const QORMathNonLinearTransformation&);
QORCurve_var MakeCurve(const QORGeoFactory_var&, const Handle(Geom_Curve) &, QORCrvLimits range = {});
QORPCurve_var MakePCurve(const QORSurface_var&, const Handle(Geom2d_Curve) &, const QORCrvLimits& range);

// Enters a point into the list that QORVertex::nextPoint walks.
void AddPoint(const QORVertex_var&, const QORPoint_var&);

inline constexpr double ModelSize = 100000, Resolution = 0.001;  // millimetres
inline constexpr double Farthest = 1e7;  // in files: far outside of a model, yet near enough to count turns
inline constexpr double SmoothAngle = 0.5 * QORDegreeToRadian;  // the most that tangent faces and edges may differ

// Raise QORInputError for what the model has no room for, and for numbers that are none.
void RequireLength(double length);
void RequireInModel(const QORMathPoint&);

inline gp_Pnt Kernel(const QORMathPoint& p) { return {p.GetX(), p.GetY(), p.GetZ()}; }

inline gp_Vec Kernel(const QORMathVector& v) { return {v.GetX(), v.GetY(), v.GetZ()}; }

gp_Ax3 Kernel(const QORMathAxis&);
gp_Ax3 Kernel(const QORMathPlane&);
gp_Trsf Kernel(const QORMathTransformation&);  // raises QORInputError when it is no similitude

inline QORMathPoint Math(const gp_Pnt& p) { return {p.X(), p.Y(), p.Z()}; }

inline QORMathVector Math(const gp_Vec& v) { return {v.X(), v.Y(), v.Z()}; }

inline QORMathVector Math(const gp_Dir& v) { return {v.X(), v.Y(), v.Z()}; }

QORMathBox Math(const Bnd_Box&);
QORMathTransformation Math(const gp_Trsf&);

[[noreturn]] void RaiseFailure(const Standard_Failure&);

// Runs work on the kernel; whatever it throws leaves as QOROperatorError.
template <class Work>
auto Run(Work&& work) {
  try {
    return work();
  } catch (const Standard_Failure& failure) {
    RaiseFailure(failure);
  }
}

void Shield(void (*call)(void*), void* data);

// Calls an algorithm of the kernel that may crash on difficult solids; then that, too, is a Standard_Failure. A crash
// leaves what the call has made as it is, without destructors. So nothing but the kernel's own code belongs in here:
// faults of ours must end the program.
template <class Call>
void Shielded(Call&& call) {
  Shield([](void* data) { (*static_cast<std::remove_reference_t<Call>*>(data))(); }, &call);
}

unsigned CountLeft();  // calls that were not brought to an end in this thread

// An algorithm that was left in the middle may be half changed, and would end the program when it is destroyed. It
// stays, as everything does that a crash leaves.
struct Disposal {
  unsigned before = CountLeft();

  template <class Kind>
  void operator()(Kind* algorithm) const {
    if (CountLeft() == before) delete algorithm;
  }
};

template <class Kind>
using Algorithm = std::unique_ptr<Kind, Disposal>;

template <class Kind, class... Arguments>
Algorithm<Kind> MakeAlgorithm(Arguments&&... arguments) {
  return Algorithm<Kind>(new Kind(std::forward<Arguments>(arguments)...));
}
}  // namespace qor::kernel
