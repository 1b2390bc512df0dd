#include "PartKernel/clipboard/QORMfBodyCCP.h"

#include <algorithm>
#include <memory>

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/clipboard/QORMfCCP.h"
#include "PartKernel/clipboard/QORPartLinks.h"
#include "PartKernel/clipboard/associations_dump.h"
#include "PartKernel/clipboard/inputs.h"
#include "PartKernel/clipboard/linked_copies.h"
#include "PartKernel/clipboard/selected_paths.h"
#include "PartKernel/import/factory/paths.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalExport.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "PartKernel/interfaces/QORIMfInternalImportFactory.h"
#include "PartKernel/interfaces/QORIMfTool.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORIEdgeGraphicProperties.h"
#include "features/QORIMeshGraphicProperties.h"
#include "features/QORIModelEvents.h"
#include "features/QORIProperty.h"
#include "features/clipboard/leaving.h"
#include "features/notices/graphic_properties.h"
#include "features/records/catalogs.h"

QOR_REGISTER(QORMfBodyCCP, DataExtension, "RidadudovaZavuzaz")

// Part bodies follow the rules of all bodies.
class QORMfPartBodyCCP : public QORMfBodyCCP {
  QOR_CLASS(QORMfPartBodyCCP, QORMfBodyCCP)
};
QOR_REGISTER(QORMfPartBodyCCP, DataExtension, "RidadudovaZavuzaz", "MechanicalTool")
QOR_ANSWERS(QORMfPartBodyCCP, QORICutAndPastable)

// Geometrical sets never leave a part as a linked result.
class QORMfOpenBodyCCP : public QORMfBodyCCP {
  QOR_CLASS(QORMfOpenBodyCCP, QORMfBodyCCP)

  int BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                      QORFormat* format) override {
    if (!format || !format->IsNamed("QORPrtResult")) return QORMfBodyCCP::BoundaryExtract(boundary, objects, format);
    if (QORSpecIsClipSource(QORISpecObject_var(GetImpl())->GetFeatContainer())) return 1;
    boundary.RemoveAll();
    return 0;
  }
};
QOR_REGISTER(QORMfOpenBodyCCP, DataExtension, "RidadudovaZavuzaz", "HSXTool")
QOR_ANSWERS(QORMfOpenBodyCCP, QORICutAndPastable)

int ExtractProduct(const QORBaseUnknown_var& feature, QORListValQORBaseUnknown_var& boundary) {
  QORIMechanicalFeature_var element = feature;
  QORIPrtPart_var part = element ? element->GetPart() : nullptr;
  boundary.RemoveAll();
  if (QORISpecObject_var product = part ? part->GetRootProduct() : nullptr) boundary.Append(product);
  return boundary.Size() > 0;
}

void GiveUpSharedAlias(const QORISpecObject_var& feature) {
  QORISpecAttribute_var alias = feature->GetAttribute("MMAlias");
  if (!alias || !alias->TestValue()) return;
  std::unique_ptr<QORListValQORBaseUnknown_var> namesakes(
      InstanceByAlias(alias->GetString(), feature->GetFeatContainer()));
  if (namesakes && namesakes->Size() >= 2) alias->ClearValue();
}

// A body that this one consumes comes along. One that begins with an import can only leave with it.
static bool AddOperands(const QORISpecObject_var& body, QORListValQORBaseUnknown_var& boundary,
                        const QORListValQORBaseUnknown_var* objects, QORFormat* format) {
  for (const QORISpecObject_var& member : qor::DescendantsOf(body)) {
    if (!member->IsSubTypeOf("BooleanOperation")) continue;
    QORIPrtBooleanOperation_var combination = member;
    QORIMechanicalTool_var operand = combination ? combination->GetSecondOperand() : nullptr;
    QORICutAndPastable_var rules = operand;
    if (!rules || (QORIMechanicalImport_var(operand->GetFirstShapeFeature()) && !qor::MayLeave())) return false;
    if (!rules->BoundaryExtract(boundary, objects, format)) return false;
  }
  return true;
}

int QORMfBodyCCP::BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                                  QORFormat* format) {
  QORISpecObject_var body = GetImpl(), reference = body->GetReference();
  bool isClipboard = QORSpecIsClipSource(body->GetFeatContainer());
  QORIPrtPart_var part = qor::PartOf(body);
  auto refuse = [&] {
    boundary.RemoveAll();
    return 0;
  };
  if (!isClipboard && part && part->GetBodyForExternalReferences() == body) return refuse();
  if (IsLinkedResult(format)) {
    const QORListValQORBaseUnknown_var alone{body};
    if (!isClipboard && std::ranges::none_of(objects ? *objects : alone, HasResult)) {
      boundary.RemoveValue(body);
      return 0;
    }
    return ObjectCCP_SPEC::BoundaryExtract(boundary, objects, format);
  }
  if (format && format->IsNamed("QORProdCont")) return ExtractProduct(body, boundary);
  if (format && !format->IsNamed("QORPrtCont")) {
    boundary.RemoveValue(body);
    return 0;
  }
  if (reference && reference->GetReference() && !qor::MayLeave()) return refuse();
  return AddOperands(body, boundary, objects, format) ? ObjectCCP_SPEC::BoundaryExtract(boundary, objects, format)
                                                      : refuse();
}

// --- Copies with a link ---

static void CopyLook(const QORISpecObject_var& from, const QORISpecObject_var& to) {
  QORIProperty_var properties = from;
  QORIMeshGraphicProperties_var faces = from, newFaces = to;
  if (properties && properties->is_property_defined(qor::MeshValues) && newFaces) newFaces->SetValue(faces);
  QORIEdgeGraphicProperties_var edges = from, newEdges = to;
  if (edges && newEdges) newEdges->SetValue(edges);
}

QORISpecObject_var QORMfBodyCCP::ImportSource(const QORBaseUnknown_var& container) const {
  QORISpecObject_var body = SourceOfCopy(GetImpl());
  QORIMfInternalImportFactory_var factory = container;
  QORPathElement_var from =
      source && source->FindElement(body) ? source : PathOfCopied(body, QORIBasicTool::ClassName());
  return factory->CreateImportFromTool(from, 1, 0, PathOfPaste(QORIPrtContainer_var(container)->GetPart()));
}

int QORMfBodyCCP::Create(QORBaseUnknown_Associations& associations, QORFormat* format) {
  QORISpecObject_var body = GetImpl();
  QORBaseUnknown_var destination = associations.IsAssociatedTo(body->GetFeatContainer());
  planes.LeadOver(associations, destination);
  if (!IsLinkedResult(format)) {
    if (!QORSpecIsClipSource(destination)) OpenSources(body);
    int result = ObjectCCP_SPEC::Create(associations, format);
    DumpAssociations(associations);
    return result;
  }
  bool isCopied = QORSpecIsClipSource(destination);
  QORISpecObject_var made = isCopied ? CopyInName(body, destination) : ImportSource(destination);
  made->SetName(isCopied ? NameOfLinked(body) : body->GetName());
  CopyLook(body, made);
  associations.AddAssociation(body, made);
  DumpAssociations(associations);
  return 1;
}

// The copies of what the source holds go again.
void QORMfBodyCCP::FinishImport(const QORIPrtContCCPManagement_var& pastes) const {
  QORISpecObject_var body = GetImpl();
  for (const QORISpecObject_var& component : qor::ChildrenOf(body)) pastes->AddFeatureToCleanAfterPaste(component);
}

// --- The place of what is pasted ---

// Beside the original or the element that people point at, or in the set or part that they point at. Bodies never lie
// in bodies.
static QORISpecObject_var FatherFrom(QORPathElement* path, const QORISpecObject_var& body,
                                     const QORBaseUnknown_var& original) {
  QORISpecObject_var part = qor::PartOf(body), father = FindAnyOn<QORIGeometricalElement, QORIBasicTool>(path);
  if (father && father == original) father = father->GetFather();
  while (father && !QORIBasicTool_var(father)) father = father->GetFather();  // a sketch may lie in its shape
  bool isNested = father && father->IsSubTypeOf("MechanicalTool") && body->IsSubTypeOf("MechanicalTool");
  return father && !isNested && father->GetFeatContainer() == body->GetFeatContainer() ? father : part;
}

// A copy comes last. What people drag about among its neighbours goes behind the one that they drop it on.
static void PutBelow(const QORISpecObject_var& father, const QORISpecObject_var& body, QORPathElement* path) {
  QORIDescendants_var children = father;
  if (!children) return;
  children->AppendChild(body);
  const QORListValQORISpecObject_var neighbours = qor::ChildrenOf(father);
  if (!path || std::ranges::none_of(neighbours, qor::CopyTrail::IsLeaving)) return;
  auto isDroppedOn = [&](const QORISpecObject_var& one) { return !(one == body) && path->FindElement(one); };
  auto place = std::ranges::find_if(neighbours, isDroppedOn);
  if (place != neighbours.end()) children->MoveChild(body, children->GetPosition(*place) + 1);
}

int QORMfBodyCCP::Update(QORBaseUnknown_Associations& associations, QORFormat* format,
                         QORListValQORBaseUnknown_var* targets) {
  QORISpecObject_var body = GetImpl();
  QORIPrtContCCPManagement_var pastes = PasteManagementOf(body);
  if (pastes) pastes->AddFeatureToDestroyOnIncident(body);
  int result = 0;
  if (!IsLinkedResult(format))
    result = ObjectCCP_SPEC::Update(associations, format, targets);
  else if (pastes)
    FinishImport(pastes);
  else
    source = PathOfCopied(body->GetReference(), QORIBasicTool::ClassName());
  if (!pastes) planes.Remember(associations.WasAssociatedTo(body));
  QORISpecObject_var part = qor::PartOf(body);
  if (!pastes || !part) return result;

  // A body that came along because another one consumes it shows below the operation only, and nobody works in it.
  QORIMechanicalTool_var members = body;
  bool isConsumed = members && members->GetBooleanOperation();
  QORISpecObject_var last = members ? members->GetLastShapeFeature() : nullptr;
  if (!isConsumed) QORIPrtManagement_var(part)->SetCurrentFeature(last ? last : body);
  if (QORIMfTool_var plugs = last ? body : nullptr) plugs->ConnectToolOutputs(last);
  auto* path = FirstPathOf(targets);
  if (!body->GetFather())
    PutBelow(FatherFrom(path, body, qor::OriginalOf(associations.WasAssociatedTo(body))), body, path);

  if (QORIModelEvents_var events = part) events->ConnectTo(body);
  if (QORIMechanicalVisu_var looks = body) looks->SetVisuOnOff(!isConsumed);
  QORBaseUnknown_var root = QORMfGetDocumentRootSpec(body);
  for (const QORISpecObject_var& member : qor::DescendantsOf(body)) member->SetAutoNameFather(root);
  QORListValQORISpecObject_var children = qor::ChildrenOf(body);
  QORIModelEvents_var own = body;
  for (int i = own ? children.Size() : 0; i; --i) own->ConnectTo(children[i]);
  GiveUpSharedAlias(body);
  NumberAmongNamesakes(body);
  pastes->AddFeatureToCleanAfterPaste(body);
  return result;
}

// What it consumes appears again without it, unless a copy of that went along to another place.
static void AddMovedOperands(const QORISpecObject_var& body, QORListValQORBaseUnknown_var& boundary) {
  for (const QORIPrtBooleanOperation_var operation : qor::DescendantsOf(body, QORIPrtBooleanOperation::ClassName())) {
    QORISpecObject_var operand = operation ? operation->GetSecondOperand() : nullptr;
    if (!operand || !qor::CopyTrail::IsLeaving(operand)) continue;
    boundary.AppendOnce(operand);
    AddMovedOperands(operand, boundary);
  }
}

// The main body stays, and so does what it lies in, as a geometrical set may be the main one. A body that was consumed
// takes the operation with it that consumed it.
int QORMfBodyCCP::BoundaryRemove(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                                 QORFormat* format) {
  QORISpecObject_var body = GetImpl();
  QORIPrtPart_var part = qor::PartOf(body);
  if (part && qor::IsWithin(part->GetMainTool(), body)) {
    boundary.RemoveValue(body);
    return 0;
  }
  QORIMechanicalTool_var members = body;
  QORISpecObject_var operation = members ? members->GetBooleanOperation() : nullptr;
  if (!operation) {
    AddMovedOperands(body, boundary);
    return ObjectCCP_SPEC::BoundaryRemove(boundary, objects, format);
  }
  boundary.AppendOnce(operation);
  return 1;
}
