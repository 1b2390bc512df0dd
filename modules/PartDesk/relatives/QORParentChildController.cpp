#include "PartDesk/relatives/QORParentChildController.h"

#include <algorithm>

#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "features/QORISpecObject.h"
#include "tree/QORINavigContainer.h"

QOR_REGISTER(QORParentChildController, DataExtension, "RidadudovaZavuzazUI", "QORNavigController")
QOR_ANSWERS(QORParentChildController, QORIParentChildrenController)

static QORParentChildNavig* AsNavig(QORBaseUnknown* object) { return dynamic_cast<QORParentChildNavig*>(object); }

// ---- settings

HRESULT QORParentChildController::SetListInterface(const GUID& id) {
  listInterface = id;
  return S_OK;
}

HRESULT QORParentChildController::SetNodeInterface(const GUID& id) {
  nodeInterface = id;
  return S_OK;
}

HRESULT QORParentChildController::SetDocumentCheck(int check) {
  documentCheck = check;
  return S_OK;
}

HRESULT QORParentChildController::SetContextPath(QORPathElement* path) {
  contextPath = path ? qor::Take(new QORPathElement(path)) : QORPathElement_var();
  return S_OK;
}

HRESULT QORParentChildController::SetImportSources(int shown) {
  importSources = shown;
  return S_OK;
}

// ---- root

void QORParentChildController::Reset() {
  QORINavigContainer_var(GetImpl())->RemoveAll();
  root = nullptr;
  rootDocument = nullptr;
  answers.clear();
  isRootGone = false;
  navigs.RemoveAll();
}

HRESULT QORParentChildController::SetRoot(QORBaseUnknown* given) {
  QORBaseUnknown_var object = given;  // the graph that ends here may be the last to hold it
  Reset();
  QORParentChildNavig* navig = FindOrCreateNavig(object);
  if (!navig) {
    contextPath = nullptr;
    return E_FAIL;
  }
  root = static_cast<qor::Object*>(navig);
  rootDocument = QORDocument::Of(object);
  bool alone = ComputeParents(*navig).empty() & ComputeChildren(*navig).empty();
  navig->SetParentsState(QORParentChildNavig::Root);
  navig->SetChildrenState(QORParentChildNavig::Root);
  QORINavigContainer_var(GetImpl())->AddRoot(root);
  return alone ? E_FAIL : S_OK;
}

HRESULT QORParentChildController::GetRoot(QORBaseUnknown_var& object) {
  QORParentChildNavig* navig = AsNavig(root);
  object = navig ? navig->GetObject() : nullptr;
  return navig ? S_OK : E_FAIL;
}

// ---- relatives

QORParentChildNavig* QORParentChildController::FindOrCreateNavig(const QORBaseUnknown_var& object,
                                                                 const QORBaseUnknown_var& context) {
  if (!object) return nullptr;
  for (const QORBaseUnknown_var& known : navigs) {
    QORParentChildNavig* navig = AsNavig(known);
    bool sameContext = !context || navig->GetProductContext() == context;
    if (navig->GetObject() == object->GetImpl() && sameContext) return navig;
  }
  auto* navig = new QORParentChildNavig(object);
  navigs.Append(qor::Take(static_cast<QORBaseUnknown*>(static_cast<qor::Object*>(navig))));
  navig->SetProductContext(context);
  QORDocument* document = documentCheck ? QORDocument::Of(object) : nullptr;
  if (document && rootDocument && !rootDocument->IsEqual(document)) navig->SetOtherDocument(1);
  return navig;
}

// An object that is no node is passed through: its own relatives stand in its place.
void QORParentChildController::CollectRelatives(const QORBaseUnknown_var& object, Fill fill,
                                                QORListPtrQORBaseUnknown& found, QORListValQORBaseUnknown_var& passed) {
  void* answer = nullptr;
  if (passed.Locate(object) || object->QueryInterface(listInterface, &answer) != S_OK) return;
  passed.Append(object);
  QORIParentChildrenList_var relatives = qor::Take(static_cast<QORBaseUnknown*>(answer));
  QORListValQORBaseUnknown_var listed;
  (relatives.operator->()->*fill)(listed);
  listed.RemoveDuplicates();
  for (const QORBaseUnknown_var& relative : listed) {
    void* shown = nullptr;
    if (!relative) continue;
    if (relative->QueryInterface(nodeInterface, &shown) == S_OK) {
      static_cast<QORBaseUnknown*>(shown)->Release();
      QORBaseUnknown* navig = static_cast<qor::Object*>(FindOrCreateNavig(relative));
      found.AppendOnce(navig);
    } else {
      CollectRelatives(relative, fill, found, passed);
    }
  }
}

void QORParentChildController::AddImportSource(const QORBaseUnknown_var& object, QORListPtrQORBaseUnknown& parents) {
  QORIMechanicalImport_var import = object;
  if (!import) return;
  QORISpecObject_var source = import->GetSelectedFeatureInSourceProduct();
  if (!source) source = import->GetDirectlyImportedFrom();
  if (QORParentChildNavig* navig = FindOrCreateNavig(source, import->GetSourceProduct()))
    parents.Append(static_cast<qor::Object*>(navig));
}

static QORParentChildController::Navigs ListNavigs(const QORListPtrQORBaseUnknown* relatives) {
  QORParentChildController::Navigs all;
  for (QORBaseUnknown* relative : *relatives) all.push_back(AsNavig(relative));
  return all;
}

QORListPtrQORBaseUnknown QORParentChildController::Ask(QORParentChildNavig& navig, Fill fill) {
  QORListPtrQORBaseUnknown relatives;
  QORListValQORBaseUnknown_var passed;
  CollectRelatives(navig.GetObject(), fill, relatives, passed);
  if (importSources && fill == &QORIParentChildrenList::FillParentsList) AddImportSource(navig.GetObject(), relatives);
  return relatives;
}

QORParentChildController::Navigs QORParentChildController::ComputeParents(QORParentChildNavig& navig) {
  if (!navig.GetParentsList()) {
    answers.push_back({&navig, &QORIParentChildrenList::FillParentsList, {}});
    answers.back().relatives = Ask(navig, answers.back().fill);
    navig.SetParentsList(answers.back().relatives);
  }
  return ListNavigs(navig.GetParentsList());
}

QORParentChildController::Navigs QORParentChildController::ComputeChildren(QORParentChildNavig& navig) {
  if (!navig.GetChildrenList()) {
    answers.push_back({&navig, &QORIParentChildrenList::FillChildrenList, {}});
    answers.back().relatives = Ask(navig, answers.back().fill);
    navig.SetChildrenList(answers.back().relatives);
  }
  return ListNavigs(navig.GetChildrenList());
}

void QORParentChildController::Refresh() {
  QORParentChildNavig* top = AsNavig(root);
  if (!top) return;
  if (top->IsNull()) {
    isRootGone = true;
    return;
  }
  auto isOld = [this](const Answer& answer) {
    return answer.navig->IsNull() || !std::ranges::equal(Ask(*answer.navig, answer.fill), answer.relatives);
  };
  if (isRootGone || std::ranges::any_of(answers, isOld)) SetRoot(top->GetObject());
}

static QORPathElement_var PathTo(QORBaseUnknown* object, QORPathElement* context) {
  QORPathElement* path = nullptr;
  QORMMUIPathAnalyse::FromElemToPath(object, context, path);
  return qor::Take(path);
}

QORPathElement_var QORParentChildController::BuildPath(QORParentChildNavig& navig) const {
  QORBaseUnknown_var product = navig.GetProductContext();
  return PathTo(navig.GetObject(), product ? PathTo(product, contextPath) : contextPath);
}
