#include "PartDesk/dimensions/placing/element_geometry.h"

#include <memory>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathTransformation.h"
#include "NumKit/plane/QORMathDirection2D.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartKernel/errors/mf_assert.h"
#include "features/QORISpecObject.h"
#include "geometry/QORCircle.h"
#include "geometry/QORElementarySurface.h"
#include "geometry/QORIOrientation.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "knowledge/outside/QORI2DCircle.h"
#include "knowledge/outside/QORI2DCurve.h"
#include "knowledge/outside/QORI2DEllipse.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORI2DPoint.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/sketch_plane.h"
#include "products/QORIConnector.h"
#include "scene/QOR3DRep.h"
#include "scene/QORI3DGeoVisu.h"

namespace qor {
using Geometry = ElementGeometry;

// Geometry that reaches farther than this counts as having no ends.
static constexpr double Far = 99999;

// --- In a sketch ---

static void ReadSketchCurve(const QORI2DCurve_var& curve, const QORMathPlane& plane, Geometry& read) {
  QORMathPoint2D start, end;
  curve->GetStartPoint(start);
  curve->GetEndPoint(end);
  read.first = plane.EvalPoint(start.GetX(), start.GetY());
  read.second = plane.EvalPoint(end.GetX(), end.GetY());
  read.centre = (read.first + read.second) / 2;
  read.direction = read.second - read.first;
  read.bounded = curve->IsBounded();
  read.closed = curve->IsClosed();
  read.kind = Geometry::SketchCurve;
}

static void ReadEllipse(const QORI2DEllipse_var& ellipse, const QORMathPlane& plane, Geometry& read) {
  QORMathPoint2D centre;
  QORMathDirection2D major;
  ellipse->GetCenter(centre);
  ellipse->GetMajorDirection(major);
  double x, y;
  major.GetCoord(x, y);
  read.kind = Geometry::Ellipse;
  read.centre = plane.EvalPoint(centre.GetX(), centre.GetY());
  QORMathVector along = x * plane.GetFirstDirection() + y * plane.GetSecondDirection();
  read.first = read.centre + ellipse->GetMajorRadius() * along;
  read.second = read.centre + ellipse->GetMinorRadius() * (along ^ read.normal);
  read.direction = along;
}

static Geometry ReadSketchElement(const QORBaseUnknown_var& element) {
  QORI2DWFGeometry_var drawn = element;
  QORISketch_var sketch = drawn ? drawn->GetSketch() : nullptr;
  Geometry read;
  if (!sketch) return read;
  read.plane = qor::PlaneOf(sketch);
  read.normal = read.plane.GetNormal();
  read.onSketch = true;
  QORMathPoint2D place;
  if (QORI2DPoint_var point = element) {
    point->GetPoint(place);
    read.kind = Geometry::Point;
    read.first = read.second = read.centre = read.plane.EvalPoint(place.GetX(), place.GetY());
    return read;
  }
  QORI2DCurve_var curve = element;
  if (!curve) return read;
  ReadSketchCurve(curve, read.plane, read);
  if (QORI2DLine_var(element)) {
    read.kind = Geometry::Line;
  } else if (QORI2DCircle_var circle = element) {
    circle->GetCenter(place);
    read.kind = Geometry::Circle;
    read.centre = read.plane.EvalPoint(place.GetX(), place.GetY());
    read.direction = read.first - read.centre;
  } else if (QORI2DEllipse_var ellipse = element) {
    ReadEllipse(ellipse, read.plane, read);
  }
  return read;
}

// --- In space ---

// Fills what the geometry tells. The centre is the place of the connector so far, the orientation may be empty.
static void ReadLine(const QORLine_var& line, const QORIOrientation_var& orientation, Geometry& read) {
  QORMathPoint origin = read.centre;
  read.kind = Geometry::Line;
  read.direction = line->GetDirection();
  QORCrvLimits limits = line->limits();
  read.bounded = limits.low < limits.high;
  if (!read.bounded) {
    read.centre = line->GetOrigin();
    read.first = read.centre - read.direction;
    read.second = read.centre + read.direction;
  } else {
    read.first = line->point(limits.low);
    read.second = line->point(limits.high);
    QORMathPoint middle = (read.first + read.second) / 2;
    if (orientation) read.centre = orientation->GetCenter(nullptr);
    if (!orientation || read.centre.DistanceTo(origin) > Far)
      read.centre = Projection(origin, QORMathLine(line->GetOrigin(), read.direction));
    if (read.first.DistanceTo(middle) > Far) {
      read.first = read.centre + read.direction;
      read.second = read.centre - read.direction;
    }
  }
  QORMathVector across = read.direction ^ QORMathK;
  read.normal = across.SquareNorm() < 1e-14 ? QORMathJ : QORMathDirection(across);
}

static void ReadPlane(const QORPlane_var& plane, const QORIOrientation_var& orientation, Geometry& read) {
  QORMathPlane own = plane->GetMathPlane();
  read.kind = Geometry::Plane;
  read.normal = own.GetNormal();
  if (orientation && orientation->GetOrientation(nullptr) == -1) read.normal = -read.normal;
  read.first = read.second = read.centre = orientation ? orientation->GetCenter(nullptr) : own.GetOrigin();
  read.plane = QORMathPlane(read.centre, read.normal);
  read.direction = own.GetFirstDirection();
}

static void ReadSurface(const QORElementarySurface_var& surface, const QORIOrientation_var& orientation,
                        Geometry& read) {
  QORMathAxis axis = surface->GetAxis();
  read.kind = Geometry::Surface;
  read.direction = read.normal = axis.GetThirdDirection();
  read.first = read.second = read.centre = orientation ? orientation->GetCenter(nullptr) : axis.GetOrigin();
  read.plane = QORMathPlane(read.centre, read.normal);
}

static void ReadCircle(const QORCircle_var& circle, Geometry& read) {
  QORCrvLimits limits = circle->limits();
  bool open = limits.low < limits.high;
  read.kind = Geometry::Circle;
  read.plane = circle->plane();
  read.normal = read.plane.GetNormal();
  read.centre = read.plane.GetOrigin();
  read.closed = circle->isClosed();
  read.bounded = true;
  read.first = circle->point(open ? limits.low : circle->startAngle());
  read.second = circle->point(open ? limits.high : circle->endAngle());
  read.direction = read.first - read.centre;
}

static Geometry ReadConnected(const QORIConnector_var& connector) {
  std::unique_ptr<QORMathTransformation> place(connector->GiveContext());
  MfAssert(place.get(), "mat != NULL");
  Geometry read;
  read.first = read.second = read.centre = *place * QORMathO;
  auto found = connector->Evaluate(QORGeometry::ClassName(), place.get());
  if (!found.Size()) return read;
  const QORBaseUnknown_var& geometry = found[1];
  QORIOrientation_var orientation = geometry;
  if (QORPoint_var point = geometry) {
    read.kind = Geometry::Point;
    read.first = read.second = read.centre = point->GetPoint();
  } else if (QORLine_var line = geometry) {
    ReadLine(line, orientation, read);
  } else if (QORPlane_var plane = geometry) {
    ReadPlane(plane, orientation, read);
  } else if (QORCircle_var circle = geometry) {
    ReadCircle(circle, read);
  } else if (QORElementarySurface_var surface = geometry) {
    ReadSurface(surface, orientation, read);
  }
  return read;
}

// Anything else is where it shows.
static Geometry ReadDisplayed(const QORBaseUnknown_var& element) {
  QORISpecObject_var feature = element;
  for (QORBaseUnknown_var shown :
       {QORBaseUnknown_var(feature), QORBaseUnknown_var(feature ? feature->GetFather() : nullptr)}) {
    QORI3DGeoVisu_var display = shown;
    auto* rep = display ? dynamic_cast<QOR3DRep*>(display->GetRep()) : nullptr;
    if (!rep) continue;
    Geometry read;
    rep->GetBoundingElement().GetCenter().GetValue(read.centre);
    read.kind = Geometry::Displayed;
    read.first = read.second = read.centre;
    return read;
  }
  return {};
}

ElementGeometry ReadElement(const QORBaseUnknown_var& element) {
  if (!element) return {};
  Geometry read = ReadSketchElement(element);
  if (read.kind) return read;
  if (QORIConnector_var connector = element) read = ReadConnected(connector);
  return read.kind ? read : ReadDisplayed(element);
}

bool IsSketchDirection(const QORBaseUnknown_var& element) {
  return element &&
         (element->GetImpl()->IsAKindOf("2DAxis_HDirection") || element->GetImpl()->IsAKindOf("2DAxis_VDirection"));
}

bool FindClosestApproach(const QORMathPointf& p1, const QORMathVectorf& d1, const QORMathPointf& p2,
                         const QORMathVectorf& d2, float& parameter, float& distance) {
  float length = d1.Norm();
  QORMathVectorf u = d1 / length, v = d2 / d2.Norm(), apart = p2 - p1;
  float k = u * v;
  parameter = 0;
  distance = 1e8f;
  if (std::abs(std::abs(k) - 1) < 1e-7f) return false;
  parameter = (apart * u - k * (apart * v)) / ((1 - k * k) * length);
  QORMathVectorf normal = u ^ v;
  distance = std::abs(apart * normal) / normal.Norm();
  return true;
}
}  // namespace qor
