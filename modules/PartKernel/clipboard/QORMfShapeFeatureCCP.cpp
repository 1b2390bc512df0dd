#include "PartKernel/clipboard/QORMfShapeFeatureCCP.h"

#include <memory>
#include <unordered_set>
#include <utility>

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIMmGeneralSettings.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/clipboard/QORMfBodyCCP.h"
#include "PartKernel/clipboard/QORPartLinks.h"
#include "PartKernel/clipboard/associations_dump.h"
#include "PartKernel/clipboard/inputs.h"
#include "PartKernel/clipboard/left_out.h"
#include "PartKernel/clipboard/refuse_for.h"
#include "PartKernel/clipboard/selected_paths.h"
#include "PartKernel/clipboard/visible_shapes.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/import/factory/paths.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalCCP.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfProcView.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/interfaces/QORIMfShapeCCP.h"
#include "PartKernel/interfaces/QORIMfSolidBodyAccess.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIREdge.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartKernel/interfaces/QORIShapeInOutPlugs.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/shapes/QORMfSolidGeom.h"
#include "PartKernel/structure/QORMmSpecRelations.h"
#include "PartKernel/structure/shape_order.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORILinkableObject.h"
#include "features/QORIModelEvents.h"
#include "features/QORIPathAccess.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORIStructureAnalyse.h"
#include "features/documents/QORDocument.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORISketch.h"
#include "system/environment.h"

QOR_REGISTER(QORMfShapeFeatureCCP, DataExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeFeatureCCP, QORICutAndPastable)

QOR_CCP_TRACE(shapeCopyTrace);

namespace {
using Objects = QORListValQORBaseUnknown_var;
using Feature = QORISpecObject_var;
using Features = QORListValQORISpecObject_var;
using Plugs = QORListValQORISpecAttribute_var;

std::unordered_set<QORBaseUnknown*> Implementations(const Objects& objects) {
  std::unordered_set<QORBaseUnknown*> set;
  set.reserve(2 * objects.Size());
  for (const QORBaseUnknown_var& object : objects)
    if (object) set.insert(object->GetImpl());
  return set;
}

int Refuse(Objects& boundary) {
  boundary.RemoveAll();
  return 0;
}

void AppendOnce(Objects& list, const QORBaseUnknown_var& object) {
  if (object && !list.Locate(object)) list.Append(object);
}

Features SketchesOf(const Feature& feature) {
  QORIShapeFeatureProperties_var properties = feature;
  return properties ? properties->GiveMeYourFavoriteSketches() : Features();
}

Plugs InputsOf(const Feature& feature) {
  Plugs inputs;
  if (QORIShapeInOutPlugs_var plugs = feature) plugs->GetPlugsIN(inputs);
  inputs.RemoveValue(nullptr);
  return inputs;
}

// It changes faces or edges that are there, such as a chamfer.
bool IsContextual(const Feature& shape) { return shape->IsSubTypeOf("MechanicalContextualFeature"); }

Feature LastShapeIn(const QORIMechanicalTool_var& body) { return body ? body->GetLastShapeFeature() : nullptr; }
}  // namespace

int IsDeleteSketchModeOn(const QORBaseUnknown_var& object) {
  QORILinkableObject_var linkable = object;
  QORIMmGeneralSettings_var settings = linkable ? QORBaseUnknown_var(linkable->GetDocument()) : nullptr;
  return settings ? settings->GetDeleteSketchMode() : 0;
}

int QORMfShapeFeatureCCP::IsFeaturePastable() {
  QORIMechanicalCCP_var rules = GetImpl();
  return !rules || rules->CanBeCopied();
}

// --- Copy ---

// Shapes of one body are copied with it, or one by one, unless the variable "CCPMultiShape" allows more. A boolean
// operation is nothing without the body that it consumes.
static bool LacksBody(const Feature& self, const Objects& boundary) {
  static const bool canBeSeveral = QORGetEnvValue("CCPMultiShape");
  auto copied = Implementations(boundary);
  Feature father = self->GetFather();
  bool isFatherCopied = !father || copied.count(father->GetImpl());
  if (self->IsSubTypeOf("BooleanOperation") && !isFatherCopied) return true;
  if (canBeSeveral || isFatherCopied) return false;
  return std::any_of(boundary.begin(), boundary.end(), [&](const QORBaseUnknown_var& other) {
    return QORIShapeFeatureBody_var(other) && !(other == self);
  });
}

int QORMfShapeFeatureCCP::BoundaryExtract(QORListValQORBaseUnknown_var& boundary,
                                          const QORListValQORBaseUnknown_var* objects, QORFormat* format) {
  Feature self = Self();
  if (format && format->IsNamed("QORPrtCont")) {
    if (QORSpecIsClipSource(self->GetFeatContainer()))
      return ObjectCCP_SPEC::BoundaryExtract(boundary, objects, format);
    if (!IsFeaturePastable() || LacksBody(self, boundary)) return Refuse(boundary);
    if (SketchesOf(self).Size())
      for (const QORICutAndPastable_var input : FavoritesOf(self))
        if (input && !input->BoundaryExtract(boundary, objects, format)) return Refuse(boundary);
    return ObjectCCP_SPEC::BoundaryExtract(boundary, objects, format);
  }
  if (format && format->IsNamed("QORProdCont")) return ExtractProduct(self, boundary);
  if (format && format->IsNamed("Rep") && IsFeaturePastable()) {
    AppendOnce(boundary, self);  // which has its display
    return 1;
  }
  return Refuse(boundary);
}

int QORMfShapeFeatureCCP::Create(QORBaseUnknown_Associations& associations, QORFormat* format) {
  int result = ObjectCCP_SPEC::Create(associations, format);
  DumpAssociations(associations);
  return result;
}

// Whether other shapes of its body were copied with it, and the body was not.
static bool IsOneOfSeveral(const Feature& copied, const Objects& sources) {
  Feature father = copied->GetFather();
  if (!father || Implementations(sources).count(father->GetImpl())) return false;
  return std::any_of(sources.begin(), sources.end(), [&](const Feature& source) {
    return source && !(source == copied) && QORIShapeFeatureBody_var(source) && !QORISlaveGeometry_var(source) &&
           source->GetFather() == father;
  });
}

// --- Paste ---

static QORMfShapeFeatureCCP* RulesOf(const QORBaseUnknown_var& source) {
  QORICutAndPastable_var rules = source;
  return rules ? dynamic_cast<QORMfShapeFeatureCCP*>(rules.Get()) : nullptr;
}

bool QORMfShapeFeatureCCP::WasPutOnPlace(const QORISpecObject_var& pasted) {
  auto* rules = RulesOf(pasted);
  return rules && rules->wasPutOnPlace;
}

// A shape of that body moves to another place in it, while people work elsewhere.
static bool IsMovedWithin(const Feature& body, const Feature& current) {
  return current && !qor::IsWithin(current, body) &&
         std::ranges::any_of(qor::ChildrenOf(body, QORIShapeFeatureBody::ClassName()), qor::CopyTrail::IsLeaving);
}

// A shape that is hidden within another one belongs to the body of that one, and leaves the current feature alone.
static void MakeCurrent(const Feature& feature, const Feature& former) {
  QORIMfSolidBodyAccess_var solid = feature;
  QORBaseUnknown_var body = feature->GetFather();
  if (solid) solid->GetSolidBody(body);
  if (!(body == feature->GetFather()) || !QORIShapeFeatureBody_var(feature)) return;
  if (IsMovedWithin(body, former))
    QORIPrtManagement_var(qor::PartOf(feature))->SetCurrentFeature(former);
  else
    ShowBeside(former, feature);
}

// Of a sketch that belongs to another shape, or to none, the copy is its own: it goes where this shape goes.
static void OwnSketches(const Feature& copied) {
  for (const Feature& sketch : SketchesOf(copied))
    if (!sketch->GetFather() && sketch->GetFeatContainer() == copied->GetFeatContainer())
      QORIDescendants_var(copied)->AppendChild(sketch);
}

int QORMfShapeFeatureCCP::Update(QORBaseUnknown_Associations& associations, QORFormat* format,
                                 QORListValQORBaseUnknown_var* targets) {
  Feature self = Self(), source = associations.WasAssociatedTo(self), father = self->GetFather();
  bool isClipboard = QORSpecIsClipSource(self->GetFeatContainer());
  QORIPrtContCCPManagement_var pastes = PasteManagementOf(self);
  if (pastes) pastes->AddFeatureToDestroyOnIncident(self);
  int result = ObjectCCP_SPEC::Update(associations, format, targets);
  QORIPrtPart_var part = qor::PartOf(self);
  Feature current = part ? part->GetCurrentFeature() : nullptr;
  if (isClipboard) {
    _MultiSel = IsOneOfSeveral(source, associations.GetWasAssociatedTo());
    Feature previous = QORIShapeFeatureBody_var(self)->GetPreviousShape();
    bool isPreviousCopied = previous && previous->GetFeatContainer() == self->GetFeatContainer();
    if (!father && !isPreviousCopied) self->GetAttribute(MaResultIN)->ClearValue();
    OwnSketches(self);
    return result;
  }
  if (auto* rules = RulesOf(source)) _MultiSel = rules->_MultiSel;
  if (QORIPrtBooleanOperation_var combination = self)
    if (QORIMechanicalVisu_var consumed = combination->GetSecondOperand()) consumed->SetVisuOnOff(0);

  QORPathElement_var path = FirstPathOf(targets);
  if (father && associations.WasAssociatedTo(father)) {
    DeleteInputScopes();
  } else if (path && _MultiSel) {
    UpdateInMultiSelection(associations, path, source);
  } else if (path) {
    PasteWherePointed(associations, path);
  } else if (IsContextual(self) && !_MultiSel) {
    QORPathElement_var whole = qor::PathOf(part);  // a body of its own would have no edges
    PasteOn(associations, whole, FromQORPathElementToShapeSpecification(whole));
  } else {
    PasteAnywhere(associations, targets, source);
  }

  MakeCurrent(self, current);
  QORBaseUnknown_var root = QORMfGetDocumentRootSpec(self);
  Features family = qor::DescendantsOf(self);
  family.Append(self);
  for (const Feature& member : family) member->SetAutoNameFather(root);
  ConnectComponentsToModelEvents();
  GiveUpSharedAlias(self);
  if (pastes) pastes->AddFeatureToCleanAfterPaste(self);
  _MultiSel = 0;
  return result;
}

// What is pasted on the part itself goes to the end of the body that is worked in.
static void CompleteToBody(QORPathElement* path) {
  path->InitToLeafElement();
  if (QORIPrtPart_var part = path->NextFatherElement()) {
    QORIMechanicalTool_var body = part->GetCurrentTool();
    if (!body) body = part->GetMainTool();
    if (body) path->AddChildElement(body->GetImpl());
  }
  path->InitToLeafElement();
}

[[noreturn]] static void RefuseDestination() {
  qor::Raise(new QORMfErrInvalidDestination("Insert ShapeFeature is not allowed"));
}

// The sketch goes along when its links are led over, which happens after its shape had its turn.
static void LeadSupport(QORBaseUnknown_Associations& associations, const QORISketch_var& sketch,
                        const Feature& support) {
  QORBaseUnknown_var old = sketch->GetSupport();
  if (!(old == sketch->GetAxis())) associations.AddAssociation(old, support);  // a free sketch stands on its axis
}

// A chamfer that is pasted behind a shape changes the same edges as its original. They must be there, and nobody else
// may change them, unless he is on his way to this place.
static void RequireEdges(const Feature& pasted, const Feature& before) {
  if (!IsContextual(pasted) || !before->IsUpToDate(nullptr)) return;
  Features edges = FavoritesOf(pasted), former = QORIShapeFeatureBody_var(before)->ListPreviousShapeFeatures();
  former.Append(before);
  bool areFreed = false;
  for (const Feature& other : qor::ChildrenOf(before->GetFather(), QORIShapeFeatureBody::ClassName())) {
    bool changesThem = std::ranges::any_of(FavoritesOf(other), [&](const QORIMfBRep_var& its) {
      return its && std::ranges::any_of(edges, [&](auto& edge) { return its->IsSameBRep(edge); });
    });
    if (!changesThem || IsInactive(other)) continue;
    if (!qor::CopyTrail::IsLeaving(other)) RefuseFor("EdgesTaken", other);
    areFreed |= former.Locate(other) != 0;
  }
  for (const QORIMfBRep_var edge : edges)
    if (edge && !areFreed && !edge->IsSolvable(before)) RefuseFor("NoEdges", before);
}

static void RequireParents(const Feature& pasted, const Feature& before) {
  if (Feature parent = ShapeOrder(pasted).FindParentBehind(before)) RefuseFor("BuiltOnLater", parent);
}

// What is built on a shape stays behind it when that moves to another turn.
static void RequireTurn(const Feature& before) {
  for (const Feature& shape : qor::ChildrenOf(before->GetFather(), QORIShapeFeatureBody::ClassName()))
    if (Feature user = qor::CopyTrail::IsLeaving(shape) ? ShapeOrder(shape).FindUserUpTo(before) : nullptr)
      RefuseFor("CannotFollow", user);
}

// Edges can be changed in their own body and in those that took it in. People see the last of these, unless they work
// in one before. What only moves within its body stays there.
static Feature LastBehindEdges(const Feature& pointed) {
  if (!pointed) return nullptr;
  QORIPrtPart_var part = qor::PartOf(pointed);
  Feature worked = part->GetCurrentTool(), last;
  for (QORIMechanicalTool_var body = pointed->GetFather(); body;) {
    if (worked == body) return nullptr;
    last = LastShapeIn(body);
    if (IsMovedWithin(body, part->GetCurrentFeature())) return last;
    Feature operation = body->GetBooleanOperation();
    body = operation ? operation->GetFather() : nullptr;
  }
  return last;
}

// The last of the bodies that took in what the feature lies in. Planes may lie in none.
static Feature SolidAround(Feature feature) {
  while (feature && !QORIMechanicalTool_var(feature)) feature = feature->GetFather();
  Feature operation = feature ? QORIMechanicalTool_var(feature)->GetBooleanOperation() : nullptr;
  return operation ? SolidAround(operation) : feature;
}

// A shape at the end of the body can stand there, unless that comes later. On a solid that the body is neither part of
// nor built on, people want it to belong to that.
static bool IsPlaceBehind(const QORIMechanicalTool_var& body, const Feature& pointed) {
  Objects related{body};
  for (const QORIStructureAnalyse_var shape : qor::ChildrenOf(body, QORIShapeFeatureBody::ClassName()))
    if (shape) shape->AnalyseParents(QORIShapeFeatureBody::ClassName(), related);
  Feature solid = SolidAround(pointed);
  auto isThere = [&](const Feature& one) { return SolidAround(one) == solid; };
  return (!solid || std::ranges::any_of(related, isThere)) && !IsBuiltBehind(pointed, LastShapeIn(body));
}

// An operation that joins its body can spare a shape, which adds as much in another one. What it cuts out would fill
// the hole.
static void RequireSpared(QORIMechanicalTool_var body, const Feature& destination) {
  bool isOnly = body->GetFirstShapeFeature() == body->GetLastShapeFeature();
  while (body && !qor::IsWithin(destination, body)) {
    Feature operation = body->GetBooleanOperation();
    if (!operation) return;
    if (isOnly || operation->GetAttribute("Operation")->GetString() != "Add") RefuseFor("NeededThere", operation);
    body = operation->GetFather();
  }
}

// What is pasted on a face or plane goes behind the shape that is worked on. What only moves stays in its body,
// wherever people work.
static Feature LastInOwnBody(const Feature& pointed) {
  if (!pointed) return nullptr;
  QORIPrtPart_var part = qor::PartOf(pointed);
  Feature current = part->GetCurrentFeature();
  for (const QORIMechanicalTool_var body : qor::DescendantsOf(part, QORIMechanicalTool::ClassName()))
    if (IsMovedWithin(body, current)) {
      if (IsPlaceBehind(body, pointed)) return LastShapeIn(body);
      RequireSpared(body, current);
    }
  return nullptr;
}

// What goes to the body that is worked in can't stand on another one that is made from that.
static void RequireOtherSource(const Feature& pointed) {
  QORIPrtPart_var part = qor::PartOf(pointed);
  Feature body = SolidAround(part->GetCurrentFeature()), last = body ? LastShapeIn(body) : nullptr;
  if (last && SolidAround(pointed) != body && ShapeOrder(last).FindUserUpTo(pointed))
    RefuseFor("MadeFromThis", pointed);
}

// Kinds of shapes have a say in where people put them.
void QORMfShapeFeatureCCP::PasteWherePointed(QORBaseUnknown_Associations& associations, QORPathElement* pointed) {
  // What people point at serves all that is pasted: it stays as it is.
  QORPathElement_var path = qor::Take(new QORPathElement(pointed));
  Feature specification = FromQORPathElementToShapeSpecification(path);
  CompleteToBody(path);
  QORIMechanicalCCP_var rules = GetImpl();
  if (rules && !rules->IsElementValidForPaste(path)) RefuseDestination();
  PasteOn(associations, pointed, specification);
}

void QORMfShapeFeatureCCP::PasteOn(QORBaseUnknown_Associations& associations, QORPathElement* target,
                                   const QORISpecObject_var& specification) {
  if (!specification) RefuseDestination();
  Feature self = Self();
  bool isShape = specification->IsSubTypeOf("MechanicalShapeFeature"),
       isBody = specification->IsSubTypeOf("MechanicalTool"),
       isFace = specification->IsSubTypeOf("GeometricalSubElement"), isPlace = isFace || QORPlane_var(specification);
  wasPutOnPlace = isPlace;
  Features favorites = FavoritesOf(self);
  if (favorites.Size() && isPlace) {
    if (QORISketch_var sketch = favorites[1])
      LeadSupport(associations, sketch, specification);
    else if (QORBaseUnknown_var source = associations.WasAssociatedTo(favorites[1]))
      associations.AddAssociation(source, specification);
  }
  Feature before = isShape ? specification : isBody ? LastShapeIn(specification) : nullptr;
  if (isBody && !before) before = specification;
  Feature tool, place;
  ExploitPathElementInMultiSelection(target, tool, place);
  if (place && !isPlace) RequireEdges(self, place);
  if (isShape || isBody) RequireParents(self, before);
  if (isShape) RequireTurn(before);
  if (isPlace) before = IsContextual(self) ? LastBehindEdges(place) : LastInOwnBody(isFace ? place : specification);
  if (isPlace && !before && place) RequireOtherSource(place);
  for (const QORISpecAttribute_var& input : InputsOf(self)) input->ClearValue();
  QORIPrtProceduralView_var(self)->InsertInProceduralView(before);
  if (!isShape && !isBody) RefreshShape(specification);
}

Feature QORMfShapeFeatureCCP::DefineFatherWithoutPathElement(const QORISpecObject_var& feature) {
  QORIPrtPart_var part = qor::PartOf(feature);
  QORIMechanicalTool_var main = part ? part->GetMainTool() : nullptr;
  if (!main) return nullptr;
  return main->GetFirstShapeFeature()
             ? Feature(QORIMechanicalRootFactory_var(feature->GetFeatContainer())->CreateTool(""))
             : Feature(main);
}

void QORMfShapeFeatureCCP::PasteAnywhere(QORBaseUnknown_Associations& associations,
                                         QORListValQORBaseUnknown_var* targets, const QORISpecObject_var& source) {
  Feature self = Self();
  if (_MultiSel) {
    Feature father, before, after, backup;
    int position = 0;
    QORIMfProcView_var chain = self;
    Flush(qor::Guard([&] { chain->GetInsertionParameters(nullptr, father, before, after, backup, position); }));
    Feature destination = before ? before : backup ? backup : father;
    if (QORPathElement_var path = destination ? qor::PathOf(destination) : nullptr) {
      if (targets) targets->Append(path);
      return UpdateInMultiSelection(associations, path, source);
    }
  }
  const Feature body = DefineFatherWithoutPathElement(self);
  if (QORIDescendants_var father = body) father->AppendChild(self);
  // People would look for it in what the part weighs.
  const bool isAlone = body && !(QORIPrtPart_var(qor::PartOf(self))->GetMainTool() == body);
  if (isAlone) GetLeftOut()("StandsAlone", qor::AliasOf(self));
  // The other shapes then follow this one.
  if (QORPathElement_var path = _MultiSel && targets ? qor::PathOf(self) : nullptr) targets->Append(path);
}

// --- What the selection means for a shape ---

Feature QORMfShapeFeatureCCP::LastResort(QORPathElement* path) {
  QORIMfShapeCCP_var own = GetImpl();
  if (!own) return FindOn<QORISpecObject>(path);
  QORBaseUnknown_var chosen;
  own->ChooseDestination(path, chosen);
  return chosen;
}

Feature QORMfShapeFeatureCCP::FromQORPathElementToShapeSpecification(QORPathElement* path) {
  Feature self = Self();
  QORIPrtContainer_var container = self->GetFeatContainer();
  if (!path || !container || !container->GetPart() || !container->GetBRepContainer()) return nullptr;
  QORIMfBRepFactory_var factory = self->GetFeatContainer();
  QORIRSur_var face = FindOn<QORIRSur>(path);
  QORIREdge_var edge = FindOn<QORIREdge>(path);

  if (self->IsSubTypeOf("MechanicalFormFeature")) {
    if (Feature plane = PlaneForSketch(path, container)) return plane;
    if (Feature sketch = FindOn<QORISketch>(path)) return sketch;
    if (QORIMfShapeCCP_var(self)) return LastResort(path);
    Feature place = FindAnyOn<QORIShapeFeatureBody, QORIMechanicalTool, QORIPrtPart>(path);
    return place ? place : LastResort(path);
  }
  Features favorites = IsContextual(self) ? FavoritesOf(self) : Features();
  if (!favorites.Size()) return LastResort(path);
  Feature old = favorites[1];
  auto makeEdge = [&] { return Feature(factory->CreateRedge(edge, 0, nullptr)); };
  if (QORPlane_var(old) || old->IsSubTypeOf("FeatureRSUR") || old->IsSubTypeOf("FeatureFSUR")) {
    if (face && old->IsSubTypeOf("FeatureRSUR")) return factory->CreateRsur(face, 0, nullptr);
    if (face) return factory->CreateFsur(face, 0);
    return edge ? makeEdge() : LastResort(path);
  }
  if (!QORLine_var(old) && !old->IsSubTypeOf("FeatureREDGE")) return LastResort(path);
  if (edge) return makeEdge();
  if (face) return factory->CreateRsur(face, 0, nullptr);
  // Nothing else takes the place of an edge: it only tells where to go.
  Feature place = FindAnyOn<QORIShapeFeatureBody, QORIMechanicalTool, QORIPrtPart>(path);
  return place ? place : LastResort(path);
}

void QORMfShapeFeatureCCP::RefreshShape(const QORISpecObject_var& specification) {
  DeleteInputScopes();
  Feature self = Self();
  Features favorites = FavoritesOf(self);
  QORIShapeFeatureProperties_var properties = self;
  if (!favorites.Size() || QORIPrtPart_var(specification)) return;
  if (!properties->IsAContextualFeature() && QORISketch_var(favorites[1])) return;
  for (const Feature& old : favorites)
    if (specification->IsSubTypeOf("GeometricalSubElement"))
      ReplaceOneBRepSpecificationByOneBRepFeature(old, specification);
    else if (!specification->IsSubTypeOf("MechanicalShapeFeature"))
      ReplaceSpecification(old, specification);
}

void QORMfShapeFeatureCCP::ReplaceOneBRepSpecificationByOneBRepFeature(const QORISpecObject_var& old,
                                                                       const QORISpecObject_var& made) {
  ReplaceSpecification(old, made);
  if (IsContextual(Self())) RefreshContextualFeature(made);
}

void QORMfShapeFeatureCCP::ReplaceSpecification(const QORISpecObject_var& old, const QORISpecObject_var& made) {
  Feature self = Self();
  Features scope = qor::ChildrenOf(self);
  scope.Append(self);
  ReplaceInput(old, made, scope);
  Feature father = old->GetFather();
  bool isOwn = father && scope.Locate(father);
  if (isOwn) father->Remove(old);
  if (!made->GetFather()) QORIDescendants_var(isOwn ? father : self)->AppendChild(made);
}

// Of the ribbons, only the one that carries the new specification stays.
void QORMfShapeFeatureCCP::RefreshContextualFeature(const QORISpecObject_var& made) {
  Feature self = Self();
  QORISpecAttribute_var ribbons = self->GetAttribute("RibbonList");
  for (int i = ribbons ? ribbons->Size() : 0; i; --i) {
    Feature ribbon = ribbons->GetSpecObject(i);
    if (!ribbon) continue;
    Features carried = qor::ChildrenOf(ribbon);
    if (!carried.Locate(made)) {
      self->Remove(ribbon);
      continue;
    }
    for (const Feature& other : carried)
      if (!(other == made) && other->GetType() == made->GetType()) ribbon->Remove(other);
  }
}

// What a switched-off shape shows is the result of the one before it.
void QORMfShapeFeatureCCP::DeleteInputScopes() {
  Plugs outputs;
  if (QORIShapeInOutPlugs_var plugs = GetImpl()) plugs->GetPlugsOUT(outputs);
  for (const QORISpecAttribute_var& output : outputs) {
    const Feature shown = output ? output->GetSpecObject() : nullptr;
    if (QORIGeometricalElement_var element = shown; element && qor::IsWithin(shown, Self())) element->DeleteScope();
  }
  QORIShapeFeatureProperties_var properties = GetImpl();
  QORIShapeFeatureBody_var shape = GetImpl();
  if (properties && properties->IsAFreeFormFeature() && shape && shape->GetPreviousShape())
    QORIGeometricalElement_var(GetImpl())->DeleteScope();
}

void QORMfShapeFeatureCCP::ConnectComponentsToModelEvents() {
  QORIModelEvents_var events = GetImpl();
  Features children = qor::ChildrenOf(Self());
  for (int i = events ? children.Size() : 0; i; --i) events->ConnectTo(children[i]);
}

// --- Several shapes of a body ---

void QORMfShapeFeatureCCP::ExploitPathElementInMultiSelection(QORPathElement* path, QORISpecObject_var& tool,
                                                              QORISpecObject_var& shape) {
  Feature place = FindAnyOn<QORIShapeFeatureBody, QORIMechanicalTool, QORIPrtPart>(path);
  if (QORIPrtPart_var part = place) {
    Feature current = part->GetCurrentFeature();
    place =
        QORIShapeFeatureBody_var(current) || QORIMechanicalTool_var(current) ? current : Feature(part->GetMainTool());
  }
  tool = QORIMechanicalTool_var(place);
  shape = tool ? LastShapeIn(tool) : place;
}

// They keep their order: each stands behind the one that it followed when they were copied, the first one behind the
// destination and whatever was pasted there before. What followed the destination follows the last of them.
void QORMfShapeFeatureCCP::UpdateInMultiSelection(QORBaseUnknown_Associations& associations, QORPathElement* path,
                                                  const QORISpecObject_var& source) {
  Feature self = Self(), tool, shape;
  ExploitPathElementInMultiSelection(path, tool, shape);
  auto nextOf = [&self](const Feature& member) {
    Feature next = member ? Feature(QORIShapeFeatureBody_var(member)->GetNextShape()) : Feature();
    return next == self ? Feature() : next;
  };
  Feature next = nextOf(shape);
  for (; next && associations.GetIsAssociatedTo().Locate(next); next = nextOf(shape)) shape = next;

  QORIShapeFeatureBody_var copied = source;
  Feature previous = copied->GetPreviousShape(), pasted = associations.IsAssociatedTo(previous),
          before = pasted && pasted->GetFather() ? pasted : shape;
  QORIMfProcView_var chain = self;
  if (!previous && shape)
    for (const QORISpecAttribute_var& input : InputsOf(source))
      if (!input->TestValue()) chain->PlugIns(shape);
  if (!copied->GetNextShape() && next) chain->PlugOuts(next);
  Feature father = before ? before->GetFather() : tool ? tool : DefineFatherWithoutPathElement(self);
  int position = before ? 1 : 0;  // right behind it, else at the end
  chain->Aggregate(father, before, next, before, position);
}

// --- Removal ---

static bool IsFollowed(const QORIShapeFeatureBody_var& first) {
  Feature next = first->GetNextShape();
  return next && !qor::CopyTrail::IsArriving(next);
}

int QORMfShapeFeatureCCP::BoundaryRemove(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var*,
                                         QORFormat*) {
  Feature self = Self(), father = self->GetFather();
  QORIMechanicalCCP_var rules = self;
  if (rules && !rules->CanBeDeleted({self})) return Refuse(boundary);

  // The main body cannot lose its first shape as long as others follow it, unless the next one is its copy, which takes
  // its place.
  QORIMechanicalFeature_var feature = self;
  QORIPrtPart_var part = feature ? feature->GetPart() : nullptr;
  QORIMechanicalTool_var main = part ? part->GetMainTool() : nullptr;
  if (father && !(father == main))
    AppendOnce(boundary, self);
  else if (father && main->GetFirstShapeFeature() == self && IsFollowed(self) && !boundary.RemoveValue(self))
    boundary.Append(self);

  for (const Feature& selection : QORIGeometricalElement_var(self)->GetBRepFeatures(nullptr))
    if (Feature constraint = QORICst_var(selection->GetFather())) AppendOnce(boundary, constraint);
  if (!IsDeleteSketchModeOn(self->GetFeatContainer())) return 1;
  for (const Feature& sketch : SketchesOf(self)) {
    std::unique_ptr<Objects> users(
        QORMmSpecRelations(sketch).GetPointingElements(QORIShapeFeatureBody::ClassId(), MmInputLinks));
    if (users && users->Size() == 1) AppendOnce(boundary, sketch);
  }
  return 1;
}
