// The tree in the order in which a part was built: the features of a body hang one under the other, the last one first.
// A body gives its chain, and the place in it, to the last feature; each gives them on to the one before it.
#include "PartDesk/interfaces/QORIPartNavigate.h"
#include "PartDesk/interfaces/QORIVirtualNavigate.h"
#include "PartDesk/navigation/QORMMUIStringManager.h"
#include "PartDesk/navigation/QORPartEditorSettings.h"
#include "PartDesk/navigation/QORPartNavigateVirtual.h"
#include "PartDesk/navigation/QORPrtGraphNavig.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartPrefs/settings/QORMMTreeViewSettings.h"
#include "features/QORIDescendants.h"
#include "features/QORIPathAccess.h"
#include "features/records/Ref.h"
#include "products/QORIProduct.h"
#include "system/errors.h"
#include "tree/QORINavigateObjectModify.h"
#include "tree/QORPoolPathElement.h"

namespace {
using ChainNode = features::Ref<QORPartNavigateVirtual>;

ChainNode MakeChainNode(const char* name, const char* type) {
  ChainNode node = features::Own(new QORPartNavigateVirtual(name));
  node->AddType(type);
  return node;
}

void AppendHistorical(QORListValQORBaseUnknown_var& children, const QORBaseUnknown_var& child) {
  if (QORIPartNavigate_var historical = child) children.Append(historical);
}

// Gives the chain to its feature at the position, which then lists the one before it.
void AppendChained(QORListValQORBaseUnknown_var& children, const QORListValQORBaseUnknown_var& chain, int position) {
  if (QORIVirtualNavigate_var placed = chain[position]) {
    placed->SetChainIndex(position);
    placed->SetChain(chain);
  }
  AppendHistorical(children, chain[position]);
}

bool IsInMechanicalBody(const QORBaseUnknown_var& feature) {
  QORIMf3DBehavior_var behavior = feature;
  return behavior && behavior->IsASolid() == S_OK;
}
}  // namespace

// Any feature: without children.
class QORPartNavigate : public qor::Answers<QORPrtGraphNavigId, QORIPartNavigate, QORINavigateObjectModify> {
  QOR_CLASS(QORPartNavigate, QORPrtGraphNavigId)

  QORListValQORUnicodeString* GetIdentificators() override { return QORPrtGraphNavigId::GetIdentificators(); }

  QORListValQORBaseUnknown_var* GetChildren() override { return new QORListValQORBaseUnknown_var; }

  // A click picks the feature by its own path unless a feature stands above it in the tree, or the product as which the
  // part is seen there.
  QORPathElement* DecodeSentCommand(int& flag) override {
    flag = 1;
    QORPathElement* place = QORPoolPathElement::GetCurrent();
    if (place) {
      place->InitToLeafElement();
      place->NextFatherElement();  // the object itself
      while (QORBaseUnknown* above = place->NextFatherElement())
        if (QORISpecObject_var father = above;
            father && (father->IsSubTypeOf("MechanicalFeature") || QORIProduct_var(father)))
          return nullptr;
    }
    QORIPathAccess_var access = GetImpl();
    return access ? access->GetPathElement() : nullptr;
  }
};
QOR_REGISTER(QORPartNavigate, DataExtension, "RidadudovaZavuzazUI", "MechanicalFeature")
QOR_ANSWERS(QORPartNavigate, QORIPartNavigate)
QOR_ANSWERS(QORPartNavigate, QORINavigateObjectModify)

class QORPartNavigateBody : public qor::Answers<QORPrtGraphNavigId, QORIPartNavigate> {
  QOR_CLASS(QORPartNavigateBody, QORPrtGraphNavigId)

  QORListValQORUnicodeString* GetIdentificators() override { return QORPrtGraphNavigId::GetIdentificators(); }

  QORListValQORBaseUnknown_var* GetChildren() override {
    auto* listed = new QORListValQORBaseUnknown_var;
    Flush(qor::Guard([&] {
      constraints->ResetChildren();
      if (QORIMechanicalTool_var body = GetImpl()) AppendHistorical(*listed, body->GetLastShapeFeature());
      QORListValQORBaseUnknown_var chain;
      for (auto& child : qor::ChildrenOf(GetImpl())) {
        if (QORIBasicTool_var(child))
          AppendHistorical(*listed, child);
        else if (!constraints->Accept(child, 0) && StandsInChain(child))
          chain.Append(child);
      }
      if (QORMMTreeViewSettings::GetTreeViewSettings()->GetVisuConstraint() && constraints->ChildCount())
        listed->InsertAt(1, &*constraints);
      if (chain.Size()) AppendChained(*listed, chain, chain.Size());
    }));
    return listed;
  }

 private:
  static bool StandsInChain(const QORISpecObject_var& child) {
    if (QORIShapeFeatureBody_var(child) && IsInMechanicalBody(child)) return false;
    for (const char* type : {"VisGrp", "Bloc", "MFiconsPlug"})
      if (child->IsSubTypeOf(type)) return false;
    return true;
  }

  ChainNode constraints = MakeChainNode(QORMMUIStringManager::Constraints, "Constraint");
};
QOR_REGISTER(QORPartNavigateBody, DataExtension, "RidadudovaZavuzazUI", "MechanicalTool", "HSXTool", "ParameterSet",
             "RelationSet")
QOR_ANSWERS(QORPartNavigateBody, QORIPartNavigate)

class QORPartNavigateGeom : public qor::Answers<QORPrtGraphNavigId, QORIPartNavigate, QORIVirtualNavigate> {
  QOR_CLASS(QORPartNavigateGeom, QORPrtGraphNavigId)

  QORListValQORUnicodeString* GetIdentificators() override { return QORPrtGraphNavigId::GetIdentificators(); }

  QORListValQORBaseUnknown_var* GetChildren() override {
    auto* listed = new QORListValQORBaseUnknown_var;
    Flush(qor::Guard([&] {
      if (!index)
        ListPreviousShape(*listed);
      else if (index > 1 && chain.Size() >= index)
        AppendChained(*listed, chain, index - 1);
    }));
    return listed;
  }

  void SetChainIndex(int given) override { index = given; }

  void SetChain(QORListValQORBaseUnknown_var given) override { chain = given; }

 private:
  void ListPreviousShape(QORListValQORBaseUnknown_var& listed) const {
    QORIShapeFeatureBody_var shape = GetImpl();
    if (!shape || !IsInMechanicalBody(GetImpl())) return;
    AppendHistorical(listed, shape->GetPreviousShape());
    QORIPrtBooleanOperation_var operation = GetImpl();
    if (QORBaseUnknown_var body = operation ? operation->GetSecondOperand() : nullptr) AppendHistorical(listed, body);
  }

  int index = 0;
  QORListValQORBaseUnknown_var chain;
};
QOR_REGISTER(QORPartNavigateGeom, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement", "Relation", "Literal",
             "ConstraintPRT", "Sketch")
QOR_ANSWERS(QORPartNavigateGeom, QORIPartNavigate)
QOR_ANSWERS(QORPartNavigateGeom, QORIVirtualNavigate)

class QORPartNavigatePart : public qor::Answers<qor::Object, QORIPartNavigate> {
  QOR_CLASS(QORPartNavigatePart, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    QORINavigateObject_var classic = GetImpl();
    return classic ? classic->GetIdentificators() : new QORListValQORUnicodeString;
  }

  QORListValQORBaseUnknown_var* GetChildren() override {
    auto* listed = new QORListValQORBaseUnknown_var;
    Flush(qor::Guard([&] {
      for (auto* node : {&planes, &elements, &constraints, &literals}) (*node)->ResetChildren();
      QORMMTreeViewSettings& settings = *QORMMTreeViewSettings::GetTreeViewSettings();
      int position = 0;
      for (auto& child : qor::ChildrenOf(GetImpl())) {
        if (++position <= 3)
          planes->Accept(child, !settings.GetVisuRef());
        else if (!elements->Accept(child, 0) && !constraints->Accept(child, 0))
          List(child, settings, *listed);
      }
      InsertNodes(settings, *listed);
    }));
    return listed;
  }

 private:
  void List(const QORISpecObject_var& child, QORMMTreeViewSettings& settings, QORListValQORBaseUnknown_var& listed) {
    if (child->IsSubTypeOf("RelationSet")) {
      if (settings.GetVisuRelation()) AppendHistorical(listed, child);
    } else if (child->IsSubTypeOf("ParameterSet")) {
      if (settings.GetVisuParameter()) AppendHistorical(listed, child);
    } else if (literals->Accept(child, 0)) {
      return;
    } else if (QORIBasicTool_var(child)) {
      bool isShown = (settings.GetVisuTool() || child->IsSubTypeOf("HSXTool")) && qor::IsShownInTree(child);
      if (isShown && qor::ChildrenOf(child).Size()) AppendHistorical(listed, child);
    } else if (!qor::IsInnerFeature(child,
                                    {"Bloc", "MFiconsPlug", "MechanicalPartProperties", "QORMFRGE", "QORMfTTRS"})) {
      listed.Append(child);
    }
  }

  void InsertNodes(QORMMTreeViewSettings& settings, QORListValQORBaseUnknown_var& listed) {
    int next = 1;
    if (planes->ChildCount()) listed.InsertAt(next++, &*planes);
    if (settings.GetVisuRef() && elements->ChildCount()) listed.InsertAt(next++, &*elements);
    if (settings.GetVisuConstraint() && constraints->ChildCount()) {
      bool standWithElements =
          QORPartEditorSettings::ReadPEMode() == QORPartEditorSettings::Relationnal && QORPartEditorSettings::Read(3);
      if (standWithElements)
        constraints->ClearChainOfChildren();
      else
        listed.InsertAt(next++, &*constraints);
    }
    if (settings.GetVisuParameter() && literals->ChildCount())
      listed.Append(&*literals);
    else
      literals->ClearChainOfChildren();
  }

  ChainNode planes = MakeChainNode("ReferencePlanes", "GeometricalElement");
  ChainNode elements = MakeChainNode(QORMMUIStringManager::ReferenceElements, "GeometricalElement");
  ChainNode constraints = MakeChainNode(QORMMUIStringManager::Constraints, "Constraint");
  ChainNode literals = MakeChainNode(QORMMUIStringManager::Parameters, "Literal");
};
QOR_REGISTER(QORPartNavigatePart, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORPartNavigatePart, QORIPartNavigate)
