#include "BondDesk/agents/QORFeatureAgent.h"

#include <algorithm>

#include "BondDesk/traces.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIPathAccess.h"
#include "features/documents/QORDocument.h"
#include "products/QORIProduct.h"
#include "system/errors.h"

QOR_REGISTER(QORFeatureAgent, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORFeatureImportPath, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORFeatureImportGraphicPath, Implementation, "RidadudovaZavuzazUI")

static void TracePick(const QORFeatureAgent& agent, const char* step, const std::string& result) {
  QORTrace& trace = qor::SelectionAgentTrace();
  if (trace.IsActive())
    trace.Put(
        (std::string(agent.IsA()) + "::" + step + " " + agent.GetName().Characters() + ": " + result + "\n").c_str());
}

static void TracePath(const qor::DecodedPick& pick) {
  QORTrace& trace = qor::SelectionObjectTrace();
  if (trace.IsActive())
    trace.Put(("Path: context " + std::to_string(pick.GiveContext()) + ", featurized " +
               std::to_string(pick.IsAFeaturizedGeometry()) + "\n")
                  .c_str());
}

QORFeatureAgent::QORFeatureAgent(const QORString& name, const char* elementType, unsigned long long behavior,
                                 unsigned long featurizationMode, const QORBaseUnknown_var& referenceObject,
                                 unsigned long agentFlags)
    : QORPathElementAgent(name, elementType, behavior),
      featurizationMode(featurizationMode),
      agentFlags(agentFlags),
      referenceObject(referenceObject) {
  if (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor()) SetActiveObjectPath(&editor->GetUIActiveObject());
}

void QORFeatureAgent::SetAgentBehavior(unsigned long mode, const QORBaseUnknown_var& reference, unsigned long flags) {
  featurizationMode = mode;
  referenceObject = reference;
  agentFlags = flags;
}

void QORFeatureAgent::SetActiveObjectPath(const QORPathElement* path) {
  if (!path) return;
  activePath = qor::Take(new QORPathElement(path));
  QORISpecObject_var leaf = QORBaseUnknown_var(activePath->GetLeafElement());
  importFactory = leaf ? leaf->GetFeatContainer() : nullptr;
  QORISpecObject_var feature = QORBaseUnknown_var(activePath->FindElement(QORISpecObject::ClassId()));
  datumFactory = feature ? feature->GetFeatContainer() : nullptr;
}

// ---- what commands ask

int QORFeatureAgent::DecodeNotification(QORCommand* from, QORNotification* notification) {
  if (qor::TypeFilterTrace().IsActive())
    for (int position = 1; !GetElementType(position).IsNull(); ++position)
      qor::TypeFilterTrace().Put((std::string(GetElementType(position).Characters()) + "\n").c_str());
  AgentDecodeInitialization();
  return QORPathElementAgent::DecodeNotification(from, notification);
}

void QORFeatureAgent::AgentDecodeInitialization() {
  errorCode = NoError;
  acceptedPaths = 0;
  inContext = 0;
  featurized = 0;
  rerouted = 0;
}

int QORFeatureAgent::AgentError() { return acceptedPaths > 0 ? int(NoError) : errorCode; }

QORBaseUnknown* QORFeatureAgent::GetElementValue() {
  element = GetElementValue(GetValue());
  return element;
}

QORBaseUnknown* QORFeatureAgent::GetElementValue(QORPathElement* path) {
  return path ? path->GetLeafElement() : nullptr;
}

int QORFeatureAgent::ElementInContext(QORPathElement* path) {
  auto* pick = dynamic_cast<qor::DecodedPick*>(path);
  return pick ? pick->GiveContext() : inContext;
}

int QORFeatureAgent::ElementInContext() { return inContext; }

unsigned char QORFeatureAgent::FeaturizedElement(QORPathElement* path) {
  auto* pick = dynamic_cast<qor::DecodedPick*>(path);
  return pick ? pick->IsAFeaturizedGeometry() : featurized;
}

unsigned char QORFeatureAgent::FeaturizedElement() { return featurized; }

// ---- the two steps

QORPathElement_var QORFeatureAgent::Receive(QORPathElement* result, const QORPathElement* given) {
  return result == given ? QORPathElement_var(result) : qor::Take(result);
}

QORPathElement* QORFeatureAgent::Return(const QORPathElement_var& result, const QORPathElement* given) {
  QORPathElement* path = result;
  if (path && path != given) path->AddRef();
  return path;
}

QORPathElement* QORFeatureAgent::CheckPath(QORPathElement* path, int position) {
  if (!path || position < 1) return nullptr;
  QORPathElement_var kept = RemoveExtraGeometry(path, position);
  int status = GiveDecodeStatus(*path);
  bool isNew = status == NewPath;
  if (isNew) {
    bool admitted = IsAdmitted(kept);
    ShowStatusText();
    kept = admitted ? Receive(ExtraCheckPath(kept, position), kept) : nullptr;
    status = kept ? int(NoError) : errorCode ? errorCode : int(NotImported);
    if (agentFlags == 0) AddDecodeResult(*path, status);
  } else {
    ShowStatusText();
  }
  errorCode = status;
  TracePick(*this, "CheckPath", (isNew ? "status " : "known, status ") + std::to_string(status));
  if (status != NoError) return nullptr;
  ++acceptedPaths;
  return Return(kept, path);
}

QORPathElement* QORFeatureAgent::ProcessPath(QORPathElement* path, int position) {
  if (!path || position < 1) return nullptr;
  featurized = 0;
  inContext = 0;
  rerouted = 0;
  QORBaseUnknown_var picked = GiveSelectedElement(path, position, 1, rerouted);
  QORPathElement_var kept = RemoveExtraGeometry(path, position);
  kept = IsAdmitted(kept) ? Bring(kept, position, picked) : nullptr;
  if (kept) kept = Receive(ExtraProcessPath(kept, position, picked), kept);
  TracePick(*this, "ProcessPath", kept ? "taken" : "refused, error " + std::to_string(errorCode));
  if (!kept) {
    --acceptedPaths;
    return nullptr;
  }
  qor::DecodedPick pick(inContext, featurized, contextTransformation);
  TracePath(pick);
  if (auto* graphic = dynamic_cast<QORGraphicPathElement*>(kept.Get()))
    return new QORFeatureImportGraphicPath(*graphic, pick);
  return new QORFeatureImportPath(*kept.operator->(), pick);
}

QORPathElement* QORFeatureAgent::ExtraProcessPath(QORPathElement* path, int, const QORBaseUnknown_var& picked) {
  return inContext ? path : Featurized(path, picked);
}

QORPathElement* QORFeatureAgent::Featurized(QORPathElement* path, const QORBaseUnknown_var& picked) {
  if (featurizationMode & MfNoFeaturization) return path;
  QORISpecObject_var feature = FeaturizeGeometry(picked);
  return feature ? Return(PathSubstitution(path, feature), path) : path;
}

bool QORFeatureAgent::IsAdmitted(QORPathElement* path) {
  if (IsAnElementInCurrentPart(path)) return true;
  inContext = 1;
  return agentFlags & TakeOtherParts;
}

// Goes again with the next pick. What others told stays.
void QORFeatureAgent::ShowStatusText() {
  QORApplicationFrame* frame = QORApplicationFrame::GetFrame();
  if (!frame || (statusText.IsEmpty() && !(frame->GetMessage() == shownText))) return;
  frame->SetMessage(statusText);
  shownText = statusText;
}

// ---- what was meant

QORBaseUnknown_var QORFeatureAgent::GiveSelectedElement(const QORPathElement* path, int position, int retrieveFeature,
                                                        unsigned char& reroutedNow) {
  QORString type = GetElementType(position);
  QORPathElement walk(*path);
  walk.InitToLeafElement();
  QORBaseUnknown* found = type.IsNull() ? nullptr : walk.NextFatherElement();
  while (found && !Answer(found, type)) found = walk.NextFatherElement();
  if (!found) return path->GetLeafElement();
  if (!retrieveFeature) return found;

  QORBaseUnknown* feature = found;
  while (feature && !QORISpecObject_var(QORBaseUnknown_var(feature))) feature = walk.NextFatherElement();
  if (!feature || !Answer(feature, type)) return found;
  if (feature != path->GetLeafElement()) rerouted = reroutedNow = 1;
  return feature;
}

QORPathElement_var QORFeatureAgent::RemoveExtraGeometry(QORPathElement* path, int position) {
  unsigned char reroutedNow = 0;
  QORBaseUnknown_var feature = GiveSelectedElement(path, position, 1, reroutedNow);
  if (!reroutedNow) return path;
  auto* graphic = dynamic_cast<QORGraphicPathElement*>(path);
  QORPathElement_var kept = qor::Take(graphic ? new QORGraphicPathElement(*path) : new QORPathElement(path));
  while (kept->GetLeafElement() && feature != kept->GetLeafElement()) {
    kept->InitToLeafElement();
    kept->NextFatherElement();
    kept->RemoveElement();
  }
  return kept;
}

// Where the edited part stands a second time in the assembly, its elements lie elsewhere: they are not those edited.
bool QORFeatureAgent::IsAnElementInCurrentPart(QORPathElement* path) {
  if (!importFactory || !path) return true;
  QORIProduct_var picked = importFactory->GetSelectedProduct(path),
                  edited = importFactory->GetSelectedProduct(activePath);
  if (picked == edited) return true;
  bool isTwin = picked && edited && picked->ReferenceOf() == edited->ReferenceOf();
  return !isTwin && !importFactory->GetCommonProduct(path, activePath);
}

// ---- features for geometry

QORISpecObject_var QORFeatureAgent::FeaturizeGeometry(const QORBaseUnknown_var& picked) {
  if (!picked || QORISpecObject_var(picked)) return nullptr;
  QORISpecObject_var feature;
  QORIFeaturize_var geometry = picked;
  if (geometry) {
    QORISpecObject_var reference = referenceObject;
    Flush(qor::Guard([&] {
      if (featurizationMode & MfFunctionalFeaturization)
        feature = geometry->FeaturizeF(featurizationMode);
      else if (featurizationMode & MfRelimitedFeaturization)
        feature = geometry->FeaturizeR(reference, featurizationMode);
      else if (featurizationMode & MfBorderFeaturization)
        feature = geometry->FeaturizeBorder(reference, featurizationMode);
      else if (featurizationMode & MfWireFeaturization)
        feature = geometry->FeaturizeWire(reference, featurizationMode);
    }));
  }
  if (feature)
    featurized = 1;
  else
    errorCode = NoFeature;
  return feature;
}

// A path from a viewer keeps the place where it was picked.
QORPathElement_var QORFeatureAgent::PathSubstitution(const QORPathElement_var& path, const QORBaseUnknown_var& object) {
  if (!object) return path;
  QORPathElement_var replacement;
  if (BuildPath(object, replacement) != S_OK) {
    errorCode = NoPath;
    return path;
  }
  auto* graphic = dynamic_cast<QORGraphicPathElement*>(path.Get());
  if (!graphic) return replacement;
  QORPathElement* picked = new QORGraphicPathElement(*replacement.operator->(), graphic->GetIntersection(),
                                                     graphic->GetNormale(), graphic->GetPixelSize());
  return qor::Take(picked);
}

// A feature knows its part, but not in which of its places in an assembly the part is edited.
static void AddPlace(const QORPathElement_var& edited, const QORPathElement_var& path) {
  if (!edited) return;
  QORPathElement above(edited.Get());
  if (!above.FindElement(path->GetTopElement())) return;
  while (QORBaseUnknown* father = above.NextFatherElement())
    if (!dynamic_cast<QORDocument*>(father)) path->AddFatherElement(father);
}

HRESULT QORFeatureAgent::BuildPath(const QORBaseUnknown_var& object, QORPathElement_var& path) {
  if (QORIPathAccess_var access = object) {
    path = qor::Take(access->GetPathElement());
    if (!path) return E_FAIL;
    AddPlace(activePath, path);
    return S_OK;
  }
  QORISpecObject_var active = activePath ? QORBaseUnknown_var(activePath->GetLeafElement()) : nullptr;
  if (!active || !QORISpecObject_var(object)) return E_FAIL;
  path = qor::Take(new QORPathElement(activePath.Get()));
  std::vector<QORISpecObject_var> below;
  for (QORISpecObject_var feature = object; feature && feature != active; feature = feature->GetFather())
    below.push_back(feature);
  path->InitToLeafElement();
  path->NextFatherElement();
  for (auto feature = below.rbegin(); feature != below.rend(); ++feature) path->AddChildElement(*feature);
  path->InitToTopElement();
  if (dynamic_cast<QORDocument*>(path->NextChildElement())) path->RemoveElement();
  return S_OK;
}

// ---- what was decoded already

// Two selections of the same face are different objects.
static bool IsSameSelection(QORBaseUnknown* one, QORBaseUnknown* other) {
  QORIBRepAccess_var first = QORBaseUnknown_var(one), second = QORBaseUnknown_var(other);
  return first && second && first == second;
}

static bool IsSamePath(const QORPathElement& one, const QORPathElement& other) {
  if (one.Size() != other.Size()) return false;
  QORPathElement first(one), second(other);
  first.InitToLeafElement();
  second.InitToLeafElement();
  for (bool leaf = true;; leaf = false) {
    QORBaseUnknown *a = first.NextFatherElement(), *b = second.NextFatherElement();
    if (!a || !b) return a == b;
    if (a != b && !(leaf && IsSameSelection(a, b))) return false;
  }
}

int QORFeatureAgent::GiveDecodeStatus(const QORPathElement& path) {
  auto known = std::find_if(decoded.rbegin(), decoded.rend(),
                            [&](const Decoded& former) { return IsSamePath(*former.path.operator->(), path); });
  if (known == decoded.rend()) {
    rerouted = 0;
    featurized = 0;
    inContext = 0;
    statusText = "";
    return NewPath;
  }
  inContext = known->inContext;
  statusText = known->statusText;
  return known->status;
}

// The path is copied: the one given may be changed by others.
void QORFeatureAgent::AddDecodeResult(const QORPathElement& path, int status) {
  decoded.push_back({qor::Take(new QORPathElement(&path)), status, inContext, statusText});
}
