// Retrieval, and the geometry of surfaces as points, lines and planes.
#include "TolSurf/association/QORTTRSServices.h"

#include <memory>

#include "NumKit/QORMathAxis.h"
#include "PartFacets/interfaces/QORIRGE.h"
#include "PartFacets/interfaces/QORITTRS.h"
#include "TolSurf/association/QORMathRGE.h"
#include "TolSurf/association/QORTTRSTraces.h"
#include "features/QORISpecAttrAccess.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCone.h"
#include "geometry/QORCrvEvalLocal.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORRevolutionSurface.h"
#include "geometry/QORSphere.h"
#include "geometry/QORTabulatedCylinder.h"
#include "geometry/QORTorus.h"

static void TraceService(const char* text) { QORTTRSTraces::TraceTTRS(text, 0); }

// --- Who stands for a surface ---

// Each feature once, however often it points here.
static QORListValQORBaseUnknown_var ListPointing(const QORISpecObject_var& element, const char* interfaceName) {
  QORISpecAttrAccess_var access = element;
  std::unique_ptr<QORListValQORBaseUnknown_var> pointing(access ? access->ListPointingFeatures(interfaceName)
                                                                : nullptr);
  if (!pointing) return {};
  pointing->RemoveDuplicates();
  return *pointing;
}

HRESULT QORTTRSServices::RetrieveTTRS(QORListValQORISpecObject_var& components, QORITTRS_var& ttrs) {
  TraceService("===> QORTTRSServices::RetrieveTTRS");
  ttrs = nullptr;
  if (!components.Size()) {
    TraceService("===> QORTTRSServices::RetrieveTTRS => liste de composant de taille nulle");
    return E_FAIL;
  }
  components.RemoveDuplicates();
  if (QORITTRS_var only = components.Size() == 1 ? components[1] : nullptr) {
    ttrs = only;
    return S_OK;
  }
  QORListValQORBaseUnknown_var candidates = ListPointing(components[1], QORITTRS::ClassName());
  if (!candidates.Size()) {
    TraceService("===> QORTTRSServices::RetrieveTTRS => aucun TTRS ne pointe le premier composant");
    return E_FAIL;
  }
  for (const QORITTRS_var candidate : candidates) {
    QORListValQORBaseUnknown_var all;
    candidate->GetComponents(all);
    if (all.Size() != components.Size()) continue;
    for (const QORISpecObject_var& component : components) all.Append(component);
    all.RemoveDuplicates();
    if (all.Size() == components.Size()) ttrs = candidate;
  }
  if (!ttrs) {
    TraceService("===> QORTTRSServices::RetrieveTTRS => pas de TTRS retrouve ");
    return E_FAIL;
  }
  QORTTRSTraces::TraceTTRS(
      "===> QORTTRSServices::RetrieveTTRS => TTRS retrouve = ", QORISpecObject_var(ttrs)->GetName(), 0);
  return S_OK;
}

HRESULT QORTTRSServices::RetrieveTTRS(QORListValQORBaseUnknown_var& components, QORITTRS_var& ttrs) {
  components.RemoveDuplicates();
  QORListValQORISpecObject_var features;
  for (const QORBaseUnknown_var& component : components) features.Append(component);
  return features.Size() ? RetrieveTTRS(features, ttrs) : E_FAIL;
}

HRESULT QORTTRSServices::RetrieveRGE(const QORISpecObject_var& element, QORIRGE_var& rge) {
  QORListValQORBaseUnknown_var users = ListPointing(element, QORIRGE::ClassName());
  if (users.Size() > 1) {
    TraceService("QORTTRSServices::RetrieveRGE => on a retrouve plus d'1 RGE sur cet element geometrique");
    return E_FAIL;
  }
  if (users.Size()) rge = users[1];
  return S_OK;
}

HRESULT QORTTRSServices::RetrieveRGE(const QORBaseUnknown_var& element, QORIRGE_var& rge) {
  return RetrieveRGE(QORISpecObject_var(element), rge);
}

// --- The class ---

template <class Kind>
static bool IsA(const QORGeometry_var& geometry) {
  return bool(qor::Var<Kind>(geometry));
}

QORMmrTTRSClass QORTTRSServices::GetTTRSClass(const QORGeometry_var& geometry) {
  TraceService("QORTTRSServices::GetTTRSClass(element geom)");

  struct Row {
    bool (*isA)(const QORGeometry_var&);
    QORMmrTTRSClass type;
  };

  static constexpr Row rows[] = {
      // the first one that fits decides
      {IsA<QORPlane>, QORMmrTTRSClass_Planar},
      {IsA<QORCylinder>, QORMmrTTRSClass_Cylindrical},
      {IsA<QORCircle>, QORMmrTTRSClass_Revolute},
      {IsA<QORCone>, QORMmrTTRSClass_Revolute},
      {IsA<QORRevolutionSurface>, QORMmrTTRSClass_Revolute},
      {IsA<QORSphere>, QORMmrTTRSClass_Spherical},
      {IsA<QORLine>, QORMmrTTRSClass_Cylindrical},
      {IsA<QORPoint>, QORMmrTTRSClass_Spherical},
      {IsA<QORTorus>, QORMmrTTRSClass_Revolute},
      {IsA<QORTabulatedCylinder>, QORMmrTTRSClass_Prismatic},
      {IsA<QORCurve>, QORMmrTTRSClass_Complex},
      {IsA<QORSurface>, QORMmrTTRSClass_Complex},
  };
  if (geometry)
    for (const Row& row : rows)
      if (row.isA(geometry)) return row.type;
  return QORMmrTTRSClass_None;
}

// --- Point, line and plane ---

static bool IsSimple(const QORSurface_var& surface) {
  return QORElementarySurface_var(surface) || QORPlane_var(surface) || QORRevolutionSurface_var(surface);
}

static QORSurParam CentreOf(const QORSurface_var& surface) {
  QORSurLimits limits = surface->limits();
  return {0.5, 0.5, limits};
}

static QORMathPlane TangentPlane(const QORSurface_var& surface, const QORSurParam& parameter) {
  return {surface->point(parameter), surface->normal(parameter)};
}

// The point, the line and the plane of a curve lie at the same place.
static QORMathPoint PointOn(const QORCurve_var& curve) {
  QORCrvLimits limits = curve->limits();
  QORCrvEvalLocal local;
  curve->evaluate(EvalPoint, QORCrvParam((limits.low + limits.high) / 2), local);
  return local.point;
}

static QORMathLine AxisOf(const QORMathAxis& system) { return {system.GetOrigin(), system.GetThirdDirection()}; }

HRESULT QORTTRSServices::GetMathPoint(const QORGeometry_var& geometry, QORMathPoint& point) {
  auto found = [&](const char* trace, const QORMathPoint& its) {
    TraceService(trace);
    point = its;
    return S_OK;
  };
  auto none = [] {
    TraceService("QORTTRSServices::GetMathPoint -> pas de point, sortie E_FAIL ");
    return E_FAIL;
  };
  if (!geometry) return none();
  if (QORPoint_var own = geometry) return found("QORTRSServices::GetMathPoint(point)", own->GetPoint());
  if (QORSphere_var sphere = geometry)
    return found("QORTRSServices::GetMathPoint(sphere)", sphere->GetAxis().GetOrigin());
  if (QORCircle_var circle = geometry)
    return found("QORTRSServices::GetMathPoint(circle)", circle->plane().GetOrigin());
  if (QORCone_var cone = geometry) return found("QORTRSServices::GetMathPoint(cone)", cone->apex());
  if (QORTorus_var torus = geometry) return found("QORTRSServices::GetMathPoint(tore)", torus->GetAxis().GetOrigin());
  if (QORRevolutionSurface_var revolution = geometry)
    return found("QORTRSServices::GetMathPoint(revolution_surface)", revolution->GetAxis().GetOrigin());
  if (QORSurface_var surface = geometry)
    return IsSimple(surface)
               ? none()
               : found("QORTRSServices::GetMathPoint(surface_complexe)", surface->point(CentreOf(surface)));
  if (QORCurve_var curve = geometry) return found("QORTRSServices::GetMathPoint(curve)", PointOn(curve));
  return none();
}

HRESULT QORTTRSServices::GetMathLine(const QORGeometry_var& geometry, QORMathLine& line) {
  auto found = [&](const char* trace, const QORMathLine& its) {
    TraceService(trace);
    line = its;
    return S_OK;
  };
  if (!geometry) return E_FAIL;
  if (QORLine_var own = geometry)
    return found("QORTTRSServices::GetMathLine(line)", {own->GetOrigin(), own->GetDirection()});
  if (QORCylinder_var cylinder = geometry)
    return found("QORTTRSServices::GetMathLine(cylinder)", AxisOf(cylinder->GetAxis()));
  if (QORCone_var cone = geometry) return found("QORTTRSServices::GetMathLine(cone)", AxisOf(cone->GetAxis()));
  if (QORTorus_var torus = geometry) return found("QORTTRSServices::GetMathLine(tore)", AxisOf(torus->GetAxis()));
  if (QORRevolutionSurface_var revolution = geometry)
    return found("QORTTRSServices::GetMathLine(revolution_surface)", AxisOf(revolution->GetAxis()));
  if (QORCircle_var circle = geometry)
    return found("QORTTRSServices::GetMathLine(circle)", {circle->plane().GetOrigin(), circle->plane().GetNormal()});
  if (QORTabulatedCylinder_var tabulated = geometry)
    return found("QORTTRSServices::GetMathLine(tabulatedCylinder)", {tabulated->point({}), tabulated->direction()});
  if (QORSurface_var surface = geometry) {
    if (!IsSimple(surface)) TraceService("QORTTRSServices::GetMathLine(surface complexe)");
    return E_FAIL;
  }
  if (QORCurve_var curve = geometry) return found("QORTTRSServices::GetMathLine(curve)", {PointOn(curve), QORMathI});
  return E_FAIL;
}

HRESULT QORTTRSServices::GetMathPlane(const QORGeometry_var& geometry, QORMathPlane& plane) {
  auto found = [&](const char* trace, const QORMathPlane& its) {
    TraceService(trace);
    plane = its;
    return S_OK;
  };
  if (!geometry) return E_FAIL;
  if (QORPlane_var own = geometry) return found("QORTTRSServices::GetMathPlane(plan)", own->GetMathPlane());
  if (QORTabulatedCylinder_var tabulated = geometry)
    return found("QORTTRSServices::GetMathPlane(tabulatedCylinder)", TangentPlane(tabulated, {}));
  if (QORSurface_var surface = geometry)
    return IsSimple(surface)
               ? E_FAIL
               : found("QORTTRSServices::GetMathPlane(surface complexe)", TangentPlane(surface, CentreOf(surface)));
  if (QORCurve_var curve = geometry)
    return found("QORTTRSServices::GetMathPlane(curve)", {PointOn(curve), QORMathI, QORMathJ});
  return E_FAIL;
}

HRESULT QORTTRSServices::GetMathRGE(const QORGeometry_var& geometry, QORMathRGE*& element) {
  struct Needs {
    bool point, line, plane;
  };

  static constexpr Needs needs[] = {
      // by class
      {true, false, false}, {false, true, false}, {false, false, true},  {false, true, true},
      {true, true, false},  {true, true, true},   {false, false, false},
  };
  QORMmrTTRSClass type = GetTTRSClass(geometry);
  QORMathPoint point;
  QORMathLine line;
  QORMathPlane plane;
  if (needs[type].point) GetMathPoint(geometry, point);
  if (needs[type].line) GetMathLine(geometry, line);
  if (needs[type].plane) GetMathPlane(geometry, plane);
  if (QORMathRGE* made = NewMathRGE(type, point, line, plane)) element = made;
  return S_OK;
}
