#include "PartDesk/constraint_edit/QORCstIdentityFrame.h"

#include "PartKernel/interfaces/QORICstData.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIAlias.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgMultiList.h"
#include "panels/QORDlgPushButton.h"
#include "products/QORIConnector.h"
#include "products/services.h"
#include "system/errors.h"

QOR_REGISTER(QOR2D3DCstNotification, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QOR2D3DCstReconnectNotification, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QOR2D3DCstExitReconnectNotification, Implementation, "RidadudovaZavuzazUI")

static constexpr char UnknownKind[] = "QORUnknown";

QORCstIdentityFrame::QORCstIdentityFrame(QORDialog* parent, const QORICst_var& constraint, QORPathElement* path,
                                         QORCommand* command)
    : QORDlgFrame(parent, "IDC_IDENTITY", 0x80000), constraint(constraint), service(constraint), command(command) {
  if (service)
    context = service->GetProductContext(path);
  else if (path)
    context = qor::Take(path->SearchObject(QORIProduct::ClassName()));
  if (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor()) highlighted = editor->GetHSO();
}

const char* QORCstIdentityFrame::GetResourceFilename(int level) {
  return level ? QORDlgFrame::GetResourceFilename(level - 1) : "QORCstIdentityFrame";
}

// --- Building ---

void QORCstIdentityFrame::BuildHeader() {
  auto* header = new QORDlgFrame(this, "IDC_FRM_HEADER", 0xc0000);
  SetHorizontalAttachment(1, NearSide, {header});
  SetVerticalAttachment(1, NearSide, {header});
  SetVerticalAttachment(10, FarSideToo, {header});
  auto* label = new QORDlgLabel(header, "IDC_LB_NAMETITLE");
  nameEditor = new QORDlgEditor(header, "IDD_ED_NAME");
  nameEditor->SetNeeded();
  header->SetHorizontalAttachment(2, NearSide, {label, nameEditor});
  header->SetVerticalAttachment(1, NearSide, {label});
  header->SetVerticalAttachment(6, NearSide, {nameEditor});
  header->SetVerticalAttachment(10, FarSideToo, {nameEditor});
  AddAnalyseNotificationCB(nameEditor, nameEditor->GetModifyNotification(), &QORCstIdentityFrame::OnNameChanged);
}

void QORCstIdentityFrame::BuildLists() {
  auto* connectors = new QORDlgFrame(this, "IDC_FRM_CONNECTORS");
  SetHorizontalAttachment(2, NearSide, {connectors});
  SetVerticalAttachment(1, NearSide, {connectors});
  SetVerticalAttachment(10, FarSideToo, {connectors});
  auto* listFrame = new QORDlgFrame(connectors, "IDC_FRM_CtorLst", 0xc0000);
  auto* statusFrame = new QORDlgFrame(connectors, "IDC_FRM_CtorStus", 0xc0000);
  connectors->SetHorizontalAttachment(1, NearSide, {listFrame, statusFrame});
  connectors->SetHorizontalAttachment(10, FarSideToo, {listFrame, statusFrame});
  connectors->SetVerticalAttachment(1, NearSide, {listFrame});
  connectors->SetVerticalAttachment(5, FarSideToo, {listFrame});
  connectors->SetVerticalAttachment(5, NearSide, {statusFrame});

  elementList = new QORDlgMultiList(listFrame, "IDC_ML_CONNECTORS", 0x40000);
  elementList->SetColumnTitle(0, Text("IDS_Type"));
  elementList->SetColumnTitle(1, Text("IDS_Part"));
  elementList->SetVisibleTextHeight(4);
  listFrame->AttachFourSides(elementList);
  AddAnalyseNotificationCB(elementList, elementList->GetSelectNotification(), &QORCstIdentityFrame::OnSelect);

  statusList = new QORDlgMultiList(statusFrame, "IDC_ML_CONNECTORS_STATUS");
  statusList->SetColumnTitle(0, GetResourceValueFromKey("IDS_CtorStatus", "ErrorIDS_CtorStatus"));
  statusList->SetVisibleTextHeight(3);
  statusList->Synchronize(elementList);
  reconnectButton = new QORDlgPushButton(statusFrame, "IDC_PB_RECONNECT");
  statusFrame->SetHorizontalAttachment(1, NearSide, {statusList});
  statusFrame->SetHorizontalAttachment(5, FarSideToo, {statusList});
  statusFrame->SetHorizontalAttachment(5, NearSide, {reconnectButton});
  statusFrame->SetVerticalAttachment(1, NearSide, {statusList, reconnectButton});
  statusFrame->SetVerticalAttachment(10, FarSide, {statusList, reconnectButton});

  static const std::array<const char*, 4> keys = {"IDS_CtorDisconnected", "IDS_CtorConnected", "IDS_CtorToBeConnected",
                                                  "IDS_CtorUnloaded"};
  for (size_t i = 0; i < keys.size(); ++i)
    statusTexts[i] = GetResourceValueFromKey(keys[i], QORUnicodeString("Error") + keys[i]);
}

void QORCstIdentityFrame::Begin() {
  BuildHeader();
  BuildLists();
  reconnectButton->SetSensitivity(Insensitive);
  if (!constraint) return;
  AddAnalyseNotificationCB(statusList, statusList->GetSelectNotification(), &QORCstIdentityFrame::OnCtorStusSel);
  for (QORDialog* pressed : std::initializer_list<QORDialog*>{reconnectButton, statusList})
    AddAnalyseNotificationCB(pressed, QORDlgActivateNotification::ClassName(), &QORCstIdentityFrame::OnReconnect);
  ShowName();
  Elements elements;
  constraint->GetElements(elements[0], elements[1], elements[2]);
  SetConnectorList(elements, {}, QORICstData_var(constraint->GetCstObjectType())->GetNbElements());
}

void QORCstIdentityFrame::ShowName() {
  QORIAlias_var named = constraint;
  nameEditor->SetText(named ? named->GetAlias() : QORISpecObject_var(constraint)->GetName());
}

void QORCstIdentityFrame::OnNameChanged(QORCommand*, QORNotification*, void*) {
  if (nameEditor->IsMissing()) return;
  if (QORIAlias_var named = constraint)
    named->SetAlias(nameEditor->GetText());
  else
    QORISpecObject_var(constraint)->SetName(nameEditor->GetText());
}

// Every text can be read whole.
static void FitColumns(QORDlgMultiList& list) {
  int all = 0;
  for (int column = 0; column < list.GetColumnCount(); ++column) {
    size_t width = list.GetColumnTitle(column).Characters().size();
    for (int line = 0; line < list.GetLineCount(); ++line)
      width = std::max(width, list.GetColumnItem(column, line).Characters().size());
    list.SetColumnTextWidth(column, int(width));
    all += int(width) + 2;
  }
  list.SetVisibleTextWidth(all);
}

// --- Selected lines ---

int QORCstIdentityFrame::GetReconnectNumber() const { return statusList->GetSelect() + 1; }

void QORCstIdentityFrame::DehilightAll() {
  for (Line& line : lines)
    if (std::exchange(line.highlighted, false)) highlighted->RemoveElement(line.path);
}

void QORCstIdentityFrame::HilightSelected() {
  auto selected = elementList->GetSelectedLines();
  for (auto line = selected.rbegin(); highlighted && line != selected.rend(); ++line) {
    if (*line >= int(lines.size()) || !lines[size_t(*line)].path) continue;
    lines[size_t(*line)].highlighted = highlighted->AddElement(lines[size_t(*line)].path);
  }
}

// The status of the same elements is selected with them, as if the user had done it.
void QORCstIdentityFrame::OnSelect(QORCommand*, QORNotification*, void*) {
  Flush(qor::Guard([&] {
    DehilightAll();
    HilightSelected();
    auto selected = elementList->GetSelectedLines();
    statusList->SetSelect(selected.data(), std::min(int(selected.size()), 3), 1);
  }));
}

void QORCstIdentityFrame::OnCtorStusSel(QORCommand*, QORNotification*, void*) {
  if (command) SendNotification(command, &exitReconnection);
  reconnectButton->SetSensitivity(service && statusList->GetSelectCount() ? Sensitive : Insensitive);
}

void QORCstIdentityFrame::StoreNewElt(const QORBaseUnknown_var& element, const QORIProduct_var& product, int line) {
  DehilightAll();
  SetElt(element, product, 1, line, QORDlgMultiList::Replace);
  HilightSelected();
}

// --- In a part ---

void QORCstPrtIdentityFrame::OnReconnect(QORCommand*, QORNotification*, void*) {
  if (service && statusList->GetSelectCount() && command) SendNotification(command, GetCstReconnectNotification());
}

void QORCstPrtIdentityFrame::StoreThisSel(const QORBaseUnknown_var& element) {
  int number = GetReconnectNumber();
  if (!number) return;
  constraint->SetElement(number, element);
  StoreNewElt(element, nullptr, number - 1);
}

void QORCstPrtIdentityFrame::SetConnectorList(const Elements& elements, const Products& products, int count) {
  elementList->ClearLines();
  statusList->ClearLines();
  for (int line = 0; line < count; ++line)
    SetElt(elements[size_t(line)], products[size_t(line)], 1, line, QORDlgMultiList::Append);
}

// The key of the text that tells what the element is; a broken one raises an error.
static QORString KindOfConnector(const QORBaseUnknown_var& object) {
  for (const char* kind :
       {"QORPoint", "QORLine", "QORPlane", "QORSphere", "QORCylinder", "QORCone", "QORCircle", "QORIBloc"})
    if (qor::Take(object->QueryInterface(kind))) return kind;
  return UnknownKind;
}

// As viewers show the element, where the assembly of the constraint may itself stand in another one.
static QORPathElement_var PathOnProduct(const QORIConnector_var& connector, const QORIProduct_var& assembly) {
  QORIProduct_var product = connector ? connector->GiveAssociatedConnectable() : nullptr;
  QORILinkableObject_var object = product ? connector->GiveReferenceObject() : nullptr;
  QORPathElement_var path = QORIProduct_var(object) ? qor::Take(new QORPathElement) : qor::PathOf(object);
  if (!path) return nullptr;
  path->AddFatherElement(product);
  QORIProduct_var root = product;
  while (QORIProduct_var father = root->FatherOf()) root = father;
  return PrdFindBeside(assembly ? assembly : root, *path.operator->(), root);
}

QORUnicodeString QORCstPrtIdentityFrame::DescribeOwner(const QORBaseUnknown_var& element) const {
  if (!element) return Text(UnknownKind);
  if (!service) {  // a constraint between products
    QORIConnector_var connector = element;
    return connector ? PrdDescribeWay(connector->GiveAssociatedConnectable()) : "";
  }
  QORUnicodeString name = service->GetEltDisplayName(element);
  return name.IsEmpty() ? Text("IDS_NoName") : name;
}

void QORCstPrtIdentityFrame::SetElt(const QORBaseUnknown_var& element, const QORIProduct_var&, int connected, int line,
                                    int listMode) {
  Status status = !element ? Disconnected : connected ? Connected : ToBeConnected;
  QORUnicodeString type = Text(UnknownKind);
  if (element && QORI2DWFGeometry_var(element)) {
    type = element->GetImpl()->IsA();
  } else if (QORIConnector_var connector = element) {
    QORBaseUnknown_var object = connector->GiveReferenceObject();
    if (!object) status = Unloaded;
    QORError* error = qor::Guard([&] {
      if (object) type = Text(KindOfConnector(object->GetImpl()));
    });
    if (error) status = Disconnected;
    Flush(error);
  } else {
    status = Disconnected;
  }
  elementList->SetColumnItem(0, type, line, listMode);
  elementList->SetColumnItem(1, DescribeOwner(element), line, listMode);
  statusList->SetColumnItem(0, statusTexts[status], line, listMode);
  Line& shown = lines[size_t(line)];
  shown = {.element = element, .path = nullptr};
  FitColumns(*elementList);
  FitColumns(*statusList);
  shown.path = service ? qor::Take(service->GetEltHighlightPath(context, element)) : PathOnProduct(element, context);
}
