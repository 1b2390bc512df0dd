// What the container of a part does around a paste or a deletion: it prepares the chains of bodies for the loss of a
// member, finds places for features that have none, keeps the current feature alive, and cleans up behind a paste.
#include <unordered_set>
#include <utility>

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/clipboard/associations_dump.h"
#include "PartKernel/clipboard/inputs.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalCCP.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIPrtContCCPManagement.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORICutAndPastable.h"
#include "features/QORIDescendants.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORIModelEvents.h"
#include "features/QORIProperty.h"
#include "features/QORISpecAttrAccess.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/notices/notices.h"
#include "knowledge/QORIParmRestore.h"
#include "knowledge/outside/QORISketch.h"
#include "products/QORIMove.h"
#include "scripting/ExecutionLog.h"
#include "scripting/dispatch.h"
#include "system/catalogs.h"

QOR_CCP_TRACE(containerTrace);

namespace {
using Feature = QORISpecObject_var;
using Features = QORListValQORISpecObject_var;
}  // namespace

class QORMfPrtContCCP : public qor::Answers<qor::Object, QORIPrtContCCPManagement> {
  QOR_CLASS(QORMfPrtContCCP, QORBaseUnknown)
  void PrepareDeleteOfBooleanOperation(const QORISpecObject_var& operation) override;
  void PrepareDeleteOfShapeFeature(const QORISpecObject_var& feature) override;
  void PrepareDeleteOfBloc(const QORISpecObject_var& bloc) override;

  // Answer the body or geometrical set that the feature then lies in.
  QORISpecObject_var AddFeatureInTool(QORISpecObject_var feature) override;
  QORISpecObject_var AddSolidInTool(QORISpecObject_var solid) override;
  QORISpecObject_var AddGeometricalElementInTool(QORISpecObject_var element) override;

  int IsFeatureRemovable(const QORISpecObject_var& feature, QORListValQORISpecObject_var* removed) override;
  void RestoreOneCurrentFeatureAfterDelete(QORListValQORISpecObject_var* deleted) override;
  void PrepareCurrentFeatureBeforeDelete(const QORISpecObject_var& feature) override;

  void RefreshFormFeatureAfterPaste(const QORISpecObject_var& feature, const QORBaseUnknown_var& newSketch) override;
  void SwapSketchAfterPaste(const QORISpecObject_var& feature, const QORBaseUnknown_var& newSketch,
                            const QORISpecObject_var& oldSketch) override;
  void RestoreParameters(const QORBaseUnknown_var& feature) override;

  void AddFeatureToCleanAfterPaste(const QORISpecObject_var& feature) override { toClean.Append(feature); }

  void CleanFeatureDataAfterPaste(const QORISpecObject_var& feature) override;
  void CleanDataAfterPaste() override;

  void AddFeatureToDestroyOnIncident(const QORISpecObject_var& feature) override { toDestroy.Append(feature); }

  void DestroyFeaturesAfterIncident() override;

 private:
  Feature Part() const { return qor::PartIn(GetImpl()); }

  Feature PreviousFeatureForCurrent(const Feature& feature) const;
  Feature MakeGeometricalSet() const;
  void DumpContainerAfterPaste() const;

  Features toClean;    // placed by the paste that runs
  Features toDestroy;  // begun by it
};
QOR_REGISTER(QORMfPrtContCCP, DataExtension, "RidadudovaZavuzaz", "QORPrtCont")
QOR_ANSWERS(QORMfPrtContCCP, QORIPrtContCCPManagement)

// --- Before a deletion ---

// The body that was consumed comes to light again.
void QORMfPrtContCCP::PrepareDeleteOfBooleanOperation(const QORISpecObject_var& operation) {
  QORIPrtBooleanOperation_var combination = operation;
  Feature body = combination ? combination->GetSecondOperand() : nullptr;
  if (!body) return;
  if (QORIMechanicalVisu_var looks = body) looks->SetVisuOnOff(1);
  Feature father = body->GetFather();
  QORIModelEvents_var events = father;
  if (!events) return;
  events->ConnectTo(body);
  QORCreate notice(body, father);
  events->Dispatch(notice);
}

void QORMfPrtContCCP::PrepareDeleteOfShapeFeature(const QORISpecObject_var& feature) {
  PrepareDeleteOfBooleanOperation(feature);
  if (QORIPrtProceduralView_var chain = feature) chain->ExtractFromProceduralView();
}

void QORMfPrtContCCP::PrepareDeleteOfBloc(const QORISpecObject_var& feature) {
  QORIBloc_var bloc = feature;
  if (!bloc) return;
  QORListValQORBaseUnknown_var outside, constraints = bloc->ListExternalCsts(outside, nullptr);
  constraints.RemoveDuplicates();
  for (const Feature constraint : constraints)
    if (Feature father = constraint ? constraint->GetFather() : nullptr) father->Remove(constraint);
}

// Shapes need their sketches, and the part its planes with what they lie in.
int QORMfPrtContCCP::IsFeatureRemovable(const QORISpecObject_var& feature, QORListValQORISpecObject_var* removed) {
  QORIMechanicalFeature_var sketch = QORISketch_var(feature);
  if (sketch)
    for (const Feature& father : sketch->ListMechanicalFathers())
      if (father->IsSubTypeOf("MechanicalShapeFeature") && !(removed && removed->Locate(father))) return 0;
  if (QORIPrtPart_var part = Part())
    for (const Feature& plane : part->GetReferencePlanes())
      if (qor::IsWithin(plane, feature)) return 0;
  return 1;
}

// --- The current feature ---

Feature QORMfPrtContCCP::PreviousFeatureForCurrent(const Feature& feature) const {
  if (!feature) return nullptr;
  if (QORIBasicTool_var(feature)) {
    QORIPrtPart_var part = Part();
    QORIMechanicalTool_var main = part ? part->GetMainTool() : nullptr;
    Feature last = main ? main->GetLastShapeFeature() : nullptr;
    return last ? last : Feature(main);
  }
  Feature before;
  if (QORIShapeFeatureBody_var shape = feature)
    before = shape->GetPreviousShape();
  else if (QORIMechanicalFeature_var element = feature)
    before = element->GetPrevious();
  else
    return nullptr;
  return before ? before : feature->GetFather();
}

void QORMfPrtContCCP::RestoreOneCurrentFeatureAfterDelete(QORListValQORISpecObject_var* deleted) {
  Feature part = Part();
  if (!part || !deleted) return;
  std::unordered_set<QORBaseUnknown*> gone;
  for (const Feature& feature : *deleted)
    if (feature) gone.insert(feature->GetImpl());
  Feature current = QORIPrtPart_var(part)->GetCurrentFeature();
  if (!current || !gone.count(current->GetImpl())) return;
  // People who have only opened a sketch go on where they did before that.
  GetDefaultCallbackManager(part)->DispatchCallbacks(BeforeCurrentFeatureChange);
  current = QORIPrtPart_var(part)->GetCurrentFeature();
  // Each is asked once: a deleted main body would answer itself for ever.
  while (current && gone.erase(current->GetImpl())) current = PreviousFeatureForCurrent(current);
  bool lives = current && std::none_of(deleted->begin(), deleted->end(), [&](auto& one) { return one == current; });
  if (!lives) return;
  // The log leaves out what is made and deleted again, and with that how people came here.
  ZALVOPart_var script = qor::ExecutionLog::Hears(part) ? part : nullptr;
  if (script && qor::Call(script, "put_InWorkObject", {static_cast<QORBaseUnknown*>(current)}) >= 0) return;
  QORIPrtManagement_var(part)->SetCurrentFeature(current);
}

void QORMfPrtContCCP::PrepareCurrentFeatureBeforeDelete(const QORISpecObject_var& feature) {
  QORIPrtPart_var part = Part();
  if (!part || !feature) return;
  Feature current = part->GetCurrentFeature(), main = part->GetMainTool(), next;
  bool isCurrent = feature == current;
  if (feature->IsSubTypeOf("MechanicalTool")) {
    QORIMechanicalTool_var body = main;
    QORISpecAttribute_var result = body ? body->GetCurrentResultAttribute() : nullptr;
    Feature last = result ? result->GetSpecObject() : nullptr, shown = last ? last : main;
    Features shapes = qor::DescendantsOf(feature, QORIShapeFeatureBody::ClassName());
    if (isCurrent || shapes.Locate(current))
      next = shown;
    else if (!shapes.Size())
      next = main;
  } else if (feature->IsSubTypeOf("HSXTool")) {
    next = main;
  } else if (isCurrent &&
             (feature->IsSubTypeOf("MechanicalShapeFeature") || feature->IsSubTypeOf("GeometricalElement3D"))) {
    next = PreviousFeatureForCurrent(feature);
  }
  QORIPrtManagement_var(part)->SetCurrentFeature(next);
}

// --- Places for features that have none ---

static Feature PutInto(const Feature& tool, const Feature& feature) {
  if (feature->GetFather())
    feature->ChangeFather(MaFtrList, tool, MaFtrList);
  else if (QORIDescendants_var children = tool)
    children->AppendChild(feature);
  return tool;
}

QORISpecObject_var QORMfPrtContCCP::AddFeatureInTool(QORISpecObject_var feature) {
  if (!feature) return nullptr;
  if (Feature father = feature->GetFather()) {
    containerTrace(" - > WARNING : le feature est deja aggrege par ", father);
    return father;
  }
  if (!Part()) return nullptr;
  return feature->IsSubTypeOf("Solid") ? AddSolidInTool(feature) : AddGeometricalElementInTool(feature);
}

// The current body when it is still empty, else a new one.
QORISpecObject_var QORMfPrtContCCP::AddSolidInTool(QORISpecObject_var solid) {
  QORIPrtPart_var part = Part();
  if (!part || !solid) return nullptr;
  QORIMechanicalTool_var body = part->GetCurrentTool();
  if (!body || body->GetFirstShapeFeature()) body = QORIMechanicalRootFactory_var(GetImpl())->CreateTool("");
  QORISpecAttrAccess_var tool = PutInto(body, solid);
  tool->SetSpecObject(QORKeySetMechMod::GetKeyMechanicalToolResultOUT(tool), solid);
  return tool;
}

Feature QORMfPrtContCCP::MakeGeometricalSet() const {
  return QORIMechanicalRootFactory_var(GetImpl())->InsertHSXTool("", QORIPrtPart_var(Part())->GetMainTool(), 0);
}

// Imports have a set of their own. Anything else goes into the set that is worked in, else into the first one.
QORISpecObject_var QORMfPrtContCCP::AddGeometricalElementInTool(QORISpecObject_var element) {
  QORIPrtPart_var part = Part();
  if (!part || !element) return nullptr;
  Feature imports = part->GetBodyForExternalReferences();
  if (QORIMechanicalImport_var(element)) {
    if (imports) return PutInto(imports, element);
    imports = MakeGeometricalSet();
    QORIPrtManagement_var(part)->SetBodyForExternalReferences(imports);
    QORUnicodeString name = QORMsgCatalog::BuildMessage("MechModNLS", "ExternalReferences");
    imports->SetName(name);
    if (QORIAlias_var alias = imports) alias->SetAlias(name);
    return PutInto(imports, element);
  }
  if (QORIHSXTool_var current = part->GetCurrentTool()) return PutInto(current, element);
  for (const Feature& set : qor::DescendantsOf(part, QORIHSXTool::ClassName()))
    if (!(set == imports)) return PutInto(set, element);
  return PutInto(MakeGeometricalSet(), element);
}

// --- After a paste ---

// A feature that may bring its sketch with a displacement within its plane: it takes that back, once. The axis moves,
// as a sketch takes the shapes along whose edges it refers to.
static void TakeBackDisplacement(const Feature& feature, const QORISketch_var& sketch) {
  QORISpecAttribute_var stored = feature->GetAttribute("_TmpTransfo");
  QORIMove_var movable = sketch->GetAxis();
  if (!movable) movable = sketch;
  if (!stored || !stored->Size() || !movable) return;
  QORMathPoint origin;
  QORMathDirection h, v;
  sketch->GetPosition(origin, h, v);
  movable->Move(QORMathTransformation(-1. * (stored->GetDouble(1) * h + stored->GetDouble(2) * v)));
  stored->ClearValue();
}

void QORMfPrtContCCP::RefreshFormFeatureAfterPaste(const QORISpecObject_var& feature,
                                                   const QORBaseUnknown_var& newSketch) {
  if (!newSketch) containerTrace("  pas de nouveau sketch precise ");
  bool isInPart(Part());
  Features favorites = FavoritesOf(feature);
  for (const Feature& sketch : qor::ChildrenOf(feature, QORISketch::ClassName()))
    if (!favorites.Locate(sketch)) {
      if (!isInPart) feature->Remove(sketch);
    } else if (isInPart) {
      TakeBackDisplacement(feature, sketch);
    }
  Features family;
  if (!isInPart)
    for (const QORIMechanicalFeature_var favorite : favorites)
      if (favorite) favorite->ResetAllExternalSpecifications(family);
  if (isInPart && newSketch && favorites.Size()) SwapSketchAfterPaste(feature, newSketch, favorites[1]);
}

void QORMfPrtContCCP::SwapSketchAfterPaste(const QORISpecObject_var& feature, const QORBaseUnknown_var& newSketch,
                                           const QORISpecObject_var& oldSketch) {
  if (!QORISketch_var(oldSketch) || oldSketch == newSketch) return;
  Features scope = qor::ChildrenOf(feature);
  for (const Feature& element : qor::ChildrenOf(oldSketch)) scope.RemoveValue(element);
  scope.Append(feature);
  ReplaceInput(oldSketch, newSketch, scope);

  if (QORIGraphicProperties_var looks = newSketch) looks->SetShowAttribut(0);
  int hidden = 1;
  if (QORIMMNotifier_var notifier = newSketch) notifier->NotifyShow(&hidden);

  QORICutAndPastable_var container = GetImpl();
  QORListValQORBaseUnknown_var removed, old{oldSketch};
  QORFormat* format = QORFormat::GetRegisteredFormat("QORPrtCont");
  container->BoundaryRemove(removed, &old, format);
  container->Remove(removed, format);
  // A sketch inside of the feature counts as needed by it, though nothing refers to it any more.
  if (!removed.Locate(oldSketch) && oldSketch->GetFather() == feature) feature->Remove(oldSketch);
}

void QORMfPrtContCCP::RestoreParameters(const QORBaseUnknown_var& feature) {
  for (const QORIParmRestore_var parameter : qor::ChildrenOf(feature, QORIParmRestore::ClassName()))
    parameter->Restore();
}

// Links to features of other containers are cut, except that of an import to its source.
void QORMfPrtContCCP::CleanFeatureDataAfterPaste(const QORISpecObject_var& feature) {
  QORISpecAttrAccess_var attributes = feature;
  if (!attributes) return;
  auto isElsewhere = [this](const Feature& value) {
    if (!value || value->GetFeatContainer() == GetImpl()) return false;
    Feature startUp = value->GetStartUp();
    return startUp && !(startUp == value);  // start-ups lie in containers of their own
  };
  auto keys = attributes->ListKeys();
  containerTrace("Attributes of ", feature, " : ", keys.Size());
  for (const QORISpecAttrKey_var& key : keys) {
    containerTrace("\t", key->GetName());
    if (key->GetName() == MaExternalSpecification) continue;
    bool isList = key->GetType() == tk_list;
    if (!isList && key->GetType() == tk_specobject && isElsewhere(attributes->GetSpecObject(key)))
      attributes->Unset(key);
    for (int i = isList && key->GetElementType() == tk_specobject ? attributes->Size(key) : 0; i; --i)
      if (isElsewhere(attributes->GetSpecObject(key, i))) attributes->RemovePosition(key, i);
  }
}

void QORMfPrtContCCP::CleanDataAfterPaste() {
  bool isClipboard = QORSpecIsClipSource(GetImpl());
  for (int i = 1; i <= toClean.Size(); ++i) {
    Feature feature = toClean[i];
    QORIProperty_var properties = feature;
    if (!properties) continue;  // it went with another one
    Feature father = properties->is_property_defined("component_to_be_deleted") ? feature->GetFather() : nullptr;
    if (father)
      father->Remove(feature);
    else if (!isClipboard)
      CleanFeatureDataAfterPaste(feature);
  }
  toClean.RemoveAll();
  toDestroy.RemoveAll();
  DumpContainerAfterPaste();
}

void QORMfPrtContCCP::DumpContainerAfterPaste() const {
  containerTrace([this] {
    QORUnicodeString text = "Container after paste:";
    for (const Feature member : QORIContainer_var(GetImpl())->ListMembers(QORISpecObject::ClassName()))
      text += TraceLines::Compose("\n\t", member);
    return text;
  });
}

void QORMfPrtContCCP::DestroyFeaturesAfterIncident() {
  containerTrace(" -> Accident : nb de features a detruire : ", toDestroy.Size());
  for (const LifeCycleObject_var feature : std::exchange(toDestroy, {})) {
    if (!feature) continue;
    containerTrace(QORISpecObject_var(feature));
    feature->remove(0);
  }
  toClean.RemoveAll();
}
