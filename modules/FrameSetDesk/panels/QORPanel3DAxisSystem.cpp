#include "FrameSetDesk/panels/QORPanel3DAxisSystem.h"

#include "FrameSetDesk/commands/QORCom3DAxisSystem.h"
#include "FrameSetDesk/trace.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "features/QORIAlias.h"
#include "knowledge/QORIParmPublisher.h"
#include "panels/QORCkeParamFrame.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgContextualMenu.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgPushButton.h"
#include "panels/QORDlgPushItem.h"
#include "panels/formulas.h"

static constexpr int numbers[] = {0, 1, 2, 3, 4};

static void* DataOf(int number) { return const_cast<int*>(&numbers[number]); }

static int NumberOf(void* data) { return *static_cast<int*>(data); }

// Choices of the menu on a line.
static constexpr int NoDefinition = 0, ByCoordinates = 4;

QORPanel3DAxisSystem::QORPanel3DAxisSystem(QORDialog* parent, QORCom3DAxisSystem* command, const QORString& name)
    : QORDlgDialog(parent, name, 0x01041c00), command(command) {
  SetFather(command);
  AddResourcePath("FrameSetDesk", "FrameSetDesk.AxisSystemPanel");
  AddResourcePath("FrameSetDesk", "FrameSetDesk.Error");
}

QORUnicodeString QORPanel3DAxisSystem::Text(const char* key, const char* defaultText) const {
  return GetResourceValueFromKey(key, defaultText);
}

// ---- building

void QORPanel3DAxisSystem::Build() {
  frames::TracedOperation traced;
  definitionFrame = new QORDlgFrame(this, "definitionFrame", 0x80000);
  definitionFrame->SetCell({.justification = QORDlgCell::Whole});
  for (int element = 0; element < Elements; ++element) BuildLine(definitionFrame, element);
  BuildProperties(definitionFrame);
  lines[0].list->SetSelect(0);
}

void QORPanel3DAxisSystem::BuildLine(QORDialog* frame, int element) {
  frames::TracedOperation traced;
  static const char* const names[] = {"Origin", "XAxis", "YAxis", "ZAxis"};
  auto* row = new QORDlgFrame(frame, "selectionFrame");
  row->SetCell({.row = element, .justification = QORDlgCell::Across});
  (new QORDlgLabel(row, names[element]))->SetCell({});

  Line& line = lines[element];
  line.list = new QORDlgSelectorList(row, "DirectionSelectorList");
  line.list->SetCell({.column = 1, .justification = QORDlgCell::Across});
  line.list->SetVisibleTextHeight(1);
  line.list->SetLine(Text("NoSelection", "No selection"));
  AddAnalyseNotificationCB(line.list, line.list->GetSelectNotification(), &QORPanel3DAxisSystem::OnCurrentElemSelection,
                           DataOf(element));
  line.menu = new QORDlgContextualMenu(line.list, "CtxMenu", 0x20000);
  AddAnalyseNotificationCB(line.menu, line.menu->GetVisibilityNotification(),
                           &QORPanel3DAxisSystem::OnDirectionCtxMenuActivation, DataOf(element));
  if (!element) return;
  line.reverse = new QORDlgCheckButton(row, "Reverse");
  line.reverse->SetCell({.column = 2});
  line.reverse->SetSensitivity(Insensitive);
  AddAnalyseNotificationCB(line.reverse, line.reverse->GetModifyNotification(),
                           &QORPanel3DAxisSystem::OnReverseCheckButtonSelection, DataOf(element - 1));
}

void QORPanel3DAxisSystem::BuildProperties(QORDialog* frame) {
  frames::TracedOperation traced;
  auto* row = new QORDlgFrame(frame, "propertiesFrame");
  row->SetCell({.row = Elements, .justification = QORDlgCell::Across});
  currentButton = new QORDlgCheckButton(row, "Current");
  currentButton->SetCell({});
  AddAnalyseNotificationCB(currentButton, currentButton->GetModifyNotification(),
                           &QORPanel3DAxisSystem::OnCurrentCheckButtonSelection);
  directLabel = new QORDlgLabel(row, "Direct");
  directLabel->SetCell({.column = 1, .justification = QORDlgCell::Across});
  SetDirectLabel(1);
  moreButton = new QORDlgPushButton(row, "moreOrLess");
  moreButton->SetCell({.column = 2});
  moreButton->SetTitle(Text("More", "More..."));
  AddAnalyseNotificationCB(moreButton, moreButton->GetActivateNotification(),
                           &QORPanel3DAxisSystem::OnMoreButtonSelection);
}

void QORPanel3DAxisSystem::BuildMoreFrame() {
  frames::TracedOperation traced;
  moreFrame = new QORDlgFrame(this, "moreFrame");
  QORIParmPublisher_var publisher = qor::PublisherAtWork();
  static const char* const names[] = {"X", "Y", "Z"};
  for (int element = 0; element < Elements; ++element) {
    auto* row = new QORDlgFrame(moreFrame, "coordLineFrame");
    row->SetCell({.row = element, .justification = QORDlgCell::Across});
    for (int axis = 0; axis < Axes; ++axis) {
      (new QORDlgLabel(row, names[axis]))->SetCell({.column = 2 * axis});
      QORICkeParamFrame_var parameter = command->GetCoordCkeParm(element, axis);
      QORCkeParamFrame* editor =
          parameter->BuildEditor(row, publisher, QORCkeWithSpinner | QORCkeNoLabel | QORCkeNoJournaling, names[axis]);
      editor->SetCell({.column = 2 * axis + 1, .justification = QORDlgCell::Across});
      lines[element].coordinates[axis] = editor->GetValueControl();
    }
    SetCoordinatesSensitivity(element);
  }
}

// ---- what is shown

void QORPanel3DAxisSystem::SetCoordinatesSensitivity(int element) {
  frames::TracedOperation traced;
  bool canType = command->GetElemType(element) == QORAxisSystemCoordinatesDirection;
  for (QORDlgControl* editor : lines[element].coordinates)
    if (editor) editor->SetSensitivity(canType ? Sensitive : Insensitive);
}

void QORPanel3DAxisSystem::ShowDefinition(int element, const QORUnicodeString& text, bool canReverse) {
  frames::TracedOperation traced;
  Line& line = lines[element];
  line.list->SetLine(text, 0, QORDlgSelectorList::Replace);
  if (line.reverse) {
    line.reverse->SetSensitivity(canReverse ? Sensitive : Insensitive);
    // It may still tell that former coordinates were reversed.
    if (command->GetElemType(element) != QORAxisSystemOppositeDirection) line.reverse->SetState(QORDlgCheckButton::Off);
  }
  SetCoordinatesSensitivity(element);
}

void QORPanel3DAxisSystem::SetDirectionSelectorLineToCoordinates(int element) {
  frames::TracedOperation traced;
  ShowDefinition(element, Text("Coordinates", "Coordinates"), true);
}

// A selected face, edge or vertex is told with the feature that it lies on.
static QORUnicodeString NameOf(const QORBaseUnknown_var& definition) {
  QORUnicodeString name = qor::AliasOf(definition);
  QORIMfBRep_var selection = definition;
  QORIAlias_var carrier = selection ? selection->GetSupport() : nullptr;
  return carrier ? carrier->GetAlias() + "\\" + name : name;
}

void QORPanel3DAxisSystem::SetDirectionName(int element, const QORBaseUnknown_var& definition) {
  frames::TracedOperation traced;
  ShowDefinition(element, definition ? NameOf(definition) : Text("NoSelection", "No selection"), bool(definition));
  lines[(element + 1) % Elements].list->SetSelect(0, 1);
}

void QORPanel3DAxisSystem::SetCurrentCheckButtonCheck(int axis) {
  frames::TracedOperation traced;
  lines[axis + 1].reverse->SetState(QORDlgCheckButton::On);
}

void QORPanel3DAxisSystem::SetCurrentCheckButtonCheck() {
  frames::TracedOperation traced;
  currentButton->SetState(QORDlgCheckButton::On);
}

void QORPanel3DAxisSystem::SetDirectLabel(int direct) {
  frames::TracedOperation traced;
  static const std::pair<const char*, const char*> texts[] = {
      {"Indirect", "Indirect"}, {"Direct", "Direct"}, {"NotOrthogonal", "Not orthogonal"}};
  if (!directLabel) return;
  bool isKnown = direct >= 0 && direct < 3;
  directLabel->SetTitle(isKnown ? Text(texts[direct].first, texts[direct].second) : QORUnicodeString());
}

// ---- what people do

// The command is told too: what can be picked depends on the current element.
void QORPanel3DAxisSystem::OnCurrentElemSelection(QORCommand*, QORNotification* notification, void* data) {
  frames::TracedOperation traced;
  current = NumberOf(data);
  for (int element = 0; element < Elements; ++element)
    if (element != current) lines[element].list->ClearSelect();
  command->CurrentElemAgentInitializeAcquisition();
  SendNotification(command, notification);
}

void QORPanel3DAxisSystem::OnDirectionCtxMenuActivation(QORCommand*, QORNotification*, void* data) {
  frames::TracedOperation traced;
  Line& line = lines[NumberOf(data)];
  line.list->SetSelect(0, 1);
  if (!line.menu->IsOpen()) return;

  const struct {
    const char *name, *key;
    int choice;
  } items[] = {{"Coordinates", "Coordinates", ByCoordinates}, {"No selection", "NoSelection", NoDefinition}};

  for (auto& item : items) {
    auto* entry = new QORDlgPushItem(line.menu, item.name);
    entry->SetTitle(Text(item.key, item.name));
    AddAnalyseNotificationCB(entry, entry->GetActivateNotification(),
                             &QORPanel3DAxisSystem::OnDirectionCtxMenuSelection, DataOf(item.choice));
  }
}

void QORPanel3DAxisSystem::OnDirectionCtxMenuSelection(QORCommand*, QORNotification*, void* choice) {
  frames::TracedOperation traced;
  command->UnsetDirection(current);
  if (NumberOf(choice) == ByCoordinates) {
    command->SetElemType(current, QORAxisSystemCoordinatesDirection);
    SetDirectionSelectorLineToCoordinates(current);
    command->CreateAndDisplayCoordPanel(current);
  } else {
    command->SetElemType(current, QORAxisSystemElementDirection);
    ShowDefinition(current, Text("NoSelection", "No selection"), false);
  }
}

void QORPanel3DAxisSystem::OnCurrentCheckButtonSelection(QORCommand*, QORNotification*, void*) {
  frames::TracedOperation traced;
  command->OnCurrentCheckButtonSelection(currentButton->IsOn());
}

void QORPanel3DAxisSystem::OnReverseCheckButtonSelection(QORCommand*, QORNotification*, void* data) {
  frames::TracedOperation traced;
  int axis = NumberOf(data);
  command->OnReverseCheckButtonSelection(axis, lines[axis + 1].reverse->IsOn());
}

void QORPanel3DAxisSystem::OnMoreButtonSelection(QORCommand*, QORNotification*, void*) {
  frames::TracedOperation traced;
  if (moreFrame && qor::TellFault(*moreFrame)) return;
  bool shows = !moreFrame || moreFrame->GetVisibility() != Shown;
  if (!moreFrame) BuildMoreFrame();
  moreButton->SetTitle(shows ? Text("Less", "Less") : Text("More", "More..."));
  moreFrame->SetVisibility(shows ? Shown : Hidden);
  moreFrame->SetCell({.row = 1, .justification = QORDlgCell::Whole});
}
