// Mechanisms as features, and the container that makes them.
#include "NumKit/QORMathTransformation.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "commands/headers/QORICmdAvailabilityMng.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORICatalogManager.h"
#include "features/QORILinkableObject.h"
#include "features/QORIModelEvents.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/documents/QORDocument.h"
#include "features/notices/notices.h"
#include "features/records/QORSpecObjectExt.h"
#include "features/startups.h"
#include "features/stored_values.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/kinematics/QORISiMechEdition.h"
#include "neighbours/kinematics/QORISiMechFactory.h"
#include "neighbours/kinematics/freedoms.h"
#include "neighbours/kinematics/mechanisms.h"
#include "neighbours/kinematics/rigid_joints.h"
#include "products/services.h"
#include "system/errors.h"

static QORISpecObject_var MakeRecord(const char* type, const QORUnicodeString& name,
                                     const QORIContainer_var& container) {
  QORIContainer_var catalog =
      QORICatalogManager_var(container)->OpenCatalog("QORSiMuStUpDocument.feat", QORIContainer::ClassName());
  QORISpecObject_var startUp = FindStartUp(QORISpecObject::ClassName(), type, type, catalog);
  return qor::Take(startUp->Instanciate(name, container, 0));
}

static void TellCreation(const QORISpecObject_var& made) {
  QORISpecObject_var father = made->GetFather();
  QORCreate notice(made, father);
  if (QORIModelEvents_var events = father) events->Dispatch(notice);
}

static QORBaseUnknown_var ProductOf(const QORIConnector_var& connector) {
  return connector ? QORBaseUnknown_var(connector->GiveAssociatedConnectable()) : nullptr;
}

class QORSiMechanism : public qor::Answers<qor::Object, QORISiMechanism, QORISiMechEdition> {
  QOR_CLASS(QORSiMechanism, QORBaseUnknown)

  QORUnicodeString GetName() override { return QORIAlias_var(GetImpl())->GetAlias(); }

  int GetJointCount() override { return ListJoints(GetImpl()).Size(); }

  QORListValQORISiJoint_var GetJointList() override {
    QORListValQORISiJoint_var joints;
    for (const QORBaseUnknown_var& joint : ListJoints(GetImpl())) joints.Append(joint);
    return joints;
  }

  int GetCommandCount() override { return ListCommands(GetImpl()).Size(); }

  HRESULT GetCmdValues(QORListVal<double>&) override { return E_FAIL; }

  QORSiKiCmdType GetCmdType(int command) override {
    QORISiCmd_var known = Command(command);
    return known ? known->GetType() : QORSiKiNoCmd;
  }

  QORUnicodeString GetCmdName(int command) override { return qor::AliasOf(Command(command)); }

  QORISiJoint_var GetCmdJoint(int command) override {
    QORISiCmd_var known = Command(command);
    return known ? known->GetJoint() : nullptr;
  }

  QORISiLink_var GetCmdRefPart(int command) override {
    QORISiJoint_var joint = GetCmdJoint(command);
    return joint ? joint->GetPart1() : nullptr;
  }

  QORISiLink_var GetCmdMovingPart(int command) override {
    QORISiJoint_var joint = GetCmdJoint(command);
    return joint ? joint->GetPart2() : nullptr;
  }

  QORISiLink_var GetFixedPart() override {
    QORICst_var fix = Record()->GetAttribute("_fix")->GetSpecObject();
    return fix ? ProductOf(fix->GetElement1()) : nullptr;
  }

  QORListValQORISiLink_var GetPartList() override {
    QORListValQORISiLink_var parts;
    for (const QORISiJoint_var& joint : GetJointList())
      for (const QORISiLink_var& part : {joint->GetPart1(), joint->GetPart2()})
        if (part && !parts.Locate(part)) parts.Append(part);
    return parts;
  }

  QORListValQORISiLink_var GetLinkList() override {
    QORListValQORISiLink_var links;
    for (const QORISiLink_var& part : GetPartList())
      if (QORISiLink_var link = FindChildOfRoot(part); link && !links.Locate(link)) links.Append(link);
    return links;
  }

  int IsItSimulable() override {
    int freedoms, left, redundant, redundantWithCommands;
    return GetDOFAndDOH(freedoms, left, redundant, redundantWithCommands) >= 0 && !left &&
           redundant == redundantWithCommands && GetFixedPart() && GetCommandCount() && GetJointCount();
  }

  HRESULT GetDimension(int&) override { return E_FAIL; }

  int GetDOF() override {
    int freedoms, left = 0, redundant, redundantWithCommands;
    GetDOFAndDOH(freedoms, left, redundant, redundantWithCommands);
    return left;
  }

  HRESULT PrepareMovementComputationContext() override { return E_FAIL; }

  HRESULT DirectKinematics(const QORListVal<double>&) override { return E_FAIL; }

  HRESULT CleanUpMovementComputationContext() override { return E_FAIL; }

  HRESULT GetDOFAndDOH(int& freedoms, int& left, int& redundant, int& redundantWithCommands) override;

  QORISiJoint_var AddJoint(QORUnicodeString name, QORSiKiJointType type,
                           const QORListValQORBaseUnknown_var& constraints, const QORIProduct_var& first,
                           const QORIProduct_var& second, int) override;
  QORISiCmd_var AddCommand(QORUnicodeString name, const QORISiJoint_var& joint, QORSiKiCmdType type) override;
  QORISiCmd_var AddCommand(QORUnicodeString name, const QORISiJoint_var& joint) override;

  // A mechanism has one fixed part: the former one is free again.
  void AddFix(const QORICst_var& fix) override {
    QORISpecAttribute_var own = Record()->GetAttribute("_fix");
    if (QORISpecObject_var former = own->GetSpecObject(); !(former == fix)) RemoveFromAssembly(former);
    own->SetSpecObject(fix);
  }

 private:
  QORISpecObject_var Record() const { return GetImpl(); }

  QORBaseUnknown_var Command(int position) const {
    QORListValQORBaseUnknown_var commands = ListCommands(GetImpl());
    return position >= 1 && position <= commands.Size() ? commands[position] : nullptr;
  }

  QORISiCmd_var MakeCommand(QORUnicodeString name, const QORISiJoint_var& joint, QORSiKiCmdType type);
};
QOR_REGISTER(QORSiMechanism, DataExtension, "Mechanisms", "MechanismFeat")
QOR_ANSWERS(QORSiMechanism, QORISiMechanism)
QOR_ANSWERS(QORSiMechanism, QORISiMechEdition)

// ---- freedoms

// The joint stands where its first element stands. False when anything that was picked is gone, or a constraint.
static bool ReadFrame(const QORISiJoint_var& joint, kinematics::JointFrame& frame) {
  if (!IsWhole(joint)) return false;
  frame.type = joint->GetType();
  QORListValQORISiGeom_var elements = joint->GetGeomList();
  if (elements.Size()) QORFGetBlocMath(elements[1], KindOfElement(elements[1]), frame.numbers);
  return true;
}

HRESULT QORSiMechanism::GetDOFAndDOH(int& freedoms, int& left, int& redundant, int& redundantWithCommands) {
  freedoms = left = redundant = redundantWithCommands = 0;
  QORListValQORISiLink_var moving = GetLinkList();
  QORIProduct_var fixed = GetFixedPart();
  if (fixed) fixed = FindChildOfRoot(fixed);
  if (!fixed && moving.Size()) fixed = moving[1];
  if (int place = moving.Locate(QORISiLink_var(fixed))) moving.RemovePosition(place);

  std::vector<kinematics::JointFrame> frames;
  bool isWhole = true;
  for (const QORISiJoint_var& joint : GetJointList()) {
    auto body = [&](const QORISiLink_var& part) {
      return part ? moving.Locate(QORISiLink_var(FindChildOfRoot(part))) - 1 : -1;
    };
    kinematics::JointFrame frame{joint->GetType(), body(joint->GetPart1()), body(joint->GetPart2()), {}, {}};
    QORError* error = qor::Guard([&] { isWhole &= ReadFrame(joint, frame); });
    if (error) isWhole = false;
    Flush(error);
    for (const QORISiCmd_var command : ListCommands(GetImpl()))
      if (command->GetJoint() == joint) frame.commands.push_back(command->GetType());
    frames.push_back(frame);
  }
  if (!isWhole) return E_FAIL;
  kinematics::Freedoms without = kinematics::CountFreedoms(moving.Size(), frames, false),
                       with = kinematics::CountFreedoms(moving.Size(), frames, true);
  freedoms = without.open;
  left = with.open;
  redundant = without.redundant;
  redundantWithCommands = with.redundant;
  return S_OK;
}

// ---- changes

QORISiJoint_var QORSiMechanism::AddJoint(QORUnicodeString name, QORSiKiJointType type,
                                         const QORListValQORBaseUnknown_var& constraints, const QORIProduct_var& first,
                                         const QORIProduct_var& second, int) {
  if (name.IsEmpty()) name = GenerateJointName(GetImpl());
  QORISpecObject_var joint = MakeRecord("Joint", name, Record()->GetFeatContainer());
  joint->GetAttribute("_type")->SetInteger(type);
  QORIProduct_var root = VMKGiveDocRootProduct(QORILinkableObject_var(GetImpl())->GetDocument());
  for (auto [attribute, product] : {std::pair("_part1", first), std::pair("_part2", second)})
    joint->GetAttribute(attribute)->SetSpecObject(ConnectorOf(product, product, root));
  for (const QORBaseUnknown_var& constraint : constraints)
    joint->GetAttribute("_constraints")->SetSpecObject(constraint);
  if (type == QORSiKiRigid) kinematics::KeepPresentPlace(joint);
  Record()->GetAttribute("_jointList")->GetSpecObject()->GetAttribute("_joints")->SetSpecObject(joint);
  TellCreation(joint);
  QORSiMuModifSpecEvent(GetImpl());
  return joint;
}

QORISiCmd_var QORSiMechanism::MakeCommand(QORUnicodeString name, const QORISiJoint_var& joint, QORSiKiCmdType type) {
  if (name.IsEmpty()) name = NewNameAmong(ListCommands(GetImpl()), "Command.TypeName", "Command");
  QORISpecObject_var command = MakeRecord("Command", name, Record()->GetFeatContainer());
  command->GetAttribute("_type")->SetInteger(type);
  command->GetAttribute("_joint")->SetSpecObject(joint);
  Record()->GetAttribute("_cmdList")->GetSpecObject()->GetAttribute("_commands")->SetSpecObject(command);
  TellCreation(command);
  QORSiMuModifSpecEvent(GetImpl());
  return command;
}

QORISiCmd_var QORSiMechanism::AddCommand(QORUnicodeString name, const QORISiJoint_var& joint, QORSiKiCmdType type) {
  if (joint->GetType() != QORSiKiActuator) return AddCommand(name, joint);
  return type == QORSiKiAngle || type == QORSiKiLength ? MakeCommand(name, joint, type) : nullptr;
}

QORISiCmd_var QORSiMechanism::AddCommand(QORUnicodeString name, const QORISiJoint_var& joint) {
  QORSiKiJointType type = joint->GetType();
  QORISiCmd_var made;
  if (type == QORSiKiPrismatic || type == QORSiKiActuator) made = MakeCommand(name, joint, QORSiKiLength);
  if (type == QORSiKiActuator) name = "";
  if (type == QORSiKiRevolute || type == QORSiKiActuator) made = MakeCommand(name, joint, QORSiKiAngle);
  return made;
}

// ---- making mechanisms

class QORSiMechFactory : public qor::Answers<qor::Object, QORISiMechFactory> {
  QOR_CLASS(QORSiMechFactory, QORBaseUnknown)

  // They belong to the root product: the tree shows them there.
  QORISiMechanism_var CreateMechanism(const QORUnicodeString& given) override {
    QORIContainer_var container = GetImpl();
    QORListValQORBaseUnknown_var others = container->ListMembers(QORISiMechanism::ClassName());
    QORUnicodeString name = given.IsEmpty() ? NewNameAmong(others, "MechanismFeat.TypeName", "Mechanism") : given;
    QORISpecObject_var made = MakeRecord("MechanismFeat", name, container);
    made->GetAttribute("_jointList")->SetSpecObject(MakeRecord("JointList", "Joints", container));
    made->GetAttribute("_cmdList")->SetSpecObject(MakeRecord("CmdList", "Commands", container));
    if (QORISpecObject_var root = VMKGiveDocRootProduct(QORBaseUnknown_var(QORDocument::Of(GetImpl())))) {
      root->AddAttribute("Mechanisms", tk_list, tk_component, sp_NEUTRAL)->SetSpecObject(made);
      TellCreation(made);
    }
    return made;
  }
};
QOR_REGISTER(QORSiMechFactory, DataExtension, "Mechanisms", "Mechanisms")
QOR_ANSWERS(QORSiMechFactory, QORISiMechFactory)

// The fixed part of a mechanism is free again when that goes. A joint, which goes with its mechanism or alone, takes
// its constraints and its commands along.
class QORSiRemoval : public QORSpecObjectExt {
  QOR_CLASS(QORSiRemoval, QORSpecObjectExt)

  void remove(int closing) override {
    QORISpecObject_var self = GetImpl();
    if (!closing) {
      for (const char* held : {"_fix", "_constraints"})
        for (const QORISpecObject_var& constraint : qor::FeaturesIn(self->GetAttribute(held)))
          RemoveFromAssembly(constraint);
      for (const QORISpecAttribute_var& driven : qor::LinksTo(self, QORISiCmd::ClassName(), "_joint"))
        RemoveFromAssembly(driven->GetOwner());
    }
    QORSpecObjectExt::remove(closing);
  }
};
QOR_REGISTER(QORSiRemoval, DataExtension, "Mechanisms", "MechanismFeat", "Joint")
QOR_ANSWERS(QORSiRemoval, LifeCycleObject)

// Constraints, and what a mechanism has, join components of this assembly: nothing of it could be pasted. The lists of
// a mechanism go only with it.
class QORSiAvailability : public qor::Answers<qor::Object, QORICmdAvailabilityMng> {
  QOR_CLASS(QORSiAvailability, QORBaseUnknown)

  // A list is also asked about what it holds.
  int IsAvailable(const QORString& name, QORBaseUnknown* selected) override {
    QORBaseUnknown* object = selected ? selected->GetImpl() : GetImpl();
    bool isList = object->IsAKindOf("JointList") || object->IsAKindOf("CmdList");
    return !(name == "Cut") && !(name == "Copy") && !(isList && name == "Delete");
  }
};
QOR_REGISTER(QORSiAvailability, DataExtension, "Mechanisms", "MechanismFeat", "JointList", "Joint", "CmdList",
             "Command", "ConstraintASM")
QOR_ANSWERS(QORSiAvailability, QORICmdAvailabilityMng)

// A mechanism puts its joints and commands there.
class QORSiListCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORSiListCCP, ObjectCCP_SPEC)

  bool MustStay() const override { return true; }
};
QOR_REGISTER(QORSiListCCP, DataExtension, "Mechanisms", "JointList", "CmdList")
QOR_ANSWERS(QORSiListCCP, QORICutAndPastable)
