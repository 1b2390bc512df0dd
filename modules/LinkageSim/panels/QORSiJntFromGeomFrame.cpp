#include "LinkageSim/panels/QORSiJntFromGeomFrame.h"

#include <algorithm>
#include <memory>

#include "LinkageSim/checks/SimuTrace.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "commands/agents/QORPathElementAgent.h"
#include "features/QORIAlias.h"
#include "features/QORIConnectable.h"
#include "features/QORILinkableObject.h"
#include "neighbours/kinematics/mechanisms.h"
#include "products/QORIConnector.h"
#include "products/services.h"
#include "system/errors.h"
#include "tree/QORINavigateObject.h"

// Two elements of a kind, one on each product.
struct QORSiJntFromGeomFrame::Row {
  const char *labels[2], *lists[2];
  QORFeatureType kind;  // none: the products themselves
};

namespace {
using Types = std::vector<QORSiKiJointType>;

const std::pair<QORSiJntFromGeomFrame::Row, Types> rows[] = {
    {{{"Line1Label", "Line2Label"}, {"EditLine1", "EditLine2"}, QORFeatureType_Line},
     {QORSiKiPrismatic, QORSiKiRevolute, QORSiKiActuator}},
    {{{"Plane1Label", "Plane2Label"}, {"EditPlane1", "EditPlane2"}, QORFeatureType_Plane},
     {QORSiKiPrismatic, QORSiKiRevolute, QORSiKiPlanar}},
    {{{"Point1Label", "Point2Label"}, {"EditPoint1", "EditPoint2"}, QORFeatureType_Point}, {QORSiKiSpherical}},
    {{{"Product1Label", "Product2Label"}, {"EditProduct1", "EditProduct2"}, QORFeatureType_None}, {QORSiKiRigid}},
};
const Types drivenByAngle = {QORSiKiRevolute, QORSiKiActuator}, drivenByLength = {QORSiKiPrismatic, QORSiKiActuator};

bool Contains(const Types& types, QORSiKiJointType type) { return std::ranges::count(types, type); }

QORUnicodeString FirstLineOf(const QORBaseUnknown_var& object) {
  QORINavigateObject_var shown = object;
  std::unique_ptr<QORListValQORUnicodeString> lines(shown ? shown->GetIdentificators() : nullptr);
  return lines && lines->Size() ? (*lines)[1] : QORUnicodeString();
}

// Parts that are the same have elements of the same names: only their components tell them apart, as in
// "Arm.1 / Bar.2 / Pad.1 / Edge".
QORUnicodeString NameWithin(const QORIProduct_var& product, const QORBaseUnknown_var& element) {
  QORUnicodeString text = FirstLineOf(element), way = PrdDescribeWay(product);
  return text.IsEmpty() || way.IsEmpty() ? text : way + " / " + text;
}
}  // namespace

QORSiJntFromGeomFrame::QORSiJntFromGeomFrame(QORDialog* parent, const QORString& name, QORSiKiJointType type, int mode,
                                             const QORISiJoint_var& joint)
    : QORDlgFrame(parent, name, 0xc0001),
      mode(mode),
      joint(joint),
      labelFrame(new QORDlgFrame(this, "LabelFrame", 0xc0001)),
      label(new QORDlgLabel(labelFrame, mode == Edition ? "JointGeometry" : "CurrentSelection", 0x80000)) {
  SimuTrace trace("QORSiJntFromGeomFrame", "QORSiJntFromGeomFrame");
  label->SetCell({0, 0, 1, 1, QORDlgCell::Whole});
  labelFrame->SetCell({0, 0, 1, 4, QORDlgCell::Whole});
  labelFrame->SetColumnResizable(0);
  for (const auto& [row, types] : rows)
    if (Contains(types, type)) AddRow(row, row.kind == QORFeatureType_Line ? 1 : 2);
  if (Contains(drivenByAngle, type)) angleCheck = AddCheck("AngleCmdCheck", 3, QORSiKiAngle);
  if (Contains(drivenByLength, type)) lengthCheck = AddCheck("LengthCmdCheck", 4, QORSiKiLength);
  angleCommand = angleCheck && angleCheck->IsOn();
  lengthCommand = lengthCheck && lengthCheck->IsOn();
  if (angleCheck)
    AddAnalyseNotificationCB(angleCheck, angleCheck->GetModifyNotification(),
                             &QORSiJntFromGeomFrame::evt_AngleCmdCheckModified);
  if (lengthCheck)
    AddAnalyseNotificationCB(lengthCheck, lengthCheck->GetModifyNotification(),
                             &QORSiJntFromGeomFrame::evt_LengthCmdCheckModified);
  SetColumnResizable(1);
  SetColumnResizable(3);
  SetVisibility(Shown);
}

const char* QORSiJntFromGeomFrame::GetResourceFilename(int level) {
  return level ? QORDlgFrame::GetResourceFilename(level - 1) : "QORSiJntFromGeomFrame";
}

void QORSiJntFromGeomFrame::AddRow(const Row& row, int position) {
  for (int i = 0; i < 2; ++i) {
    (new QORDlgLabel(this, row.labels[i], 0x40000))->SetCell({position, 2 * i});
    auto* list = new QORDlgSelectorList(this, row.lists[i]);
    list->SetVisibleTextHeight(1);
    list->SetCell({position, 2 * i + 1, 1, 1, QORDlgCell::Across});
    lists.push_back(list);
    if (mode != Edition) continue;
    list->SetSensitivity(Insensitive);
    list->SetLine(TextFromJoint(row, i));
  }
}

// Elements are told apart by the products on which they lie. What is gone leaves its list empty.
QORUnicodeString QORSiJntFromGeomFrame::TextFromJoint(const Row& row, int which) {
  const QORBaseUnknown_var parts[] = {joint->GetPart1(), joint->GetPart2()};
  if (row.kind == QORFeatureType_None) return qor::AliasOf(parts[which]);
  QORUnicodeString text;
  for (const QORIConnector_var connector : joint->GetGeomList()) {
    QORFeatureType kind = QORFeatureType_None;
    QORError* error = qor::Guard([&] {
      if (connector) QORFGetType(connector, kind, 1, nullptr);
    });
    Flush(error);
    QORBaseUnknown_var product = connector ? QORBaseUnknown_var(connector->GiveAssociatedConnectable()) : nullptr;
    bool isFirst = product && product == parts[0];
    if (kind != row.kind || !product || !(which ? !isFirst && product == parts[1] : isFirst)) continue;
    text = NameWithin(product, connector->GiveReferenceObject());
  }
  return text;
}

QORDlgCheckButton* QORSiJntFromGeomFrame::AddCheck(const char* name, int row, QORSiKiCmdType type) {
  auto* check = new QORDlgCheckButton(this, name);
  check->SetCell({row, 1});
  if (mode == Edition) check->SetState(GetCmd(joint, type) ? QORDlgStateButton::On : QORDlgStateButton::Off);
  return check;
}

void QORSiJntFromGeomFrame::evt_AngleCmdCheckModified(QORCommand*, QORNotification*, void*) {
  SimuTrace trace("QORSiJntFromGeomFrame", "evt_AngleCmdCheckModified");
  angleCommand = angleCheck->IsOn();
}

void QORSiJntFromGeomFrame::evt_LengthCmdCheckModified(QORCommand*, QORNotification*, void*) {
  SimuTrace trace("QORSiJntFromGeomFrame", "evt_LengthCmdCheckModified");
  lengthCommand = lengthCheck->IsOn();
}

void QORSiJntFromGeomFrame::UpdateSelection(int slot, QORPathElementAgent* agent) {
  SimuTrace trace("QORSiJntFromGeomFrame", "UpdateSelection");
  if (slot < 0 || slot >= int(lists.size())) return;
  QORILinkableObject_var element = agent ? QORBaseUnknown_var(agent->GetElementValue()) : nullptr;
  QORPathElement* path = agent ? agent->GetValue() : nullptr;
  bool isWithin = path && !QORIProduct_var(element);
  lists[slot]->ClearLines();
  lists[slot]->SetLine(
      NameWithin(isWithin ? qor::Take(path->SearchObject(QORIProduct::ClassName())) : nullptr, element));
}
