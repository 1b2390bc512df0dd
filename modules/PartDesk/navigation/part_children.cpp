// What the specification tree shows below a part and below its bodies.
#include "PartDesk/interfaces/QORIMmuShowManage.h"
#include "PartDesk/interfaces/QORIPartNavigate.h"
#include "PartDesk/navigation/QORMMUIStringManager.h"
#include "PartDesk/navigation/QORPartEditorSettings.h"
#include "PartDesk/navigation/QORPrtGraphNavig.h"
#include "PartDesk/navigation/VirtualNode.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartPrefs/settings/QORMMTreeViewSettings.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "PartVerbs/interfaces/QORIVisuGroupManage.h"
#include "features/QORIDescendants.h"
#include "features/QORIRedrawEvent.h"
#include "features/records/Ref.h"
#include "geometry/QORPlane.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/outside/QORIFplCaution.h"
#include "system/errors.h"

namespace {
using Node = features::Ref<VirtualNode>;

Node MakeNode(const char* name, const char* type) {
  Node node = features::Own(new VirtualNode(name));
  node->AddType(type);
  return node;
}

// At the position, which moves on behind it.
void InsertNode(QORListValQORBaseUnknown_var& children, int& position, const QORBaseUnknown_var& node) {
  children.InsertAt(position++, node);
  if (QORIRedrawEvent_var redrawn = node) redrawn->Redraw();
}

// What a part lists, gathered from its children one by one.
struct PartContent {
  QORListValQORBaseUnknown_var listed, materials;
  QORISpecObject_var relations, parameters;  // the first set of each
  int planes = 0;
};
}  // namespace

// Reference planes, what is gathered under one entry, parameters and relations, then bodies and other features.
class QORMechPartNavigObject : public QORPrtGraphNavig {
  QOR_CLASS(QORMechPartNavigObject, QORPrtGraphNavig)

  QORListValQORBaseUnknown_var* GetChildren() override {
    int mode = QORPartEditorSettings::ReadMode();
    if (mode == QORPartEditorSettings::Historical || mode == QORPartEditorSettings::ParentChild)
      if (QORIPartNavigate_var historical = GetImpl())
        if (auto* children = historical->GetChildren()) return children;
    for (auto* node : {&elements, &constraints, &literals}) (*node)->ResetChildren();
    PartContent content;
    Flush(qor::Guard([&] {
      ReadSettings();
      QORIPrtPart_var part = GetImpl();
      QORISpecObject_var external = part ? part->GetBodyForExternalReferences() : QORISpecObject_var();
      for (auto& child : qor::ChildrenOf(GetImpl())) {
        graphTrace("QORMechPartNavigObject::GetChildren ", child);
        if (!Gather(child, content)) List(child, external, content);
      }
      content.listed.Append(content.materials);
      InsertNodes(content);
    }));
    return new QORListValQORBaseUnknown_var(content.listed);
  }

 private:
  void ReadSettings() {
    QORMMTreeViewSettings& settings = *QORMMTreeViewSettings::GetTreeViewSettings();
    showsConstraints = settings.GetVisuConstraint();
    showsRelations = settings.GetVisuRelation();
    showsParameters = settings.GetVisuParameter();
    showsReferences = QORMmuLevelManager::JWR4() || settings.GetVisuRef();
    showsBodies = settings.GetVisuTool();
    showsExternal = !QORMmuLevelManager::JWR4() || settings.GetVisuExternal();
  }

  // True for what stands in a place of its own.
  bool Gather(const QORISpecObject_var& child, PartContent& content) {
    if (content.planes < 3 && QORPlane_var(child)) {
      ++content.planes;
      content.listed.Append(child);
      return true;
    }
    if (elements->Accept(child) || constraints->Accept(child)) return true;
    auto takeFirst = [&](const char* type, int isShown, QORISpecObject_var& set) {
      if (!child->IsSubTypeOf(type)) return false;
      if (isShown && !set) set = child;
      return true;
    };
    return takeFirst("RelationSet", showsRelations, content.relations) ||
           takeFirst("ParameterSet", showsParameters, content.parameters) || literals->Accept(child);
  }

  void List(const QORISpecObject_var& child, const QORISpecObject_var& external, PartContent& content) {
    if (child->IsSubTypeOf("MechanicalTool") || child->IsSubTypeOf("MechanicalUserFeature")) {
      if (showsBodies && qor::IsShownInTree(child)) content.listed.Append(child);
      return;
    }
    if (qor::IsInnerFeature(child, {"Bloc", "MFiconsPlug", "MechanicalPartProperties", "QORMFRGE", "QORMfTTRS"}))
      return;
    if (child->IsSubTypeOf("PositionedMaterial")) {
      QORINavigateObject_var positioned = child;
      std::unique_ptr<QORListValQORBaseUnknown_var> below(positioned ? positioned->GetChildren() : nullptr);
      if (below) content.materials.Append(*below);
      return;
    }
    if (showsExternal || !child->IsSubTypeOf("HSXTool") || child != external) content.listed.Append(child);
  }

  // Behind the planes.
  void InsertNodes(PartContent& content) {
    int position = content.planes + 1;
    if (showsReferences && elements->ChildCount()) InsertNode(content.listed, position, &*elements);
    if (showsConstraints && constraints->ChildCount()) InsertNode(content.listed, position, &*constraints);
    if (showsParameters && literals->ChildCount() && !content.parameters) {
      literals->RemoveChildrenIf([](QORBaseUnknown* child) {
        QORICkeParm_var parameter = child;
        return parameter && parameter->IsHidden();
      });
      InsertNode(content.listed, position, &*literals);
    }
    if (content.parameters) InsertNode(content.listed, position, content.parameters);
    if (content.relations) InsertNode(content.listed, position, content.relations);
  }

  Node elements = MakeNode(QORMMUIStringManager::ReferenceElements, "GeometricalElement");
  Node constraints = MakeNode(QORMMUIStringManager::Constraints, "Constraint");
  Node literals = MakeNode(QORMMUIStringManager::Parameters, "Literal");
  int showsConstraints = 0, showsRelations = 0, showsParameters = 0, showsReferences = 0, showsBodies = 0,
      showsExternal = 0;
};
QOR_REGISTER(QORMechPartNavigObject, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORMechPartNavigObject, QORINavigateObject)

// The features of a body, without the sketches that they use.
class QORMechToolNavigObject : public QORPrtGraphNavig {
  QOR_CLASS(QORMechToolNavigObject, QORPrtGraphNavig)

  QORListValQORBaseUnknown_var* GetChildren() override {
    if (QORIVisuGroupManage_var group = GetImpl(); group && group->IsGroupManaged()) return group->ListGroupMembers();
    auto* listed = new QORListValQORBaseUnknown_var;
    Flush(qor::Guard([&] {
      constraints->ResetChildren();
      QORIMmuShowManage_var shown = GetImpl();
      for (auto& child : ListAllowed()) {
        if (constraints->Accept(child)) continue;
        if (child->IsSubTypeOf("MechanicalTool") && !qor::IsShownInTree(child)) continue;
        if (qor::IsInnerFeature(child, {"VisGrp", "Bloc", "MFiconsPlug"})) continue;
        if (!child->IsSubTypeOf("Sketch") || (shown && shown->IsChildShown(child))) listed->Append(child);
      }
      int first = 1;
      if (QORMMTreeViewSettings::GetTreeViewSettings()->GetVisuConstraint() && constraints->ChildCount())
        InsertNode(*listed, first, &*constraints);
    }));
    return listed;
  }

 private:
  // Without what sheet metal keeps to itself.
  QORListValQORISpecObject_var ListAllowed() const {
    QORListValQORISpecObject_var children = qor::ChildrenOf(GetImpl());
    QORIFplCaution_var caution = qor::PartOf(GetImpl());
    for (int i = children.Size(); caution && i > 0; --i)
      if (!caution->IsShownInGraph(children[i])) children.RemovePosition(i);
    return children;
  }

  Node constraints = MakeNode(QORMMUIStringManager::Constraints, "Constraint");
};
QOR_REGISTER(QORMechToolNavigObject, DataExtension, "RidadudovaZavuzazUI", "MechanicalTool", "HSXTool")
QOR_ANSWERS(QORMechToolNavigObject, QORINavigateObject)
