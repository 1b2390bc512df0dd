#include "PartKernel/clipboard/ImplementationCCP_Mech.h"

#include <memory>
#include <unordered_map>
#include <unordered_set>

#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/clipboard/QORIMaterialStorage.h"
#include "PartKernel/clipboard/copied_formulas.h"
#include "PartKernel/clipboard/element_places.h"
#include "PartKernel/clipboard/left_out.h"
#include "PartKernel/clipboard/linked_copies.h"
#include "PartKernel/clipboard/selected_paths.h"
#include "PartKernel/clipboard/unheld_constraints.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "PartKernel/interfaces/QORIMfCCP.h"
#include "PartKernel/interfaces/QORIPrtContCCPManagement.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartKernel/structure/QORMmSpecRelations.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORIPathAccess.h"
#include "features/QORISpecObject.h"
#include "features/notices/representation.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORBody.h"
#include "knowledge/QORDropFeature.h"
#include "knowledge/outside/QORISketch.h"
#include "system/errors.h"

QOR_REGISTER(ImplementationCCP_Mech, DataExtension, "RidadudovaZavuzaz", "QORPrtCont")
QOR_ANSWERS(ImplementationCCP_Mech, QORICutAndPastable)

int QORMMPasteInProgress = 0;

namespace {
using Objects = QORListValQORBaseUnknown_var;
using Feature = QORISpecObject_var;

// Events bear the names of these classes.
struct ImplementationCCP_MechEvtMechanicalCCPRemoveEvt : QORNotification {
  QOR_CLASS(ImplementationCCP_MechEvtMechanicalCCPRemoveEvt, QORNotification)
};
QOR_REGISTER(ImplementationCCP_MechEvtMechanicalCCPRemoveEvt, Implementation, "RidadudovaZavuzaz", "QORNull")

struct ImplementationCCP_MechEvtMechanicalCCPPasteEvt : QORNotification {
  QOR_CLASS(ImplementationCCP_MechEvtMechanicalCCPPasteEvt, QORNotification)
};
QOR_REGISTER(ImplementationCCP_MechEvtMechanicalCCPPasteEvt, Implementation, "RidadudovaZavuzaz", "QORNull")

constexpr const char* PartFormat = "QORPrtCont";

// Formats beside the container's own. The user names are those that a copy gives them; whoever is the first to register
// a format decides on its name.
enum Use : unsigned { Copied = 1, Pasted = 2, RegisteredByCopy = 4, RegisteredByPaste = 8 };

struct FormatRow {
  const char *name, *userName;
  unsigned use;
};

constexpr FormatRow formats[] = {
    {"ZALVO_RESULT", nullptr, Pasted},
    {"ZALVO_SPEC", nullptr, Pasted},
    {"QORMaterialCont", nullptr, Copied | Pasted},
    {"AsMaterialLink", nullptr, Pasted},
    {"QORMechProdCont", "As specified in Assembly", Copied | Pasted | RegisteredByCopy},
    {"Rep", nullptr, Copied | RegisteredByCopy},
    {"QORProdCont", "As specified in Product Structure", Copied | RegisteredByCopy},
    {"QORPrtResult", "AsResultWithLink", Copied | Pasted | RegisteredByCopy | RegisteredByPaste},
    {"QORPrtResultWithOutLink", "AsResult", Copied | Pasted | RegisteredByCopy | RegisteredByPaste},
};

void AppendFormats(QORListPtrQORFormat& list, Use use, Use registers) {
  for (const FormatRow& row : formats) {
    if (!(row.use & use)) continue;
    QORFormat* format = row.use & registers ? SpecBindNativeFormat(row.name, use == Copied ? row.userName : nullptr)
                                            : QORFormat::GetRegisteredFormat(row.name);
    if (format) list.Append(format);
  }
}

bool IsOneOfFormats(const QORFormat* format, std::initializer_list<const char*> names) {
  return format && std::any_of(names.begin(), names.end(), [&](auto* name) { return format->IsNamed(name); });
}

bool IsMaterial(const QORFormat* format) { return IsOneOfFormats(format, {"QORMaterialCont", "AsMaterialLink"}); }

QORFormat* OrPartFormat(QORFormat* format) { return format ? format : SpecBindNativeFormat(PartFormat, nullptr); }

void Tell(const QORBaseUnknown_var& container, const char* event, const QORBaseUnknown_var& feature) {
  GetDefaultCallbackManager(container)->DispatchCallbacks(event, nullptr, feature->GetImpl());
}
}  // namespace

const char* ImplementationCCP_Mech::EvtMechanicalCCPRemove() {
  return ImplementationCCP_MechEvtMechanicalCCPRemoveEvt::ClassName();
}

const char* ImplementationCCP_Mech::EvtMechanicalCCPPaste() {
  return ImplementationCCP_MechEvtMechanicalCCPPasteEvt::ClassName();
}

// --- Copy ---

QORListPtrQORFormat ImplementationCCP_Mech::ListExtractFormats() {
  QORListPtrQORFormat list = ImplementationCCP_SPEC::ListExtractFormats();
  AppendFormats(list, Copied, RegisteredByCopy);
  return list;
}

// An assembly takes constraints by themselves. Mechanical features are no materials, and a product takes components
// only.
int ImplementationCCP_Mech::BoundaryExtract(QORListValQORBaseUnknown_var& boundary,
                                            const QORListValQORBaseUnknown_var* objects, QORFormat* format) {
  format = OrPartFormat(format);
  int result = ImplementationCCP_SPEC::BoundaryExtract(boundary, objects, format);
  if (format->IsNamed(PartFormat)) AddFormulasOf(boundary);
  bool isForAssembly = format->IsNamed("QORMechProdCont");
  if (!isForAssembly && !IsMaterial(format) && !format->IsNamed("QORProdCont")) return result;
  for (const Feature feature : boundary)
    if (feature && (isForAssembly ? !feature->IsSubTypeOf("Constraint") : feature->IsSubTypeOf("MechanicalFeature"))) {
      boundary.RemoveAll();
      return 0;
    }
  return result;
}

// Whatever the order in which people selected, what they paste is the same, and what a deletion leaves. It goes as in
// the part. Only bodies come behind the rest, as work goes on in each, and a shape would go there. So do constraints,
// which hold others.
static void PutInOrder(Objects& selected, const Feature& part) {
  std::unordered_map<QORBaseUnknown*, int> turns;
  for (const Feature& member : qor::DescendantsOf(part)) turns.emplace(member->GetImpl(), turns.size());
  auto turnOf = [&](const QORBaseUnknown_var& one) {
    auto turn = one ? turns.find(one->GetImpl()) : turns.end();
    return std::pair(QORICst_var(one) ? 2 : QORIBasicTool_var(one) ? 1 : 0, turn == turns.end() ? -1 : turn->second);
  };
  std::ranges::stable_sort(selected, {}, turnOf);
}

QORBaseUnknown_var ImplementationCCP_Mech::Extract(QORListValQORBaseUnknown_var& boundary, QORFormat* format) {
  format = OrPartFormat(format);
  if (!format->IsNamed("Rep")) {
    if (boundary.Size() > 1) PutInOrder(boundary, qor::PartIn(GetImpl()));
    return ImplementationCCP_SPEC::Extract(boundary, format);
  }
  QORIShapeFeatureBody_var shape = boundary.First();
  std::unique_ptr<Objects> bodies(shape ? shape->GetShape(QORBody::ClassName()) : nullptr);
  return bodies && bodies->Size() ? qor::RepresentationOf((*bodies)[1]) : nullptr;
}

// --- Paste ---

QORListPtrQORFormat ImplementationCCP_Mech::ListPasteFormats() {
  QORListPtrQORFormat list = ImplementationCCP_SPEC::ListPasteFormats();
  AppendFormats(list, Pasted, RegisteredByPaste);
  return list;
}

QORListValQORBaseUnknown_var ImplementationCCP_Mech::Paste(const QORListValQORBaseUnknown_var& objects,
                                                           QORListValQORBaseUnknown_var* targets, QORFormat* format) {
  struct Running {
    Running() { ++QORMMPasteInProgress; }

    ~Running() { --QORMMPasteInProgress; }
  };

  Objects pasted;
  {
    Running running;
    pasted = InternalPaste(objects, targets, format);
  }
  QORPathElement* target = FirstPathOf(targets);
  if (!target) return pasted;
  for (const QORPathElement_var path : pasted) {
    Feature feature = path ? qor::Take(path->Search(QORISpecObject::ClassId())) : nullptr;
    if (!feature) continue;
    QORDropFeature::Drop(feature, target);
    if (QORIMfCCP_var told = feature) told->OnPasted(target);
  }
  return pasted;
}

QORListValQORBaseUnknown_var ImplementationCCP_Mech::InternalPaste(const QORListValQORBaseUnknown_var& objects,
                                                                   QORListValQORBaseUnknown_var* targets,
                                                                   QORFormat* format) {
  format = OrPartFormat(format);
  if (IsOneOfFormats(format, {"ZALVO_SPEC", "ZALVO_RESULT"})) {
    Objects pasted = PasteOrDestroy(&ImplementationCCP_Mech::PasteFromModelToQORPart, objects, targets, format);
    pasted.Append(PasteMaterials(objects, targets, format));
    return EndPaste(pasted, targets);
  }
  if (IsMaterial(format)) return EndPaste(PasteMaterials(objects, targets, format), targets);
  if (IsOneOfFormats(format, {PartFormat, "QORMechProdCont"})) {
    const bool areConstraints = std::ranges::all_of(objects, [](const Feature& one) { return !!QORICst_var(one); });
    if (objects.Size() && areConstraints) return PasteConstraints(objects, targets, format);
    return EndPaste(format->IsNamed(PartFormat) ? PasteFeatures(objects, targets, format) : Objects(), targets);
  }
  return EndPaste(
      objects.Size() ? PasteOrDestroy(&ImplementationCCP_Mech::PasteCopies, objects, targets, format) : Objects(),
      targets);
}

// A paste that fails leaves nothing behind, whether or not the new features had begun to find their places.
QORListValQORBaseUnknown_var ImplementationCCP_Mech::PasteOrDestroy(Way paste,
                                                                    const QORListValQORBaseUnknown_var& objects,
                                                                    QORListValQORBaseUnknown_var* targets,
                                                                    QORFormat* format) {
  QORIContainer_var container = GetImpl();
  std::unordered_set<QORBaseUnknown*> before;
  for (const auto& member : container->ListMembers(QORISpecObject::ClassName())) before.insert(member->GetImpl());
  Objects pasted;
  QORError* error = qor::Guard([&] { pasted = (this->*paste)(objects, targets, format); });
  if (!error) return pasted;
  if (QORIPrtContCCPManagement_var pastes = GetImpl()) pastes->DestroyFeaturesAfterIncident();
  for (const auto& member : container->ListMembers(QORISpecObject::ClassName()))
    if (LifeCycleObject_var left = before.count(member->GetImpl()) ? nullptr : member) left->remove(0);
  qor::Raise(error);
}

QORListValQORBaseUnknown_var ImplementationCCP_Mech::PasteCopies(const QORListValQORBaseUnknown_var& objects,
                                                                 QORListValQORBaseUnknown_var* targets,
                                                                 QORFormat* format) {
  ForgetUnheldConstraints();
  Objects full, empty;
  for (const Feature copy : objects) {
    const Feature body = IsLinkedResult(format) && QORIMechanicalTool_var(copy) ? SourceOfCopy(copy) : Feature();
    body && !HasResult(body) ? empty.Append(body) : full.Append(copy);
  }
  Objects pasted = WithoutUnheldConstraints(ImplementationCCP_SPEC::Paste(full, targets, format));
  for (const QORBaseUnknown_var& body : empty) GetLeftOut()("LeavesEmpty", qor::AliasOf(body));
  return pasted;
}

QORListValQORBaseUnknown_var ImplementationCCP_Mech::PasteConstraints(const QORListValQORBaseUnknown_var& objects,
                                                                      QORListValQORBaseUnknown_var* targets,
                                                                      QORFormat* format) {
  Objects arrived;
  for (const Feature feature : PasteOrDestroy(&ImplementationCCP_Mech::PasteCopies, objects, targets, format)) {
    if (QORICst_var(feature)) PlacePastedConstraint(feature);
    arrived.Append(feature);
  }
  QORPathElement_var path = arrived.Size() ? qor::PathOf(arrived[1]) : nullptr;
  return path ? Objects{path} : Objects();
}

// A part has one set of parameters, which may have been cut out of it.
static void PlaceParameters(const Feature& set, const Feature& part) {
  constexpr const char* own = "UserParameters";
  QORISpecAttribute_var place = part->GetAttribute(own);
  if (!place) place = part->AddAttribute(own, tk_component, sp_NEUTRAL);
  if (!place->GetSpecObject()) place->SetSpecObject(set);
}

// Bodies lie in the part, elements in its bodies and sets. Kinds of features that know better have found their place.
static void GivePlace(const Feature& feature, const Feature& part, const QORIPrtContCCPManagement_var& pastes) {
  if (feature->GetFather()) return;
  if (QORIBasicTool_var(feature)) {
    QORIDescendants_var(part)->AppendChild(feature);
    QORIPrtManagement_var(part)->SetCurrentFeature(feature);
  } else if (QORI3DGeometricalElement_var(feature)) {
    pastes->AddFeatureInTool(feature);
  } else if (QORICst_var(feature)) {
    PlacePastedConstraint(feature);
  } else if (feature->IsSubTypeOf("ParameterSet")) {
    PlaceParameters(feature, part);
  }
}

QORListValQORBaseUnknown_var ImplementationCCP_Mech::PasteFeatures(const QORListValQORBaseUnknown_var& objects,
                                                                   QORListValQORBaseUnknown_var* targets,
                                                                   QORFormat* format) {
  QORPathElement* target = FirstPathOf(targets);
  QORBaseUnknown_var sketch = target ? qor::Take(target->SearchObject(QORISketch::ClassName())) : nullptr;
  Objects pasted = PasteOrDestroy(&ImplementationCCP_Mech::PasteCopies, objects, targets, format);
  Feature part = qor::PartIn(GetImpl());
  PlaceFormulas(pasted, part);
  QORIPrtContCCPManagement_var pastes = GetImpl();
  for (const Feature feature : pasted) {
    if (!feature || !pastes) continue;
    QORIShapeFeatureProperties_var shape = feature;
    if (shape && shape->IsAFreeFormFeature()) pastes->RefreshFormFeatureAfterPaste(feature, sketch);
    if (!part) continue;
    GivePlace(feature, part, pastes);
    Tell(GetImpl(), EvtMechanicalCCPPaste(), feature);
    pastes->RestoreParameters(feature);
  }
  return pasted;
}

QORListValQORBaseUnknown_var ImplementationCCP_Mech::PasteMaterials(const QORListValQORBaseUnknown_var& objects,
                                                                    QORListValQORBaseUnknown_var* targets,
                                                                    QORFormat* format) {
  QORIMaterialStorage_var storage = GetImpl();
  QORICutAndPastable_var materials = storage ? QORBaseUnknown_var(storage->GetMaterialContainer()) : nullptr;
  return materials ? materials->Paste(objects, targets, format) : Objects();
}

// The pasted path begins within the part: what the target has above that, it has too.
static void Complete(QORPathElement* pasted, QORPathElement* target) {
  if (!pasted || !target || !target->FindElement(pasted->GetTopElement())) return;
  while (QORBaseUnknown* father = target->NextFatherElement()) pasted->AddFatherElement(father);
}

QORListValQORBaseUnknown_var ImplementationCCP_Mech::EndPaste(const QORListValQORBaseUnknown_var& pasted,
                                                              const QORListValQORBaseUnknown_var* targets) {
  if (QORIPrtContCCPManagement_var pastes = GetImpl()) pastes->CleanDataAfterPaste();
  Objects result;
  for (const QORBaseUnknown_var& element : pasted) {
    if (!element) continue;
    QORIPathAccess_var access = element;
    QORPathElement_var path = access ? qor::Take(access->GetPathElement()) : nullptr;
    Complete(path, FirstPathOf(targets));
    if (path || !access) result.Append(path ? QORBaseUnknown_var(path) : element);
    QORIMMNotifier_var notifier = QORIBasicTool_var(element);
    if (notifier) notifier->NotifyCreate();
  }
  return result;
}

// --- Removal ---

int ImplementationCCP_Mech::BoundaryRemove(QORListValQORBaseUnknown_var& boundary,
                                           const QORListValQORBaseUnknown_var* objects, QORFormat* format) {
  const char* own = GetImpl()->IsA();
  if (!format) format = SpecBindNativeFormat(own, nullptr);
  QORListPtrQORFormat removed = ListRemoveFormats();
  if (std::none_of(removed.begin(), removed.end(), [&](auto* one) { return one->IsNamed(format->GetName()); }))
    return 0;
  if (!format->IsNamed(own)) return ImplementationCCP_SPEC::BoundaryRemove(boundary, objects, format);

  Objects asked = SpecBoundaryConvert(objects ? *objects : boundary, GetImpl(), format->GetName()), going = asked;
  for (const QORICutAndPastable_var feature : asked)
    if (feature && going.Size()) Flush(qor::Guard([&] { feature->BoundaryRemove(going, nullptr, format); }));

  QORIPrtContCCPManagement_var pastes = GetImpl();
  QORListValQORISpecObject_var features;
  for (const Feature feature : going)
    if (feature) features.Append(feature);
  for (const QORBaseUnknown_var& element : going) {
    if (!element || boundary.Locate(element) || !QORICutAndPastable_var(element)) continue;
    if (!pastes || pastes->IsFeatureRemovable(element, &features)) boundary.Append(element);
  }
  return 1;
}

// A sketch outlives the shape that was made from it, and is seen again when nobody else uses it.
static void ReleaseSketches(const Feature& shape) {
  QORIShapeFeatureProperties_var properties = shape;
  if (!properties) return;
  for (const Feature& sketch : properties->GiveMeYourFavoriteSketches()) {
    if (sketch->GetFather() == shape) QORIMechanicalFeature_var(sketch)->ChangeMechanicalFather(shape->GetFather());
    if (!QORIMechanicalVisu_var(sketch)) continue;
    std::unique_ptr<Objects> users(
        QORMmSpecRelations(sketch).GetPointingElements(QORIShapeFeatureBody::ClassId(), MmInputLinks));
    if (!users || users->Size() != 1) continue;
    if (QORIGraphicProperties_var looks = sketch) looks->SetShowAttribut(1);
    int hidden = 0;
    if (QORIMMNotifier_var notifier = sketch) notifier->NotifyShow(&hidden);
  }
}

void ImplementationCCP_Mech::PrepareRemoval(const QORBaseUnknown_var& element) {
  QORIPrtContCCPManagement_var pastes = GetImpl();
  auto prepare = [&](const Feature& feature) {
    QORIGeometricalElement_var named = feature;
    if (QORIBloc_var(feature) && pastes) pastes->PrepareDeleteOfBloc(feature);
    if (QORIShapeFeatureBody_var(feature) && pastes)
      pastes->PrepareDeleteOfShapeFeature(feature);
    else if (named)
      named->DeleteScope();
  };

  Tell(GetImpl(), EvtMechanicalCCPRemove(), element);
  if (QORIBasicTool_var(element)) {
    for (const Feature& child : qor::ChildrenOf(element)) prepare(child);
  }
  ReleaseSketches(element);
  prepare(element);
}

int ImplementationCCP_Mech::Remove(QORListValQORBaseUnknown_var& boundary, QORFormat* format) {
  format = OrPartFormat(format);
  if (format->IsNamed(PartFormat)) {
    if (boundary.Size() > 1) PutInOrder(boundary, qor::PartIn(GetImpl()));
    QORListValQORISpecObject_var going;
    for (int i = boundary.Size(); i; --i) {
      if (Feature feature = boundary[i]) going.Append(feature);
      if (QORIBasicTool_var(boundary[i]))
        QORIDescendants_var(boundary[i])->GetAllChildren(QORISpecObject::ClassName(), going);
    }
    if (QORIPrtContCCPManagement_var pastes = GetImpl()) pastes->RestoreOneCurrentFeatureAfterDelete(&going);
    for (int i = boundary.Size(); i; --i)
      if (Feature(boundary[i])) PrepareRemoval(boundary[i]);
  }
  for (const QORIMMNotifier_var notifier : boundary)
    if (notifier) notifier->NotifyDelete();
  return ImplementationCCP_SPEC::Remove(boundary, format);
}
