// What features, relations and parameters depend on (parents), and what depends on them (children).
#include <utility>

#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUINotify.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIParentChildrenList.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "commands/history/turn.h"
#include "features/QORISpecObject.h"
#include "features/QORIStructureAnalyse.h"
#include "features/records/Ref.h"
#include "knowledge/QORICkeRelation.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORParmDictionary.h"
#include "products/QORIConnector.h"
#include "system/errors.h"

// All features of a cycle fail alike, and one graph asks several of them. It looks again while nobody does anything.
static void TellOnce(QORError* error) {
  static int turn = -1;
  static QORUnicodeString told;
  if (!qor::Turn::Get().ServesUser()) return;
  QORUnicodeString text = error->GetNLSMessage();
  if (std::exchange(turn, qor::Turn::Get().Number()) == qor::Turn::Get().Number() && told == text) return;
  told = text;
  new QORMMUINotify(error);
}

// An error of the analysis is shown, and leaves the list empty.
class QORMechFeatParentChildList : public qor::Answers<qor::Object, QORIParentChildrenList> {
  QOR_CLASS(QORMechFeatParentChildList, QORBaseUnknown)

  void FillChildrenList(QORListValQORBaseUnknown_var& list) override {
    uiTrace("QORMechFeatParentChildList::FillChildrenList");
    Fill(&QORIStructureAnalyse::AnalyseDirectChildren, list);
  }

  void FillParentsList(QORListValQORBaseUnknown_var& list) override {
    uiTrace("QORMechFeatParentChildList::FillParentsList");
    Fill(&QORIStructureAnalyse::AnalyseDirectParents, list);
  }

 private:
  using Analysis = void (QORIStructureAnalyse::*)(const char*, QORListValQORBaseUnknown_var&);

  void Fill(Analysis analysis, QORListValQORBaseUnknown_var& list) {
    QORIStructureAnalyse_var structure = GetImpl();
    if (!structure) return;
    QORError* error = qor::Guard([&] { (structure.operator->()->*analysis)("QORBaseUnknown", list); });
    if (!error) return;
    list.RemoveAll();
    TellOnce(error);
    Flush(error);
  }
};
QOR_REGISTER(QORMechFeatParentChildList, DataExtension, "RidadudovaZavuzazUI", "MechanicalFeature")
QOR_ANSWERS(QORMechFeatParentChildList, QORIParentChildrenList)

// A body that an operation took in is one of its parents, and knows it.
class QORMechToolParentChildList : public QORMechFeatParentChildList {
  QOR_CLASS(QORMechToolParentChildList, QORMechFeatParentChildList)

  void FillChildrenList(QORListValQORBaseUnknown_var& list) override {
    QORMechFeatParentChildList::FillChildrenList(list);
    QORIMechanicalTool_var body = GetImpl();
    if (QORBaseUnknown_var operation = body ? body->GetBooleanOperation() : nullptr) list.Append(operation->GetImpl());
  }
};
QOR_REGISTER(QORMechToolParentChildList, DataExtension, "RidadudovaZavuzazUI", "MechanicalTool")
QOR_ANSWERS(QORMechToolParentChildList, QORIParentChildrenList)

// Constraints of an assembly hold connectors, which lead to the faces and components that people know.
class QORAsmCstParentChildList : public QORMechFeatParentChildList {
  QOR_CLASS(QORAsmCstParentChildList, QORMechFeatParentChildList)

  void FillParentsList(QORListValQORBaseUnknown_var& list) override {
    QORICst_var constraint = GetImpl();
    for (const QORIConnector_var connector :
         {constraint->GetElement1(), constraint->GetElement2(), constraint->GetElement3()}) {
      QORBaseUnknown_var held = connector ? connector->GiveReferenceObject() : nullptr;
      if (QORIBRepAccess_var cell = held) held = cell->GetInitialFeature();
      QORISpecObject_var shape = held ? QORMuiGeometryOwner(held).GetFederatingFeature() : nullptr;
      if (held) list.AppendOnce(shape ? QORBaseUnknown_var(shape) : held);
    }
  }
};
QOR_REGISTER(QORAsmCstParentChildList, DataExtension, "RidadudovaZavuzazUI", "ConstraintASM")
QOR_ANSWERS(QORAsmCstParentChildList, QORIParentChildrenList)

static bool HasActiveReader(const QORICkeParm_var& parameter) {
  for (QORICkeRelation_var relation : parameter->Relations(QORICkeParm::Readers))
    if (relation && relation->IsActive()) return true;
  return false;
}

// Shapes also depend on a body that they take in, and on their parameters that take part in relations.
class QORMechShapeParentChildList : public QORMechFeatParentChildList {
  QOR_CLASS(QORMechShapeParentChildList, QORMechFeatParentChildList)

  void FillParentsList(QORListValQORBaseUnknown_var& list) override {
    QORMechFeatParentChildList::FillParentsList(list);
    QORIPrtBooleanOperation_var operation = GetImpl();
    if (QORBaseUnknown_var taken = operation ? operation->GetSecondOperand() : nullptr) list.Append(taken->GetImpl());
    QORIParmPublisher_var publisher = GetImpl();
    if (!publisher) return;
    for (const QORICkeParm_var& parameter : QORParmDictionary::VisibleParms(publisher, true))
      if (parameter->Driver() || HasActiveReader(parameter)) list.Append(parameter);
  }
};
QOR_REGISTER(QORMechShapeParentChildList, DataExtension, "RidadudovaZavuzazUI", "MechanicalShapeFeature")
QOR_ANSWERS(QORMechShapeParentChildList, QORIParentChildrenList)

// An inactive relation depends on nothing, and nothing depends on it.
class QORRelationParentChildList : public qor::Answers<qor::Object, QORIParentChildrenList> {
  QOR_CLASS(QORRelationParentChildList, QORBaseUnknown)

  void FillChildrenList(QORListValQORBaseUnknown_var& list) override { Fill(&QORICkeRelation::Outputs, list); }

  void FillParentsList(QORListValQORBaseUnknown_var& list) override { Fill(&QORICkeRelation::Inputs, list); }

 private:
  void Fill(QORListValQORBaseUnknown_var (QORICkeRelation::*parameters)(), QORListValQORBaseUnknown_var& list) {
    list.RemoveAll();
    QORICkeRelation_var relation = GetImpl();
    if (relation && relation->IsActive()) list = (relation.operator->()->*parameters)();
  }
};
QOR_REGISTER(QORRelationParentChildList, DataExtension, "RidadudovaZavuzazUI", "Relation")
QOR_ANSWERS(QORRelationParentChildList, QORIParentChildrenList)

// The feature right below a body or set to which the parameter belongs, at whatever depth.
static QORISpecObject_var FindOwningFeature(QORISpecObject_var below) {
  while (below) {
    QORISpecObject_var father = below->GetFather();
    if (QORIBasicTool_var(father)) return below;
    below = father;
  }
  return {};
}

class QORLiteralParentChildList : public qor::Answers<qor::Object, QORIParentChildrenList> {
  QOR_CLASS(QORLiteralParentChildList, QORBaseUnknown)

  void FillChildrenList(QORListValQORBaseUnknown_var& list) override {
    QORICkeParm_var parameter = GetImpl();
    for (QORICkeRelation_var relation : parameter->Relations(QORICkeParm::Readers))
      if (relation && relation->IsActive()) list.Append(relation);
    if (QORISpecObject_var feature = FindOwningFeature(GetImpl())) list.Append(feature);
    list.RemoveDuplicates();
  }

  void FillParentsList(QORListValQORBaseUnknown_var& list) override {
    if (QORICkeRelation_var driver = QORICkeParm_var(GetImpl())->Driver()) list.Append(driver);
  }
};
QOR_REGISTER(QORLiteralParentChildList, DataExtension, "RidadudovaZavuzazUI", "Literal")
QOR_ANSWERS(QORLiteralParentChildList, QORIParentChildrenList)
