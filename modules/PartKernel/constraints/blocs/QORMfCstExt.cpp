#include "PartKernel/constraints/blocs/QORMfCstExt.h"

#include <array>

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/constraints/feature/raise_traced.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIPartition.h"
#include "PartKernel/solving/blocs/QORMfDrag.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/loading/keyed_set.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "features/QORISpecAttrAccess.h"
#include "products/QORIMovable.h"
#include "solver/QORSolverNodes.h"
#include "solver/QORSolverSession.h"

QOR_REGISTER(QORMfCstExt, DataExtension, "RidadudovaZavuzaz", "Constraint", "QORCppCst")
QOR_ANSWERS(QORMfCstExt, QORIExtCst)

struct CstSolverData {
  struct Element {
    QORListValQORBaseUnknown_var blocs;
    QORListValQORIExtBloc_var extensions;  // of each bloc, at the same position
    bool filled = false;
  };

  Element& Of(int element) { return elements[element - 1]; }

  std::array<Element, 3> elements;
  QORListValQORIExtBloc_var extensions;  // of all elements, in their order
  std::array<QORBaseUnknown_var, 3> cached;
  bool isCached = false;
  int state = 2;
};

QORMfCstExt::QORMfCstExt() = default;

QORMfCstExt::~QORMfCstExt() = default;

CstSolverData& QORMfCstExt::Data() {
  if (!data) data = std::make_unique<CstSolverData>();
  return *data;
}

void QORMfCstExt::ResetSolverData() { data.reset(); }

void QORMfCstExt::SetSolverState(int state) { Data().state = state; }

int QORMfCstExt::GetSolverState() { return Data().state; }

// --- Sets of the solver ---

static QORListValQORBaseUnknown_var BlocsToLoad(const QORICst_var& constraint, int element) {
  if (element == 1) return constraint->GetBloc1();
  if (element == 2) return constraint->GetBloc2();
  return {constraint->GetElement3()};
}

static QORSolverSet* NewSet(void* key, QORSolverSet* father) {
  auto* set = new QORSolverSet(key, 2);
  if (father) father->AddNode(set);
  return set;
}

void QORMfCstExt::LoadBloc(int element, QORSolverSet* father, QORSolverSet** loaded) {
  TracedCall call("LoadBloc", element);
  QORICst_var constraint = GetImpl();
  if (!constraint) return;
  int type = constraint->GetCstType();
  QORListValQORBaseUnknown_var candidates = BlocsToLoad(constraint, element);
  QORIBloc_var bloc = candidates.First();
  QORMfStatic::TraceCst(bloc ? "Chargement du bloc" : "Chargement du bloc NULL", 0);
  if (!bloc) {
    if (QORSolverSet* set = LoadWithoutBloc(constraint, type, father)) *loaded = set;
    return;
  }
  QORBaseUnknown* key = bloc->GetImpl();
  QORSolverSet* set = QORSolverSession::AlreadyKnowsAsASet(key);
  if (!set) {
    set = father ? MakeBodyIn(*father, bloc) : MakeKeyedSet(bloc);
  } else if (father && QORMfDrag::DragModeIsOn() && set->GetFather() != father) {
    father->AddNode(set);
  }
  QORBlocFix state = bloc->IsFixed();
  if (state == Fixed || state == ForNextUpdate) {
    set->SetFix(1);
  } else if (type == CstType_Reference) {
    PlaceReference(constraint);
    set->SetFix(1);
  }
  *loaded = set;
}

// The leaf that the solver has for an element of that kind.
static QORSolverNode* KnownLeaf(int kind, const void* key) {
  switch (kind) {
    case QORFeatureType_Point:
      return QORSolverSession::AlreadyKnowsAsAPoint(key);
    case QORFeatureType_Line:
      return QORSolverSession::AlreadyKnowsAsALine(key);
    case QORFeatureType_Plane:
      return QORSolverSession::AlreadyKnowsAsAPlane(key);
    case QORFeatureType_Sphere:
      return QORSolverSession::AlreadyKnowsAsASphere(key);
    case QORFeatureType_Cylinder:
      return QORSolverSession::AlreadyKnowsAsACylinder(key);
    default:
      return nullptr;
  }
}

// What only measures joins the set that holds its element already. A direction of space does not move.
QORSolverSet* QORMfCstExt::LoadWithoutBloc(const QORICst_var& constraint, int type, QORSolverSet* father) {
  if (constraint->GetCstMode() == QORCstVal_Mode_Measured) {
    QORBaseUnknown_var element = constraint->GetElement1();
    if (!element) {
      QORMfStatic::TraceCst("QORFLoadBloc7 ERROR", 0);
      qor::Raise(new QORMfErrNullPointerAccess("elem"));
    }
    QORFeatureType kind;
    QORFGetType(element, kind, 0, nullptr);
    QORSolverNode* leaf = KnownLeaf(kind, element->GetImpl());
    return leaf ? leaf->GetFather() : NewSet(nullptr, father);
  }
  if (type != CstType_ParallelAxis && type != CstType_PerpendAxis) return nullptr;
  QORSolverSet* set = NewSet(nullptr, father);
  set->SetFix(1);
  return set;
}

void PlaceReference(const QORICst_var& constraint) {
  QORISpecAttrAccess_var attributes = constraint;
  QORISpecAttrKey* key = attributes ? QORKeySetMechMod::GetKeyConstraintposition(attributes) : nullptr;
  double coefficients[12];
  if (!key || attributes->Size(key) != int(std::size(coefficients))) return;
  for (int i = 0; i < int(std::size(coefficients)); ++i) coefficients[i] = attributes->GetDouble(key, i + 1);
  QORIMovable_var movable = QORFFindMovable(constraint->GetElement1(), 3);
  if (movable) movable->PutAt(QORMathTransformation(coefficients, std::size(coefficients)), nullptr, 1);
}

// --- Blocs of the elements ---

// A bloc that is split into parts for solving is replaced by the part that holds the element.
static QORBaseUnknown_var PartOfBloc(const QORBaseUnknown_var& bloc, const QORBaseUnknown_var& element) {
  QORIPartition_var partition = BlocSolve::dragRoot ? nullptr : bloc;
  QORListValQORIBloc_var parts;
  if (partition) partition->GetPartition(bloc, parts);
  if (!parts.Size()) return bloc;
  QORIBloc_var part;
  partition->GetPartitionOfElement(element, part);
  return part;
}

void QORMfCstExt::FillBlocs() {
  QORICst_var constraint = GetImpl();
  QORListValQORBaseUnknown_var blocs[3];
  constraint->GetBlocs(blocs[0], blocs[1], blocs[2]);
  CstSolverData& filled = Data();
  filled.extensions.RemoveAll();
  for (int i = 0; i < 3; ++i) filled.elements[i] = {blocs[i], {}, true};
  for (int i = 0; i < 3 && blocs[i].Size(); ++i) {
    CstSolverData::Element& element = filled.elements[i];
    for (QORBaseUnknown_var& bloc : element.blocs) {
      bloc = PartOfBloc(bloc, constraint->GetElement(i + 1));
      element.extensions.Append(QORIExtBloc_var(bloc));
    }
    filled.extensions.Append(element.extensions);
  }
}

QORListValQORBaseUnknown_var& QORMfCstExt::ListElementBlocs(int element) {
  if (!Data().Of(element).filled) FillBlocs();
  return Data().Of(element).blocs;
}

QORListValQORIExtBloc_var& QORMfCstExt::ListElementExtBlocs(int element) {
  if (!Data().Of(element).filled) FillBlocs();
  return Data().Of(element).extensions;
}

QORListValQORIExtBloc_var& QORMfCstExt::ListExtBlocs() {
  if (!Data().Of(1).filled) FillBlocs();
  return Data().extensions;
}

void QORMfCstExt::AddElementBloc(int element, const QORBaseUnknown_var& bloc) {
  CstSolverData::Element& blocs = Data().Of(element);
  blocs.blocs.Append(bloc);
  blocs.filled = true;
}

int QORMfCstExt::ModifyBloc(const int& position, const QORIExtBloc_var& bloc) {
  TracedCall call("ModifyBloc", Data().extensions[position], bloc);
  int inElement = position;
  for (CstSolverData::Element& element : Data().elements) {
    if (inElement > element.blocs.Size()) {
      inElement -= element.blocs.Size();
      continue;
    }
    element.blocs.Replace(inElement, bloc);
    element.extensions.Replace(inElement, bloc);
    break;
  }
  Data().extensions.Replace(position, bloc);
  return 0;
}

// --- Elements ---

void QORMfCstExt::GetCachedElements(QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                                    QORBaseUnknown_var& element3) {
  std::array<QORBaseUnknown_var, 3>& cached = Data().cached;
  if (BlocSolve::solving && Data().isCached) {
    element1 = cached[0];
    element2 = cached[1];
    element3 = cached[2];
    return;
  }
  QORICst_var(GetImpl())->GetElements(element1, element2, element3);
  if (!BlocSolve::solving) return;
  cached = {element1, element2, element3};
  Data().isCached = true;
}

static QORICst_var ConstraintOrError(const QORBaseUnknown_var& object, const char* text, const char* function) {
  QORICst_var constraint = object;
  if (!constraint) RaiseTraced(function, 1, new QORMfErrNullPointerAccess(text));
  return constraint;
}

static QORBaseUnknown_var ElementOrError(const QORBaseUnknown_var& element, const char* text, const char* function) {
  if (!element) RaiseTraced(function, 2, new QORMfErrNullPointerAccess(text));
  return element;
}

// While possible constraints are tried, elements are taken as they are.
static int KindInSolve(const QORBaseUnknown_var& element) {
  QORFeatureType kind;
  QORFGetType(element, kind, QORMfStatic::GetAnalyse(), nullptr);
  return kind;
}

int QORMfCstExt::GetType1() {
  TracedCall call("GetType1");
  QORICst_var constraint = ConstraintOrError(GetImpl(), "Cst", "GetType1");
  return call.Answer(KindInSolve(ElementOrError(constraint->GetElement1(), "el1", "GetType1")));
}

int QORMfCstExt::GetType2() {
  TracedCall call("GetType2");
  QORICst_var constraint = ConstraintOrError(GetImpl(), "Cst", "GetType2");
  QORBaseUnknown_var element = constraint->GetElement2();
  int type = constraint->GetCstType();
  bool toAxis = type == CstType_ParallelAxis || type == CstType_PerpendAxis;
  if (!element && toAxis) return call.Answer(int(QORFeatureType_Line));
  return call.Answer(KindInSolve(ElementOrError(element, "el2", "GetType2")));
}

static double SizeInSolve(const QORBaseUnknown_var& element, int kind) {
  double dimension = 0;
  QORFGetBlocDim(element, kind, dimension);
  return dimension;
}

double QORMfCstExt::GetBlocDim1(int kind) {
  TracedCall call("GetBlocDim1");
  QORICst_var constraint = ConstraintOrError(GetImpl(), "LaContrainte", "GetBlocDim1");
  return call.Answer(SizeInSolve(ElementOrError(constraint->GetElement1(), "Elem1", "GetBlocDim1"), kind));
}

double QORMfCstExt::GetBlocDim2(int kind) {
  TracedCall call("GetBlocDim2");
  QORICst_var constraint = ConstraintOrError(GetImpl(), "LaContrainte", "GetBlocDim2");
  return call.Answer(SizeInSolve(ElementOrError(constraint->GetElement2(), "Elem2", "GetBlocDim2"), kind));
}
