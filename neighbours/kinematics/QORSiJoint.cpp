// Joints and commands as features, and the products and connectors that they are about.
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathDirection.h"
#include "PartKernel/interfaces/QORICst.h"
#include "features/QORISpecObject.h"
#include "features/records/Session.h"
#include "knowledge/QORIParmRestore.h"
#include "neighbours/kinematics/QORISiMechanism.h"
#include "neighbours/kinematics/rigid_joints.h"
#include "products/QORIConnector.h"

class QORSiJoint : public qor::Answers<qor::Object, QORISiJoint, QORIParmRestore> {
  QOR_CLASS(QORSiJoint, QORBaseUnknown)

  QORSiKiJointType GetType() override { return QORSiKiJointType(Record()->GetAttribute("_type")->GetInteger()); }

  QORISiLink_var GetPart1() override { return Part("_part1"); }

  QORISiLink_var GetPart2() override { return Part("_part2"); }

  QORISiLink_var GetPart3() override { return nullptr; }

  HRESULT GetFrame1(QORMathAxis&) override { return E_FAIL; }

  HRESULT GetFrame2(QORMathAxis&) override { return E_FAIL; }

  HRESULT GetFrame3(QORMathAxis&) override { return E_FAIL; }

  HRESULT GetFrame4(QORMathAxis&) override { return E_FAIL; }

  HRESULT GetRatio(double&) override { return E_FAIL; }

  HRESULT GetParameter1(double&) override { return E_FAIL; }

  HRESULT GetParameter2(double&) override { return E_FAIL; }

  HRESULT GetUpperLimit1(double&) override { return E_FAIL; }

  HRESULT GetLowerLimit1(double&) override { return E_FAIL; }

  HRESULT GetUpperLimit2(double&) override { return E_FAIL; }

  HRESULT GetLowerLimit2(double&) override { return E_FAIL; }

  HRESULT SetLowerLimit(int, double) override { return E_FAIL; }

  HRESULT SetUpperLimit(int, double) override { return E_FAIL; }

  HRESULT UnsetLowerLimit(int) override { return E_FAIL; }

  HRESULT UnsetUpperLimit(int) override { return E_FAIL; }

  QORListValQORISiGeom_var GetGeomList() override {
    QORListValQORISiGeom_var all;
    QORISpecAttribute_var constraints = Record()->GetAttribute("_constraints");
    for (int i = 1; i <= constraints->Size(); ++i)
      if (QORICst_var constraint = constraints->GetSpecObject(i)) {
        all.Append(constraint->GetElement1());
        all.Append(constraint->GetElement2());
      }
    return all;
  }

  HRESULT GetDirection(QORMathDirection&) override { return E_FAIL; }

  // Files from before places were stored do not tell how the parts lie to each other: as they do when that is opened.
  void Restore() override {
    if (GetType() != QORSiKiRigid || kinematics::HasPlace(GetImpl())) return;
    features::Session::Quiet quiet;
    kinematics::KeepPresentPlace(GetImpl());
  }

 private:
  QORISpecObject_var Record() const { return GetImpl(); }

  QORISiLink_var Part(const char* attribute) const {
    QORIConnector_var connector = Record()->GetAttribute(attribute)->GetSpecObject();
    return connector ? QORBaseUnknown_var(connector->GiveAssociatedConnectable()) : nullptr;
  }
};
QOR_REGISTER(QORSiJoint, DataExtension, "Mechanisms", "Joint")
QOR_ANSWERS(QORSiJoint, QORISiJoint)
QOR_ANSWERS(QORSiJoint, QORIParmRestore)

class QORSiCmd : public qor::Answers<qor::Object, QORISiCmd> {
  QOR_CLASS(QORSiCmd, QORBaseUnknown)

  QORSiKiCmdType GetType() override { return QORSiKiCmdType(Record()->GetAttribute("_type")->GetInteger()); }

  QORISiJoint_var GetJoint() override { return Record()->GetAttribute("_joint")->GetSpecObject(); }

 private:
  QORISpecObject_var Record() const { return GetImpl(); }
};
QOR_REGISTER(QORSiCmd, DataExtension, "Mechanisms", "Command")
QOR_ANSWERS(QORSiCmd, QORISiCmd)

class QORSiLink : public qor::Answers<qor::Object, QORISiLink> {
  QOR_CLASS(QORSiLink, QORBaseUnknown)
};
QOR_REGISTER(QORSiLink, DataExtension, "Mechanisms", "ASMPRODUCT")
QOR_ANSWERS(QORSiLink, QORISiLink)

class QORSiGeom : public qor::Answers<qor::Object, QORISiGeom> {
  QOR_CLASS(QORSiGeom, QORBaseUnknown)
};
QOR_REGISTER(QORSiGeom, DataExtension, "Mechanisms", "CONNECTOR")
QOR_ANSWERS(QORSiGeom, QORISiGeom)
