#include "PartKernel/solving/services/constraint_geometry.h"

#include <algorithm>
#include <memory>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfBorderFvertex.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfFvertex.h"
#include "PartKernel/interfaces/QORIShapeUpdate.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "features/QORISpecEvents.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORIOrientation.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORSphere.h"
#include "knowledge/outside/QORI2DEllipse.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORISketchElement.h"
#include "naming/QORReportErrors.h"
#include "products/QORIConnector.h"
#include "products/QORIMove.h"

QORBaseUnknown_var QORFGetPositionedObject(const QORBaseUnknown_var& element) {
  TracedCall call("QORFGetPositionedObject", element);
  if (!element) {
    call.End("NULL");
    qor::Raise(new QORMfErrNullPointerAccess("obj"));
  }
  QORIConnector_var connector = element;
  if (!connector) return element;
  std::unique_ptr<QORMathTransformation> context(connector->GiveContext());
  QORListValQORBaseUnknown_var shown = connector->Evaluate(QORGeometry::ClassName(), context.get());
  return shown.Size() && shown[1] ? shown[1] : element;
}

// --- Kind ---

// Something that the target's feature needs could not be had: it carries the new error from now on.
[[noreturn]] static void RaiseOnTarget(const QORIUpdateError_var& target, const QORUnicodeString& diagnostic,
                                       const QORISpecObject_var& sick) {
  auto* error = new QORMfErrUpdate;
  error->SetDiagnostic(1, diagnostic);
  if (sick) error->AddSickFeature(sick);
  KeptErrors::Raise(error, target);
}

// Answers whether the element's kind can be told.
static bool BuildElementShape(const QORBaseUnknown_var& element, const QORIUpdateError_var& target, TracedCall& call) {
  QORMfStatic::TraceCst("QORFBuildShape ", element, 0);
  QORError* error = qor::Guard([&] { QORFBuildShape(element); });
  if (!error) return true;
  if (auto* update = dynamic_cast<QORMfErrUpdate*>(error)) {
    if (!target) qor::Raise(update);
    call.End("ERROR 2");
    QORISpecObject_var sick = update->GetAssociatedFeature();
    KeptErrors::Keep(update);
    RaiseOnTarget(target, sick ? sick->GetName() : QORUnicodeString(), sick);
  }
  if (dynamic_cast<QORMfErrInternalError*>(error)) {
    call.End("ERROR 3");
    Flush(error);
    return false;
  }
  call.End("ERROR 4");
  qor::Raise(error);
}

static QORBaseUnknown_var PositionedOrError(const QORBaseUnknown_var& element, const QORIUpdateError_var& target,
                                            TracedCall& call) {
  QORBaseUnknown_var object;
  QORError* error = qor::Guard([&] { object = QORFGetPositionedObject(element); });
  if (!error) return object;
  bool ofReport = dynamic_cast<QORReportInternalError*>(error);
  if (!ofReport) call.End("ERROR 6");
  if (!ofReport || !target) qor::Raise(error);
  call.End("ERROR 5");
  QORUnicodeString message = error->GetMessageText();
  Flush(error);
  RaiseOnTarget(target, message, nullptr);
}

template <class I>
static bool Answers(const QORBaseUnknown_var& object) {
  return bool(qor::Var<I>(object));
}

struct GeometryKind {
  QORFeatureType kind;
  const char* name;
  bool (*matches)(const QORBaseUnknown_var& object);
};

// The first that matches is the kind: some planes are lines too.
static const GeometryKind geometryKinds[] = {{QORFeatureType_Plane, "Plane", Answers<QORPlane>},
                                             {QORFeatureType_Point, "Point", Answers<QORPoint>},
                                             {QORFeatureType_Line, "Line", Answers<QORLine>},
                                             {QORFeatureType_Sphere, "Sphere", Answers<QORSphere>},
                                             {QORFeatureType_Cylinder, "Cylinder", Answers<QORCylinder>},
                                             {QORFeatureType_Cone, "Cone", Answers<QORCone>},
                                             {QORFeatureType_Circle, "Circle", Answers<QORCircle>},
                                             {QORFeatureType_Line2D, "Line2D", Answers<QORI2DLine>},
                                             {QORFeatureType_Ellipse2D, "Ellipse2D", Answers<QORI2DEllipse>}};

void QORFGetType(const QORBaseUnknown_var& element, QORFeatureType& kind, int noBuild,
                 const QORIUpdateError_var& target) {
  TracedCall call("QORFGetType", element);
  kind = QORFeatureType_None;
  if (!element) qor::Raise(new QORMfErrNullPointerAccess("obj"));
  if (noBuild) {
    QORMfStatic::TraceCst("Pas de BuildShape pour ", element, 0);
  } else if (!BuildElementShape(element, target, call)) {
    return;
  }
  QORBaseUnknown_var object = PositionedOrError(element, target, call);
  for (auto& candidate : geometryKinds) {
    if (!candidate.matches(object)) continue;
    kind = candidate.kind;
    return call.End(candidate.name);
  }
  call.End("UnknownType");
}

QORFeatureType KindOfElement(const QORBaseUnknown_var& element) {
  QORFeatureType kind = QORFeatureType_None;
  if (element) QORFGetType(element, kind, 1, nullptr);
  return kind;
}

QORFeatureType KnownKind(const QORBaseUnknown_var& element) {
  QORFeatureType kind = QORFeatureType_None;
  Flush(qor::Guard([&] { kind = KindOfElement(element); }));
  return kind;
}

void QORFBuildShape(const QORBaseUnknown_var& feature) {
  TracedCall call("QORFBuildShape", feature);
  QORIMove_var move = feature;
  if (!move) return;
  QORListValQORBaseUnknown_var shapes = move->GetMovable();
  if (!shapes.Size()) return;
  if (shapes.Size() > 1 || !(shapes[1] == feature)) shapes.Append(feature);
  for (const QORISpecObject_var shape : shapes) {
    if (!shape) qor::Raise(new QORMfErrNullPointerAccess("feat"));
    QORIShapeUpdate_var update = shape;
    if (!update) {
      shape->Update(nullptr);
    } else if (!update->IsShapeUpToDate()) {
      update->UpdateShape();
    }
  }
}

// --- Size and place ---

// The positioned geometry of an element; errors tell the case that failed by its number.
class PositionedGeometry {
 public:
  PositionedGeometry(const char* name, const QORBaseUnknown_var& element) : call(name, element) {
    if (!element) Refuse(1, new QORMfErrNullPointerAccess("obj"));
    object = QORFGetPositionedObject(element);
  }

  template <class I>
  qor::Var<I> As(int failure) {
    qor::Var<I> geometry = object;
    if (!geometry) Refuse(failure, new QORMfErrInvalidType);
    return geometry;
  }

  [[noreturn]] void Refuse(int failure, QORError* error) {
    call.End("ERROR " + QORUnicodeString(std::to_string(failure)));
    qor::Raise(error);
  }

 private:
  TracedCall call;
  QORBaseUnknown_var object;
};

void QORFGetBlocDim(const QORBaseUnknown_var& element, int kind, double& dimension) {
  PositionedGeometry geometry("QORFGetBlocDim", element);
  switch (kind) {
    case QORFeatureType_Point:
    case QORFeatureType_Line:
    case QORFeatureType_Plane:
      dimension = 0;
      return;
    case QORFeatureType_Circle:
      dimension = geometry.As<QORCircle>(5)->radius();
      return;
    case QORFeatureType_Sphere:
      dimension = geometry.As<QORSphere>(2)->radius();
      return;
    case QORFeatureType_Cylinder:
      dimension = geometry.As<QORCylinder>(3)->radius();
      return;
    case QORFeatureType_Cone:
      dimension = geometry.As<QORCone>(4)->semiAngle() * QORRadianToDegree;
      return;
    default:
      geometry.Refuse(5, new QORMfErrInvalidType("obj"));
  }
}

template <class Coordinates>
static void TraceCoordinates(const char* message, const Coordinates& coordinates) {
  QORMfStatic::TraceCst(message, coordinates.GetX(), coordinates.GetY(), coordinates.GetZ(), 0);
}

static QORMathVector OutwardNormal(const QORPlane_var& plane) {
  QORMathVector normal = plane->GetMathPlane().GetNormal();
  QORIOrientation_var orientation = plane;
  if (!orientation) {
    QORMfStatic::TraceCst("orientation indefinie", 0);
    return normal;
  }
  int sense = orientation->GetOrientation(nullptr);
  QORMfStatic::TraceCst("orientation", sense, 0);
  return sense == -1 ? -normal : normal;
}

// Points into the half of the cone that is used.
static QORMathVector ConeDirection(const QORCone_var& cone) {
  QORMathAxis axis = cone->GetAxis();
  QORMathVector direction = axis.GetThirdDirection();
  double apex = (cone->apex() - axis.GetOrigin()) * direction;
  return cone->reference() >= apex ? direction : -direction;
}

void QORFGetBlocMath(const QORBaseUnknown_var& element, int kind, double* numbers) {
  PositionedGeometry geometry("QORFGetBlocMath", element);
  auto give = [numbers](const char* pointText, const QORMathPoint& point, const char* directionText,
                        const QORMathVector& direction) {
    point.GetCoord(numbers);
    direction.GetCoord(numbers + 3);
    TraceCoordinates(pointText, point);
    TraceCoordinates(directionText, direction);
  };
  auto givePoint = [numbers](const char* text, const QORMathPoint& point) {
    point.GetCoord(numbers);
    TraceCoordinates(text, point);
  };
  switch (kind) {
    case QORFeatureType_Point:
      return givePoint("type point: ", geometry.As<QORPoint>(2)->GetPoint());
    case QORFeatureType_Line: {
      QORLine_var line = geometry.As<QORLine>(3);
      return give("type line pt : ", line->GetOrigin(), "type line dir: ", line->GetDirection());
    }
    case QORFeatureType_Circle: {
      QORMathPlane plane = geometry.As<QORCircle>(8)->plane();
      return give("type circle pt : ", plane.GetOrigin(), "type circle dir: ", plane.GetNormal());
    }
    case QORFeatureType_Plane: {
      QORPlane_var plane = geometry.As<QORPlane>(4);
      return give("type plane pt : ", plane->GetMathPlane().GetOrigin(), "type plane dir: ", OutwardNormal(plane));
    }
    case QORFeatureType_Sphere:
      return givePoint("type sphere : ", geometry.As<QORSphere>(5)->GetAxis().GetOrigin());
    case QORFeatureType_Cylinder: {
      QORMathAxis axis = geometry.As<QORCylinder>(6)->GetAxis();
      return give("type cylinder pt : ", axis.GetOrigin(), "type cylinder dir: ", axis.GetThirdDirection());
    }
    case QORFeatureType_Cone: {
      QORCone_var cone = geometry.As<QORCone>(7);
      return give("type cone pt : ", cone->apex(), "type cone dir: ", ConeDirection(cone));
    }
    default:
      geometry.Refuse(8, new QORMfErrInvalidType("typ"));
  }
}

// --- What moves it ---

QORBaseUnknown_var QORFFindMovable(const QORBaseUnknown_var& element, int mode) {
  TracedCall call("QORFFindMovable", element);
  if (mode != 3) return element;
  QORIMove_var move = element;
  QORBaseUnknown_var found;
  if (!move) return found;
  QORError* error = qor::Guard([&] {
    QORListValQORBaseUnknown_var movable = move->GetMovable();
    if (movable.Size() == 1) {
      found = movable[1];
    } else if (movable.Size() == 2) {
      found = QORFFindRootFather(movable[1], movable[2]);
    } else {
      found = element;
    }
  });
  if (error) QORMfStatic::TraceCst("QORFFindMovable ** Erreur masquee**", 0);
  Flush(error);
  return call.Answer(found);
}

// How many members two chains, from the lowest to the topmost one, have in common at their ends.
template <class List>
static int CommonFathers(const List& chain1, const List& chain2) {
  int n = 0;
  while (n < chain1.Size() && n < chain2.Size() && chain1[chain1.Size() - n] == chain2[chain2.Size() - n]) ++n;
  return n;
}

static QORListValQORBaseUnknown_var BlocChain(const QORIBloc_var& bloc) {
  QORListValQORBaseUnknown_var chain;
  if (!bloc) return chain;
  chain.Append(bloc);
  chain.Append(bloc->ListFatherBlocs());
  return chain;
}

QORIBloc_var FindRootBloc(const QORIBloc_var& a, const QORIBloc_var& b, QORIBloc_var& belowA, QORIBloc_var& belowB) {
  TracedCall call("FindRootBloc", a, b);
  QORListValQORBaseUnknown_var chainA = BlocChain(a), chainB = BlocChain(b);
  belowA = nullptr;
  belowB = nullptr;
  int common = CommonFathers(chainA, chainB);
  if (common < chainA.Size() && common < chainB.Size()) {
    belowA = chainA[chainA.Size() - common];
    belowB = chainB[chainB.Size() - common];
  }
  return call.Answer(QORIBloc_var(common ? chainA[chainA.Size() - common + 1] : NULL_var));
}

static QORListValQORISpecObject_var FatherChain(const QORIMechanicalFeature_var& feature) {
  QORListValQORISpecObject_var chain;
  if (!feature) return chain;
  chain.Append(feature);
  chain.Append(feature->ListMechanicalFathers());
  return chain;
}

QORIMechanicalFeature_var QORFFindRootFather(const QORIMechanicalFeature_var& feature1,
                                             const QORIMechanicalFeature_var& feature2) {
  TracedCall call("QORFFindRootFather", feature1, feature2);
  QORListValQORISpecObject_var chain1 = FatherChain(feature1), chain2 = FatherChain(feature2);
  int common = CommonFathers(chain1, chain2);
  QORISpecObject_var father = common ? chain1[chain1.Size() - common + 1] : nullptr;
  return call.Answer(QORIMechanicalFeature_var(father));
}

QORListValQORBaseUnknown_var QORFFsurListFatherBlocs(const QORBaseUnknown_var& element) {
  TracedCall call("QORFFsurListFatherBlocs", element);
  QORListValQORBaseUnknown_var chain{element};
  QORBaseUnknown_var movable = QORFFindMovable(element, 3);
  if (movable && !(movable == element)) chain.Append(movable);
  if (QORIBloc_var bloc = movable) chain.Append(bloc->ListFatherBlocs());
  return call.Answer(chain);
}

// --- Search ---

template <class I>
static bool AreBoth(const QORBaseUnknown_var& a, const QORBaseUnknown_var& b) {
  return Answers<I>(a) && Answers<I>(b);
}

static bool SelectTheSame(const QORBaseUnknown_var& a, const QORBaseUnknown_var& b) {
  bool sameKind = AreBoth<QORIMfFsur>(a, b) || AreBoth<QORIMfFedge>(a, b) || AreBoth<QORIMfFvertex>(a, b) ||
                  AreBoth<QORIMfBorderFvertex>(a, b);
  return sameKind && QORIMfBRep_var(a)->IsSameBRep(b);
}

void ReplaceAxesBySketches(QORListValQORBaseUnknown_var& blocs) {
  for (int i = 1; i <= blocs.Size();) {
    QORISketchElement_var axis = blocs[i]->GetImpl()->IsAKindOf("SketchSupport") ? blocs[i] : nullptr;
    if (!axis) {
      ++i;
      continue;
    }
    blocs.Append(axis->GetSketch(QORBaseUnknown::MetaObject()->id));
    blocs.RemovePosition(i);
  }
}

int QORFLocateFsur(const QORListValQORBaseUnknown_var& candidates, int count, const QORBaseUnknown_var& element) {
  TracedCall call("QORFLocateFsur", element);
  if (count <= 0 || count > candidates.Size()) {
    call.End("(recherche impossible)");
    return 0;
  }
  bool selects = Answers<QORIMfFsur>(element) || Answers<QORIMfFedge>(element) || Answers<QORIMfFvertex>(element) ||
                 Answers<QORIMfBorderFvertex>(element);
  if (!selects) return call.Answer(candidates.Locate(element));
  auto first = candidates.begin();
  return call.Answer(int(std::any_of(
      first, first + count, [&](const QORBaseUnknown_var& candidate) { return SelectTheSame(candidate, element); })));
}

// --- Values ---

void QORFSilentSetSpecObject(const QORISpecAttribute_var& attribute, const QORISpecObject_var& feature) {
  QORFSilentSetSpecObject(attribute, feature, 0);
}

void QORFSilentSetSpecObject(const QORISpecAttribute_var& attribute, const QORISpecObject_var& feature, int position) {
  TracedCall call("QORFSilentSetSpecObject", attribute, feature);
  attribute->SetSpecObject(feature, attribute->Size() < position ? 0 : position);
  if (QORISpecEvents_var events = attribute) events->TakeEventsOf(feature);
}

// An angle of the solver is sign * stored + offset, in degrees, and the other way round.
struct AngleSector {
  int sign;
  double offset;
};

static AngleSector SectorOf(const QORICst_var& constraint) {
  QORUnicodeString orientation = constraint->GetCstAttrValue(QORCstAttr_Orientation);
  QORUnicodeString side = constraint->GetCstAttrValue(QORCstAttr_Side);
  QORMfStatic::TraceCst("orient ", orientation, 0);
  QORMfStatic::TraceCst("side", side, 0);
  bool same = orientation == QORCstVal_Orient_Same, opposite = orientation == QORCstVal_Orient_Opposite;
  if (side == QORCstVal_Side_Positive && opposite) return {1, -180};
  if (side == QORCstVal_Side_Negative && opposite) return {-1, 180};
  if (side == QORCstVal_Side_Negative && same) return {-1, 0};
  return {1, 0};
}

static bool TurnsElements(const QORICst_var& constraint) {
  int type = constraint->GetCstType();
  return type == CstType_Angle || type == CstType_AnglePlanar;
}

static double WithinOneTurn(double degrees) { return degrees - std::floor(degrees / 360) * 360; }

double QORFCstToSolverValue(const QORICst_var& constraint, double value) {
  TracedCall call("QORFCstToSolverValue", constraint);
  if (!TurnsElements(constraint)) return value;
  AngleSector sector = SectorOf(constraint);
  return call.Answer(WithinOneTurn(sector.sign * value + sector.offset) * QORDegreeToRadian);
}

double QORFSolverToCstValue(const QORICst_var& constraint, double value) {
  TracedCall call("QORFSolverToCstValue", constraint);
  if (!TurnsElements(constraint)) return value;
  AngleSector sector = SectorOf(constraint);
  return call.Answer(WithinOneTurn(sector.sign * value * QORRadianToDegree + sector.offset));
}
