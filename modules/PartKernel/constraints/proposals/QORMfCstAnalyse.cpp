// Tells which constraints people could put on the elements that they picked, each with the state, value and attributes
// that it would have now. What one element allows is seen from its geometry. For two elements each type of constraint
// is loaded alone into the solver, which answers for the present place; nothing moves.
#include <algorithm>
#include <array>
#include <cmath>

#include "NumKit/QORMathPoint.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICstAnalyse.h"
#include "PartKernel/interfaces/QORICstElement.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORISolverAccess.h"
#include "PartKernel/interfaces/QORIUsrCstType.h"
#include "PartKernel/solving/loading/QORCppLoadInSolver.h"
#include "PartKernel/solving/loading/analysis_session.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/ordering/QORCppCst.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "features/QORICatalogManager.h"
#include "features/QORISpecObject.h"
#include "features/startups.h"
#include "geometry/QORLine.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "products/QORIMove.h"
#include "solver/QORSolverConstraint.h"

namespace {
using Proposals = QORListPtrQORMfPossibleCst;
using TypeList = QORListValQORICstData_var;

// The picked elements, and the geometry that stands for each in its present place.
struct PickedElements {
  PickedElements(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                 const QORBaseUnknown_var& element3);

  bool ArePlanesWithLine() const {
    return kinds[0] == QORFeatureType_Plane && kinds[1] == QORFeatureType_Plane && kinds[2] == QORFeatureType_Line;
  }

  std::array<QORBaseUnknown_var, 3> picked, shown;
  std::array<QORFeatureType, 3> kinds{};
  int count;
};

// What the type itself demands, as signs of the solver.
struct AttributeWishes {
  void Note(const QORUnicodeString& name, const QORUnicodeString& value);

  bool demanded[3] = {};
  int signs[3] = {};
};

// How the elements lie, as the solver tells it for one type: up to four ways to see the same place.
struct SolverAnswer {
  int count = 1, validity = 0;
  double values[4] = {};
  int orientations[4] = {}, sides[4] = {};
};
}  // namespace

// --- Signs of the solver in the words of constraints ---

using SignWords = std::vector<std::pair<int, const QORUnicodeString*>>;

static const SignWords demandedSides = {{1, &QORCstVal_Side_Positive},
                                        {-1, &QORCstVal_Side_Negative},
                                        {0, &QORCstVal_Side_Undefined}},
                       foundSides = {{1, &QORCstVal_Side_Signed_FromValue},
                                     {-1, &QORCstVal_Side_Signed_FromOppositeValue},
                                     {0, &QORCstVal_Side_Undefined}},
                       orientations = {{1, &QORCstVal_Orient_Same},
                                       {-1, &QORCstVal_Orient_Opposite},
                                       {0, &QORCstVal_Orient_Undefined}},
                       parallelisms = {{1, &QORCstVal_Parallelism_Same},
                                       {-1, &QORCstVal_Parallelism_Opposite},
                                       {0, &QORCstVal_Parallelism_Parallel},
                                       {CstParallelism::NoParallel, &QORCstVal_Parallelism_NoParallel}};

enum : std::size_t { Orientation, Parallelism, Side };

static const struct {
  const QORUnicodeString& name;
  const SignWords &demanded, &found;
} signedAttributes[] = {{QORCstAttr_Orientation, orientations, orientations},
                        {QORCstAttr_Parallelism, parallelisms, parallelisms},
                        {QORCstAttr_Side, demandedSides, foundSides}};

// --- Elements ---

PickedElements::PickedElements(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                               const QORBaseUnknown_var& element3)
    : picked{element1, element2, element3},
      count(element3   ? 3
            : element2 ? 2
                       : 1) {
  if (!element1) qor::Raise(new QORMfErrNullPointerAccess("The first element is NULL"));
  if (!element2 && element3)
    qor::Raise(new QORMfErrNullPointerAccess("The second element is NULL but not the third one"));
  for (std::size_t i = 0; i < std::size_t(count); ++i) shown[i] = QORFGetPositionedObject(picked[i]);
  for (std::size_t i = 0; i < std::size_t(count); ++i) {
    if (QORI2DWFGeometry_var(shown[i])) qor::Raise(new QORMfErrInvalidType("The element must not be a 2D element"));
    QORFGetType(shown[i], kinds[i], 1, nullptr);
    if (!kinds[i]) qor::Raise(new QORMfErrInvalidType("The element is not supported"));
  }
}

// --- One element ---

static bool IsReferencePlane(const QORBaseUnknown_var& element) {
  QORIMechanicalFeature_var feature = element;
  QORIPrtPart_var part = feature ? feature->GetPart() : nullptr;
  return part && part->GetReferencePlanes().Locate(feature);
}

// 0 when the line has no ends that people would see.
static double LengthOfLine(const QORBaseUnknown_var& shown) {
  constexpr double Unbounded = 100000;
  QORLine_var line = shown;
  QORCrvLimits limits = line ? line->limits() : QORCrvLimits();
  double length = limits.IsEmpty() ? 0 : line->point(limits.low).DistanceTo(line->point(limits.high));
  return length < Unbounded ? length : 0;
}

static void ProposeOnOneElement(const PickedElements& elements, const TypeList& types, Proposals& proposals) {
  for (const QORICstData_var& type : types) {
    if (type->GetNbElements() != 1) continue;
    QORUnicodeString name = type->GetStartUp()->GetType();
    int kind = elements.kinds[0];
    double value = 0;
    if (name == QORCstVal_Type_Reference) {
      if (IsReferencePlane(elements.picked[0])) continue;
    } else if (name == QORCstVal_Type_Length && kind == QORFeatureType_Line) {
      value = LengthOfLine(elements.shown[0]);
      if (value == 0) continue;
    } else if ((name == QORCstVal_Type_Radius && (kind == QORFeatureType_Sphere || kind == QORFeatureType_Cylinder)) ||
               (name == QORCstVal_Type_AngleInternal && kind == QORFeatureType_Cone)) {
      QORFGetBlocDim(elements.shown[0], kind, value);
    } else {
      continue;
    }
    proposals.Append(
        new QORMfPossibleCst(elements.picked[0], nullptr, nullptr, type, CstStatus_True, {}, {}, value, {}));
  }
}

// --- Two elements, or two planes and the line about which they turn ---

void AttributeWishes::Note(const QORUnicodeString& name, const QORUnicodeString& value) {
  for (std::size_t i : {Orientation, Parallelism, Side}) {
    if (name != signedAttributes[i].name) continue;
    demanded[i] = true;
    for (auto& [sign, word] : signedAttributes[i].demanded)
      if (value == *word) signs[i] = sign;
    return;
  }
  QORMfStatic::TraceCst("*** WARNING QORMfCstAnalyse: Ignoring ", name, 0);
}

// False when the solver does not know the type between such elements.
static bool AskSolver(const PickedElements& elements, int type, bool hasUser, const AttributeWishes& wishes,
                      SolverAnswer& answer) {
  QORError* error = qor::Guard([&] {
    QORICst_var tried =
        qor::Take(qor::Unknown(new QORCppCst(type, elements.shown[0], elements.shown[1], elements.shown[2])));
    QORISolverAccess_var access = tried;
    if (wishes.demanded[Parallelism]) access->SetParallelism(wishes.signs[Parallelism]);  // tells what is loaded
    if (access->LoadAlone()) {
      answer.count = 0;
      return;
    }
    if (hasUser) {
      access->SetSide(wishes.demanded[Side] ? wishes.signs[Side] : type == CstType_Angle ? 2 : 0);
      if (wishes.demanded[Orientation]) access->SetOrientation(wishes.signs[Orientation]);
    }
    int several = 0;
    access->GiveAnalyse(&several, &answer.validity, answer.values, answer.orientations, answer.sides);
    answer.count = std::max(1, several);
  });
  if (!error) return answer.count;
  if (!error->IsAKindOf(QORMfErrInvalidType::ClassName()) && !error->IsAKindOf(QORMfErrNotYetImplemented::ClassName()))
    qor::Raise(error);
  Flush(error);
  return false;
}

static QORCstStatus StatusFromValidity(int validity) {
  static constexpr QORCstStatus statuses[] = {CstStatus_True,           CstStatus_False,       CstStatus_False_Imp_Attr,
                                              CstStatus_False_Val_Attr, CstStatus_False_Value, CstStatus_True};
  return validity >= 0 && validity <= 5 ? statuses[validity] : CstStatus_ERROR;
}

// For what the type does not demand, how the elements lie.
static void AddFoundAttributes(const QORListValQORUnicodeString& possible, const AttributeWishes& wishes,
                               const SolverAnswer& answer, int solution, QORListValQORUnicodeString& names,
                               QORListValQORUnicodeString& values) {
  for (std::size_t attribute : {Orientation, Parallelism, Side}) {
    auto& [name, demanded, found] = signedAttributes[attribute];
    if (wishes.demanded[attribute] || !possible.Locate(name)) continue;
    int sign = attribute == Side ? answer.sides[solution] : answer.orientations[solution];
    for (auto& [code, word] : found) {
      if (code != sign) continue;
      names.Append(name);
      values.Append(*word);
    }
  }
}

// Two lines that pass each other in space. Those that meet have an angle, but no distance.
static bool AreAskew(const PickedElements& elements) {
  QORMathPoint points[2];
  QORMathVector directions[2];
  for (std::size_t i : {0u, 1u}) {
    if (elements.kinds[i] != QORFeatureType_Line) return false;
    double numbers[6] = {};
    QORFGetBlocMath(elements.shown[i], QORFeatureType_Line, numbers);
    points[i] = QORMathPoint(numbers);
    directions[i] = QORMathVector(numbers + 3);
  }
  QORMathVector across = directions[0] ^ directions[1];
  return across.Norm() > 0.001 && std::abs((points[1] - points[0]) * across) > 0.001 * across.Norm();
}

// How long it stays where it is when a constraint needs one of two elements to move.
static int FirmnessOf(const QORBaseUnknown_var& element) {
  enum { Free, Shape, Placed, Held };

  QORIBloc_var bloc = qor::MovablesOf(element).First();
  if (!bloc || bloc->IsFixed() == Fixed) return Held;
  QORListValQORBaseUnknown_var constraints, others;
  bloc->ListConnectedDrivingCsts(constraints, others);
  return constraints.Size() ? Placed : QORIMfBRep_var(element) ? Shape : Free;
}

// Planes that cross become parallel for a distance: one of them turns, and should stay where it stands. The solver
// counts from the first, as of equal ones the second gives way. What is firmer stays also when it is second.
static void CountFromWhatStays(const PickedElements& elements, bool hasUser, const AttributeWishes& wishes,
                               SolverAnswer& answer) {
  bool planes = elements.kinds[0] == QORFeatureType_Plane && elements.kinds[1] == QORFeatureType_Plane;
  if (!planes || answer.validity != QORSolverConstraint::Invalid) return;
  if (FirmnessOf(elements.picked[0]) >= FirmnessOf(elements.picked[1])) return;
  PickedElements swapped = elements;
  std::swap(swapped.shown[0], swapped.shown[1]);
  SolverAnswer back;
  if (!AskSolver(swapped, CstType_Distance, hasUser, wishes, back)) return;
  answer.values[0] = back.values[0];
  answer.sides[0] = answer.orientations[0] > 0 ? -back.sides[0] : back.sides[0];
}

static void ProposeType(const PickedElements& elements, const QORICstData_var& data, AttributeWishes& wishes,
                        Proposals& proposals) {
  QORIUsrCstType_var user = data;
  if (user && !user->ValidateSelectedElements(elements.shown[0], elements.shown[1])) return;
  QORListValQORUnicodeString demandedNames, demandedValues;
  if (user) user->GetSpecAttributes(elements.shown[0], elements.shown[1], demandedNames, demandedValues);
  int type = QORFIntCstType(data->GetStartUp()->GetType());
  if (type == CstType_Distance && !demandedNames.Locate(QORCstAttr_Parallelism) && AreAskew(elements)) {
    demandedNames.Append(QORCstAttr_Parallelism);  // else a distance asks for parallel lines
    demandedValues.Append(QORCstVal_Parallelism_NoParallel);
  }
  std::fill_n(wishes.demanded, 3, false);
  for (int i = 1; i <= demandedNames.Size(); ++i) wishes.Note(demandedNames[i], demandedValues[i]);

  SolverAnswer answer;
  if (!AskSolver(elements, type, bool(user), wishes, answer)) return;
  if (type == CstType_Distance) CountFromWhatStays(elements, bool(user), wishes, answer);

  QORListValQORUnicodeString possible = data->ListAttributes(elements.kinds[0], elements.kinds[1]);
  for (int i = 0; i < answer.count; ++i) {
    double value = answer.values[i];
    if (type == CstType_Distance && value == -1) value = 0;
    if (type == CstType_Distance && answer.sides[i] == -1) value = -value;
    QORListValQORUnicodeString names = demandedNames, values = demandedValues;
    AddFoundAttributes(possible, wishes, answer, i, names, values);
    if (values.Locate(QORCstVal_Side_Signed_FromOppositeValue)) value = std::abs(value);
    auto* proposal = new QORMfPossibleCst(elements.picked[0], elements.picked[1], elements.picked[2], data,
                                          StatusFromValidity(answer.validity), names, values, value, {});
    if (!user || user->ValidatePossibleCst(proposal))
      proposals.Append(proposal);
    else
      delete proposal;
  }
}

static void ProposeBetweenElements(const PickedElements& elements, const TypeList& types, Proposals& proposals) {
  QORError* error = qor::Guard([&] {
    AnalysisSession session;
    RegisterSolverCallbacks(SolverUse::TryPossible);
    AttributeWishes wishes;
    for (const QORICstData_var& type : types)
      if (type->GetNbElements() == elements.count) ProposeType(elements, type, wishes, proposals);
  });
  if (!error) return;
  for (QORMfPossibleCst* proposal : proposals) delete proposal;
  proposals.RemoveAll();
  if (error->IsAKindOf(QORMfError::ClassName())) qor::Raise(error);
  Flush(error);
  qor::Raise(new QORMfErrInternalError("Internal error in constraint analysis"));
}

// --- The container's answers ---

class QORMfCstAnalyse : public qor::Answers<qor::Object, QORICstAnalyse> {
  QOR_CLASS(QORMfCstAnalyse, QORBaseUnknown)
  using Element = const QORBaseUnknown_var&;

  Proposals GivePossibleCst(Element element1, Element element2, Element element3, TypeList types) override {
    TracedCall call("GivePossibleCst", element1, element2, element3);
    PickedElements elements(element1, element2, element3);
    if (!types.Size()) types = GetAllCstTypes();
    Proposals proposals;
    if (elements.count == 1) ProposeOnOneElement(elements, types, proposals);
    if (elements.count == 2 || elements.ArePlanesWithLine()) ProposeBetweenElements(elements, types, proposals);
    return proposals;
  }

  int CanCreateDrivingCst(int type, Element element1) override { return CanDrive(type, {element1}); }

  int CanCreateDrivingCst(int type, Element element1, Element element2) override {
    return CanDrive(type, {element1, element2});
  }

  int CanCreateDrivingCst(int type, Element element1, Element element2, Element element3) override {
    return CanDrive(type, {element1, element2, element3});
  }

 private:
  QORIContainer_var Container() const { return GetImpl(); }

  TypeList GetAllCstTypes() const {
    QORICatalogManager_var catalogs = GetImpl();
    QORIContainer_var catalog = catalogs->OpenCatalog("MechMod.feat", QORIContainer::ClassName());
    TypeList types;
    for (const QORICstData_var type : catalog->ListMembers(QORICstData::ClassName())) types.Append(type);
    return types;
  }

  int CanDrive(int type, const QORListValQORBaseUnknown_var& given) const;
};
QOR_REGISTER(QORMfCstAnalyse, DataExtension, "RidadudovaZavuzaz", "QORFeatCont")
QOR_ANSWERS(QORMfCstAnalyse, QORICstAnalyse)

static QORCstElemValidity ValidityOfFirst(const QORListValQORBaseUnknown_var& elements) {
  QORICstElement_var first = elements[1];
  if (elements.Size() == 1) return first->ValidElement();
  return elements.Size() == 2 ? first->ValidElement(elements[2]) : first->ValidElement(elements[2], elements[3]);
}

// 2: all elements move within sketches, 3: none does, 0: some do.
static int DimensionOf(const QORListValQORBaseUnknown_var& elements) {
  auto flat = std::ranges::count_if(elements, [](const QORBaseUnknown_var& element) {
    return bool(QORI2DWFGeometry_var(QORFFindMovable(element, 3)));
  });
  return flat == elements.Size() ? 2 : flat ? 0 : 3;
}

int QORMfCstAnalyse::CanDrive(int type, const QORListValQORBaseUnknown_var& given) const {
  TracedCall call("CanCreateDrivingCst", given);
  QORListValQORBaseUnknown_var elements;
  for (const QORBaseUnknown_var& element : given)
    if (element) elements.Append(element);
  bool constrainable = elements.Size() && std::ranges::all_of(elements, [](const QORBaseUnknown_var& element) {
                         return bool(QORICstElement_var(element));
                       });
  if (!constrainable || !(ValidityOfFirst(elements) & ConstrainedOnly)) return call.Answer(0);
  QORUnicodeString name = QORFStrCstType(type);
  QORICstData_var data = FindStartUp(QORISpecObject::ClassName(), name, name, Container());
  return call.Answer(data && data->ValidElements(elements, DimensionOf(elements)) & ConstrainedOnly ? 1 : 0);
}
