#include "neighbours/kinematics/mechanisms.h"

#include <memory>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORICatalogManager.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/notices/notices.h"
#include "features/stored_values.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/kinematics/QORISiMechFactory.h"
#include "products/services.h"
#include "system/catalogs.h"

// ---- texts

static QORUnicodeString ReadableText(std::initializer_list<std::pair<int, const char*>> keys, int type) {
  for (auto [known, key] : keys)
    if (known == type) return QORMsgCatalog::BuildMessage("QORKiiKinematicsItf", key);
  return "";
}

QORUnicodeString GetReadableName(QORSiKiJointType type) {
  return ReadableText({{QORSiKiPrismatic, "Prismatic"},
                       {QORSiKiRevolute, "Revolute"},
                       {QORSiKiRigid, "Rigid"},
                       {QORSiKiSpherical, "Spherical"},
                       {QORSiKiActuator, "Actuator"},
                       {QORSiKiPlanar, "Planar"}},
                      type);
}

QORUnicodeString GetReadableCmdName(QORSiKiCmdType type) {
  return ReadableText({{QORSiKiAngle, "Angle"}, {QORSiKiLength, "Length"}}, type);
}

QORUnicodeString NewNameAmong(const QORListValQORBaseUnknown_var& members, const char* messageKey,
                              const char* defaultText) {
  std::string base = QORMsgCatalog::BuildMessage("QORSiMuTypes2", messageKey).ToUtf8();
  if (base.empty()) base = defaultText;
  auto isTaken = [&](const QORUnicodeString& name) {
    for (const QORIAlias_var member : members)
      if (member && member->GetAlias() == name) return true;
    return false;
  };
  int number = members.Size() + 1;
  while (isTaken(base + "." + std::to_string(number))) ++number;
  return base + "." + std::to_string(number);
}

// ---- the container

static QORDocument* CurrentDocument() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  return editor ? editor->GetDocument() : nullptr;
}

static QORIContainer_var FindMechanisms() {
  QORDocument* document = CurrentDocument();
  return document ? QORICompoundContainer_var(document->GetCompoundContainer())->GetContainer("Mechanisms") : nullptr;
}

static QORIContainer_var FindOrMakeMechanisms() {
  QORIContainer_var container = FindMechanisms();
  QORDocument* document = CurrentDocument();
  if (container || !document) return container;
  return QORIFactoryOfContainers_var(document->GetCompoundContainer())
      ->CreateContainer("Mechanisms", QORIContainer::ClassName(), "QORFeatCont");
}

void InitKinContainers() {
  FindOrMakeMechanisms();
  GetAsmStartupFactory(QORAsmGetUIActivePrd());
}

int InitKinCommand() {
  InitKinContainers();
  QORSiMuInitCommand();
  return QORCommandExclusive;
}

QORListValQORBaseUnknown_var QORSiKiServices::GetGen8MecaList() {
  QORIContainer_var container = FindMechanisms();
  return container ? container->ListMembers(QORISiMechanism::ClassName()) : QORListValQORBaseUnknown_var();
}

// ---- events

void QORSiMuModifSpecEvent(const QORBaseUnknown_var& object) {
  QORIModelEvents_var events = object;
  QORModify notice(object, QORISpecObject::ClassId());
  if (events) events->Dispatch(notice);
}

void QORSiMuDeleteModelEvent(const QORBaseUnknown_var& object, const QORBaseUnknown_var& father) {
  QORIModelEvents_var events = father ? father : object;
  QORDelete notice(object);
  if (events) events->Dispatch(notice);
}

int QORSiMuInitCommand() { return QORCommandExclusive; }

void QORSiMuExitCommand() {}

// ---- members of mechanisms

static QORListValQORBaseUnknown_var ListMembersOf(const QORISpecObject_var& mechanism, const char* held,
                                                  const char* list) {
  QORListValQORBaseUnknown_var members;
  QORISpecObject_var holder = mechanism ? mechanism->GetAttribute(held)->GetSpecObject() : nullptr;
  if (!holder) return members;
  for (const QORISpecObject_var& member : qor::FeaturesIn(holder->GetAttribute(list))) members.Append(member);
  return members;
}

QORListValQORBaseUnknown_var ListJoints(const QORBaseUnknown_var& mechanism) {
  return ListMembersOf(mechanism, "_jointList", "_joints");
}

QORListValQORBaseUnknown_var ListCommands(const QORBaseUnknown_var& mechanism) {
  return ListMembersOf(mechanism, "_cmdList", "_commands");
}

void RemoveCommand(const QORBaseUnknown_var& mechanism, const QORISiCmd_var& command) {
  QORISpecObject_var list = QORISpecObject_var(mechanism)->GetAttribute("_cmdList")->GetSpecObject();
  if (!list || !command) return;
  list->Remove(command);
  QORSiMuModifSpecEvent(list);
}

// Two elements for each constraint.
static int ElementsOf(QORSiKiJointType type) {
  if (type == QORSiKiRigid) return 0;
  return type == QORSiKiRevolute || type == QORSiKiPrismatic ? 4 : 2;
}

bool IsWhole(const QORISiJoint_var& joint) {
  if (!joint->GetPart1() || !joint->GetPart2()) return false;
  for (const QORISpecObject_var& constraint : qor::FeaturesIn(QORISpecObject_var(joint)->GetAttribute("_constraints")))
    if (qor::IsInactive(constraint)) return false;
  QORListValQORISiGeom_var elements = joint->GetGeomList();
  for (const QORISiGeom_var& element : elements)
    if (KnownKind(element) == QORFeatureType_None) return false;
  return elements.Size() == ElementsOf(joint->GetType());
}

QORISiMechanism_var GetFatherMechanism(const QORISiJoint_var& joint) {
  for (const QORBaseUnknown_var& mechanism : QORSiKiServices::GetGen8MecaList())
    if (ListJoints(mechanism).Locate(joint)) return mechanism;
  return nullptr;
}

// Each stands in the list of its mechanism.
QORUnicodeString NameJoints(const QORListValQORBaseUnknown_var& joints) {
  QORUnicodeString names;
  for (const QORISpecObject_var joint : joints)
    qor::AddToList(names, qor::AliasOf(joint) + " of " + qor::AliasOf(joint->GetFather()->GetFather()));
  return names;
}

QORISiCmd_var GetCmd(const QORISiJoint_var& joint, QORSiKiCmdType type) {
  for (const QORBaseUnknown_var& mechanism : QORSiKiServices::GetGen8MecaList())
    for (const QORISiCmd_var command : ListCommands(mechanism))
      if (command->GetJoint() == joint && command->GetType() == type) return command;
  return nullptr;
}

QORUnicodeString GenerateJointName(const QORISiMechanism_var& mechanism) {
  return NewNameAmong(ListJoints(mechanism), "Joint.TypeName", "Joint");
}

// ---- selection

QORPathElement_var PathInTree(const QORBaseUnknown_var& feature) {
  QORPathElement_var path = qor::Take(new QORPathElement);
  for (QORISpecObject_var step = feature; step; step = step->GetFather()) path->AddFatherElement(step);
  return path;
}

void SelectAlone(const QORBaseUnknown_var& feature) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return;
  editor->GetCSO()->Empty(0);
  if (feature) editor->GetCSO()->AddElement(PathInTree(feature), 0);
  editor->GetCSO()->DispatchChange();
}

QORISiMechanism_var GetSelectedMechanism() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor || editor->GetCSO()->GetSize() != 1) return nullptr;
  auto* path = dynamic_cast<QORPathElement*>((*editor->GetCSO())[1]->GetImpl());
  return path ? qor::Take(path->SearchObject(QORISiMechanism::ClassName())) : nullptr;
}

QORISiMechanism_var CreateOneMechanism() {
  QORIContainer_var container = FindOrMakeMechanisms();
  QORISiMechFactory_var factory = container;
  if (!factory) return nullptr;
  QORISiMechanism_var made = factory->CreateMechanism("");
  QORSiMuModifSpecEvent(container);
  QORSiMuModifSpecEvent(made);
  SelectAlone(made);
  return made;
}

// ---- products

QORIProduct_var FindChildOfRoot(const QORIProduct_var& product) {
  QORIProduct_var step = product;
  while (step && step->FatherOf() && step->FatherOf()->FatherOf()) step = step->FatherOf();
  return step;
}

QORIProduct_var SetRootProductAsUIActiveObject() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORIProduct_var root = editor ? VMKGiveDocRootProduct(QORBaseUnknown_var(editor->GetDocument())) : nullptr;
  if (root) editor->SetActivePath(QORPathElement(static_cast<QORBaseUnknown*>(root)));
  return root;
}

QORIProduct_var QORSiKiServices::GetActivePart() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORPathElement path = editor ? editor->GetUIActiveObject() : QORPathElement();
  path.InitToTopElement();
  while (QORBaseUnknown* step = path.NextChildElement())
    if (QORIProduct_var product = QORBaseUnknown_var(step)) return product;
  return nullptr;
}

void QORSiKiServices::RemoveOfDressup(const QORISiMechanism_var&, const QORListValQORBaseUnknown_var&) {}

// ---- constraints

int CreateCstForJoint(QORSiKiJointType, const QORListValQORBaseUnknown_var& connectors,
                      QORListValQORBaseUnknown_var& constraints, int update) {
  QORIProduct_var active = QORAsmGetUIActivePrd();
  QORIContainer_var container = GetAsmStartupFactory(active);
  for (int i = 1; i < connectors.Size(); i += 2) {
    std::vector<std::unique_ptr<QORMfPossibleCst>> possible;
    for (auto* found : TestConstraintsType(container, connectors[i], connectors[i + 1], {AsmCoincidence, AsmOCoincid}))
      possible.emplace_back(found);
    if (possible.empty()) continue;
    constraints.Append(
        QORICstFactory_var(container)->CreatePossibleConstraint(possible[0].get(), QORCstVal_Mode_Constrained));
  }
  if (!update) return 0;
  UpdateWithNew(active->ReferenceOf(), constraints);
  for (const QORICst_var constraint : constraints)
    if (constraint->ReadStatus() != CstStatus_True) return 1;
  return 0;
}
