// Faces that unfold into planes get them as their images before the manager runs: those across the axis, those at the
// start and at the end of the sector, and cylinders about the axis.
#include <cmath>

#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathTransformation1D.h"
#include "NumKit/plane/QORMathAxis2D.h"
#include "ProjectOps/cylinder/QORMapOperCylCx2.h"
#include "ProjectOps/traces/TracedMethod.h"
#include "geometry/QORCylinder.h"
#include "geometry/QOREdge.h"
#include "geometry/QORNonLinearTransfoPCurve.h"
#include "geometry/QORPCircle.h"
#include "geometry/QORPLine.h"
#include "geometry/errors.h"

using Traces = QORMapTracesTool;

void QORMapOperCylCx2::computeCanonicAxies() {
  TracedMethod traced("QORMapOperCylCx2::computeCanonicAxies");
  const auto& view = m_DefinitionViewToOIJKTransfo;
  m_DefinitionViewOriginInOIJK = view * QORMathPoint(0, 0, 0);
  m_DefinitionViewAuxiliaryPointInOIJK = view * QORMathPoint(0, 0, 1);
  m_DefinitionViewVectorZInOIJK = view * QORMathVector(0, 0, 1);
  m_DefinitionViewVectorXInOIJK = view * QORMathVector(1, 0, 0);
  QORMathTransformation turn(QORMathLine(m_DefinitionViewOriginInOIJK, m_DefinitionViewVectorZInOIJK),
                             m_Angle * 180 / QORPI);
  m_DefinitionViewRotatedVectorXInOIJK = turn * m_DefinitionViewVectorXInOIJK;
  m_StartPlane = {m_DefinitionViewOriginInOIJK, m_DefinitionViewVectorXInOIJK, m_DefinitionViewVectorZInOIJK};
  m_EndPlane = {m_DefinitionViewOriginInOIJK, m_DefinitionViewRotatedVectorXInOIJK, m_DefinitionViewVectorZInOIJK};
  Traces::QORMapTransfoTrace("m_DefinitionViewOriginInOIJK", m_DefinitionViewOriginInOIJK);
  Traces::QORMapTransfoTrace("m_DefinitionViewAuxiliaryPointInOIJK", m_DefinitionViewAuxiliaryPointInOIJK);
  Traces::QORMapTransfoTrace("m_DefinitionViewVectorZInOIJK", m_DefinitionViewVectorZInOIJK);
  Traces::QORMapTransfoTrace("m_DefinitionViewVectorXInOIJK", m_DefinitionViewVectorXInOIJK);
  Traces::QORMapTransfoTrace("tmpTransfo", turn);
  Traces::QORMapTransfoTrace("m_DefinitionViewRotatedVectorXInOIJK", m_DefinitionViewRotatedVectorXInOIJK);
  Traces::QORMapTransfoTrace("m_StartPlane", m_StartPlane);
  Traces::QORMapTransfoTrace("m_EndPlane", m_EndPlane);
}

// What a wrapped surface stands for.
static QORSurface_var RepresentationOf(const QORFace_var& face) {
  QORSurface_var surface = face->geometry();
  QORSurface_var underlying = surface->underlying();
  return underlying ? underlying : surface;
}

// Whether the plane contains the axis and the direction.
bool QORMapOperCylCx2::standsOnAxis(const QORMathPlane& plane, const QORMathVector& direction) const {
  QORMathVector normal = plane.GetNormal();
  return std::abs(m_DefinitionViewVectorZInOIJK * normal) <= QORSqrtEpsg &&
         std::abs(direction * normal) <= QORSqrtEpsg && plane.DistanceTo(m_DefinitionViewOriginInOIJK) <= QORSqrtEpsg;
}

bool QORMapOperCylCx2::isCoaxial(const QORSurface_var& surface) const {
  QORCylinder_var cylinder = surface;
  if (!cylinder) return false;
  QORMathAxis axis = cylinder->GetAxis();
  QORMathLine line(m_DefinitionViewOriginInOIJK, m_DefinitionViewVectorZInOIJK);
  double cosine = std::abs(QORMathVector(axis.GetThirdDirection()) * m_DefinitionViewVectorZInOIJK);
  return std::abs(cosine - 1) <= QORSqrtEpsg && line.DistanceTo(axis.GetOrigin()) <= QORSqrtEpsg;
}

void QORMapOperCylCx2::ComputeTransfoCurvesForAccelerating() {
  TracedMethod traced("QORMapOperCylCx2::ComputeTransfoCurvesForAccelerating");
  for (QORFace_var face : m_QORBodyIn->cells(2)) {
    Traces::QORMapTopoTrace("pCurrentFace", face);
    QORSurface_var representation = RepresentationOf(face);
    Traces::QORMapTopoTrace("pSourceSurfaceGeometricRep", representation);
    int known = m_SourceSurfaces.Locate(representation);
    if (!known) {
      createAndMapNewSurface(face, representation);
      continue;
    }
    Traces::QORMapTopoDump("Surface already computed");
    Traces::QORMapStep(1, "deal with already computed surfaces");
    QORSurface_var target = m_TargetSurfaces[known];
    Traces::QORMapTopoTrace("CurrentSurface", target);
    if (QORPlane_var plane = representation) {
      Traces::QORMapTopoDump("it is a QORPlaneType");
      QORMathPlane source = plane->GetMathPlane();
      Traces::QORMapTransfoTrace("MyMathPlane", source);
      bool isLateral = QORMathVector(source.GetNormal()).IsParallel(m_DefinitionViewVectorZInOIJK);
      bool isAlong = source.DistanceTo(m_DefinitionViewOriginInOIJK) <= QORSqrtEpsg &&
                     source.DistanceTo(m_DefinitionViewAuxiliaryPointInOIJK) <= QORSqrtEpsg;
      if (isLateral || isAlong)
        MigrateFaceContour(face, m_DefinitionViewVectorZInOIJK, target, m_DefinitionViewOriginInOIJK, isLateral);
    } else if (isCoaxial(representation)) {
      Traces::QORMapTopoDump("it is a QORCylinderType");
      MigrateFaceContour(face, m_DefinitionViewVectorZInOIJK, target, m_DefinitionViewOriginInOIJK, 0);
    }
  }
}

// The surface that the caller chose for this one, and the face that he chose it for; empty when there is none.
QORSurface_var QORMapOperCylCx2::laidSurface(const QORSurface_var& representation, QORFace_var& face) const {
  QORSurface_var target;
  if (!m_FaceSurfIn || !m_FaceSurfOut) return target;
  Traces::QORMapTopoDump("face surface association were defined");
  if (m_FaceSurfIn->Size() != m_FaceSurfOut->Size()) qor::RaiseInput("Lists that do not match");
  for (int i = 1; i <= m_FaceSurfIn->Size(); ++i) {
    QORFace_var laid = (*m_FaceSurfIn)[i];
    QORSurface_var surface = RepresentationOf(laid);
    Traces::QORMapTopoTrace("SurfaceDepart", surface);
    if (!(surface == representation)) continue;
    target = (*m_FaceSurfOut)[i];
    face = laid;
  }
  return target;
}

void QORMapOperCylCx2::createAndMapNewSurface(QORFace_var face, const QORSurface_var& representation) {
  TracedMethod traced("QORMapOperCylCx2::createAndMapNewSurface");
  if (QORPlane_var plane = representation)
    unfoldPlane(face, plane);
  else if (QORCylinder_var(representation))
    unfoldCylinder(face, representation);
}

void QORMapOperCylCx2::unfoldPlane(QORFace_var face, const QORPlane_var& plane) {
  Traces::QORMapTopoDump("it is a QORPlaneType");
  QORMathPlane source = plane->GetMathPlane();
  Traces::QORMapTransfoTrace("sourceSurfaceMathPlane", source);
  source.SetOrigin(face->centre());  // that of the surface may lie on the axis or behind it
  QORSurface_var target = laidSurface(plane, face);
  bool isLateral = QORMathVector(source.GetNormal()).IsParallel(m_DefinitionViewVectorZInOIJK);
  if (isLateral) {
    Traces::QORMapTopoDump("it is a lateral surface");
    Traces::QORMapTopoTrace("planeSurface", face->geometry());
  } else if (standsOnAxis(source, m_DefinitionViewVectorXInOIJK)) {
    Traces::QORMapTopoDump("cas de la start surface en contact plein avec le wall");
  } else if (standsOnAxis(source, m_DefinitionViewRotatedVectorXInOIJK)) {
    Traces::QORMapTopoDump("cas de la end surface en contact plein avec le wall");
  } else {
    return;
  }
  if (!target) {
    Traces::QORMapTopoDump(isLateral ? "ConstructionSurf = TRUE" : "ConstructionSurf == TRUE");
    QORPlane_var made;
    createTargetPlane(source, made);
    target = made;
    m_Made.push_back(target);
  }
  MigrateFaceContour(face, m_DefinitionViewVectorZInOIJK, target, m_DefinitionViewOriginInOIJK, isLateral);
  Traces::QORMapTopoTrace("SourceSurface", plane);
  Traces::QORMapTopoTrace("hTargetPlane", target);
  m_TransfoManager->Add(plane, target);
  // No affine map is right for a lateral face. Its edges find their places by their own images.
  QORMathTransformation2D parameters;
  if (!CalculateTransfo2D(plane, target, face->limits(), *m_NonLinearTransfo, parameters) && !isLateral) return;
  m_TransfoManager->SetTransfoUV(plane, parameters);
  m_SourceSurfaces.Append(plane);
  m_TargetSurfaces.Append(target);
}

void QORMapOperCylCx2::unfoldCylinder(QORFace_var face, const QORSurface_var& representation) {
  Traces::QORMapTopoDump("it is a QORCylinderType");
  QORSurface_var target = laidSurface(representation, face);
  if (!isCoaxial(representation)) return;
  if (!target) {
    QORMathPlane plane({QORCylinder_var(representation)->radius(), 0, 0}, QORMathVector(0, 1, 0),
                       QORMathVector(0, 0, 1));
    target = m_Factory->createPlane(m_PassiveViewToOIJKTransfo * plane);
    m_Made.push_back(target);
  }
  MigrateFaceContour(face, m_DefinitionViewVectorZInOIJK, target, m_DefinitionViewOriginInOIJK, 0);
  QORSurface_var surface = face->geometry();
  Traces::QORMapTopoTrace("FilletSurf", surface);
  Traces::QORMapTopoTrace("hTargetPlane", target);
  m_TransfoManager->Add(surface, target);
  QORMathTransformation2D parameters;
  if (!CalculateTransfo2D(representation, target, face->limits(), *m_NonLinearTransfo, parameters)) return;
  m_TransfoManager->SetTransfoUV(surface, parameters);
  m_SourceSurfaces.Append(representation);
  m_TargetSurfaces.Append(target);
}

void QORMapOperCylCx2::createTargetPlane(const QORMathPlane& source, QORPlane_var& target) const {
  TracedMethod traced("QORMapOperCylCx2::createTargetPlane");
  auto image = [&](double u, double v) { return m_NonLinearTransfo->Eval(source.EvalPoint(u, v), m_AngularBound); };
  QORMathPoint origin = image(0, 0);
  target = m_Factory->createPlane({origin, image(m_resolution, 0) - origin, image(0, m_resolution) - origin});
}

// The frame as it is seen in the parameters of the plane.
static QORMathAxis2D FrameOn(const QORMathPlane& plane, const QORMathAxis& frame) {
  auto place = [&](const QORMathPoint& point) {
    double u, v;
    plane.Project(point, u, v);
    return QORMathPoint2D(u, v);
  };
  QORMathPoint2D origin = place(frame.GetOrigin());
  return {origin, place(frame.GetOrigin() + frame.GetFirstDirection()) - origin,
          place(frame.GetOrigin() + frame.GetSecondDirection()) - origin};
}

// Whether the image of an end of an edge, the first or the second, lies on the target.
bool QORMapOperCylCx2::reaches(const QORMathPoint& image, const QORSurface_var& target, int which,
                               QORSurParam& at) const {
  if (!target->invert(image, at)) {
    Traces::QORMapTopoDump(which == 1 ? "NoSolution" : "diag2 NoSolution");
    return false;
  }
  QORMathPoint reached = target->point(at);
  Traces::QORMapTransfoTrace(which == 1 ? "CheckPointOnTSurface1" : "CheckPointOnTSurface2", reached);
  bool isNear = reached.SquareDistanceTo(image) <= (image.SquareDistanceTo(QORMathO) + 1) * QOREpsg;
  if (!isNear) Traces::QORMapTopoDump("Dist > Tol");
  return isNear;
}

void QORMapOperCylCx2::associate(const QORPCurve_var& source, const QORPCurve_var& image, double start, double end) {
  m_Made.push_back(image);
  Traces::QORMapTopoTrace("pSourceCurve", source);
  Traces::QORMapTopoTrace("TransformedCurve", image);
  QORCrvLimits limits = image->limits();
  QORMathTransformation1D along(start, limits.low, end, limits.high);
  m_TransfoManager->Add(source, image);
  m_TransfoManager->SetTransfoW(source, along);
  Traces::QORMapTransfoVerifyAssociationTrace("", source, image, m_TransfoManager->GetMathNonLinearTransformation(),
                                              along);
}

void QORMapOperCylCx2::MigrateFaceContour(const QORFace_var& face, QORMathVector z, QORSurface_var target,
                                          QORMathPoint origin, int isLateral) {
  TracedMethod traced("QORMapOperCylCx2::MigrateFaceContour");
  const QORMathLine axis(origin, z);
  QORMathNonLinearTransformation2D inPlane =
      QORMathCylindricDeformationFolded2D(m_SecondReal / m_Angle, m_AngularBound);
  if (isLateral) {
    Traces::QORMapTopoDump("SurfaceLaterale = TRUE");
    QORPlane_var source = RepresentationOf(face), image = target;
    if (!image) return;
    inPlane.ComposeRight({FrameOn(source->GetMathPlane(), m_DefinitionViewAxis), QORMathAxis2D()});
    inPlane.ComposeLeft({QORMathAxis2D(), FrameOn(image->GetMathPlane(), m_PassiveViewAxis)});
  }

  // Straight edges towards the axis and arcs about it become straight.
  auto unfoldsStraight = [&](const QORPCurve_var& curve, double start, double end) {
    if (QORPLine_var(curve)) {
      Traces::QORMapTopoDump("pSourceCurve is of type QORPLineType");
      double t1, t2;
      long diagnostic;
      return Distance(QORMathLine(curve->point(end), curve->point(start)), axis, t1, t2, diagnostic) < m_resolution;
    }
    if (QORPCircle_var circle = curve) {
      Traces::QORMapTopoDump("pSourceCurve is of type QORPCircleType");
      return axis.DistanceTo(QORSurface_var(face->geometry())->point(circle->centre())) < m_resolution;
    }
    Traces::QORMapTopoDump("pSourceCurve is NOT of type QORPCircleType and NOT of type QORPLineType");
    return false;
  };

  for (auto& border : face->borders()) {
    Traces::QORMapTopoTrace("CurCell", border.edge);
    const QORPCurve_var& curve = border.curve;
    if (!curve) continue;
    QORSurParam from, to;
    if (!isLateral) {
      if (!QORPLine_var(curve)) continue;
      Traces::QORMapTopoDump("pSourceCurve is of type QORPLineType");
      QORMathVector along;
      computeVector(curve, border.start, border.end, along);
      if (!along.IsOrthogonal(z)) continue;
      Traces::QORMapTopoDump("vector sourceCurveStartPoint sourceCurveEndPoint is orthogonal to generic Z");
      if (transformPointParam(curve, border.start, target, from) != S_OK) continue;
      if (transformPointParam(curve, border.end, target, to) != S_OK) continue;
      associate(curve, m_Factory->createPLine(target, from, to), border.start, border.end);
      continue;
    }
    Traces::QORMapTopoDump("SurfaceLaterale = TRUE");
    if (!QORPCircle_var(curve)) Traces::QORMapTopoDump("pSourceCurve is NOT of type QORPCircleType");
    auto image = [&](double t) { return m_NonLinearTransfo->Eval(curve->point(t), m_AngularBound); };
    if (!reaches(image(border.start), target, 1, from)) return;
    if (!reaches(image(border.end), target, 2, to)) return;
    if (unfoldsStraight(curve, border.start, border.end)) {
      Traces::QORMapTopoDump("CreatePLine");
      associate(curve, m_Factory->createPLine(target, from, to), border.start, border.end);
    } else {
      Traces::QORMapTopoDump("CreateNonLinearTransfoPCurve");
      associate(curve, m_Factory->createNonLinearTransfoPCurve(curve, 0, 0, inPlane, target), border.start, border.end);
    }
  }
}

HRESULT QORMapOperCylCx2::transformPointParam(const QORPCurve_var& curve, double parameter,
                                              const QORSurface_var& target, QORSurParam& image) const {
  TracedMethod traced("QORMapOperCylCx2::transformPointParam");
  QORMathPoint point = m_NonLinearTransfo->Eval(curve->point(parameter), m_AngularBound);
  if (!target->invert(point, image)) {
    traced.name = "QORMapOperCylCx2::transformPointParam WITH PROBLEM DETECTED";
    return E_FAIL;
  }
  Traces::QORMapTransfoTrace("Dist", target->point(image).SquareDistanceTo(point) * 1e13);
  return S_OK;
}

int QORMapOperCylCx2::computeVector(const QORPCurve_var& curve, double start, double end, QORMathVector& vector) const {
  TracedMethod traced("QORMapOperCylCx2::computeVector");
  QORMathPoint from = curve->point(start), to = curve->point(end);
  Traces::QORMapTransfoTrace("curveStartPoint", from);
  Traces::QORMapTransfoTrace("curveEndPoint", to);
  vector = to - from;
  return 0;
}
