#include "PartDesk/properties/QORMechanicalPage.h"

#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMmuFeatureAction.h"
#include "PartDesk/updates/QORPrtUpdateCom.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/shapes/Activity.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/QORHSO.h"
#include "features/QORIStructureAnalyse.h"
#include "panels/QORDlgLabel.h"

static constexpr int StretchedInRow = 122, AtCorner = 10;

static QORISpecObject_var LeafOf(const QORBaseUnknown_var& path) {
  return QORMMUIPathAnalyse(dynamic_cast<QORPathElement*>(path->GetImpl())).GetLeaf();
}

static int StateFor(bool on) { return on ? QORDlgStateButton::On : QORDlgStateButton::Off; }

// --- The page ---

QORMechanicalPage::QORMechanicalPage(QORDialog* parent) : QORDlgFrame(parent, "editor", 0x80000) {
  BuildActiveFrame();
  BuildImpactedFrame();
  Widgets frames{activeFrame, impactedFrame};
  SetHorizontalAttachment(10, NearSide, frames);
  SetHorizontalAttachment(20, FarSide, frames);
}

QORMechanicalPage::~QORMechanicalPage() { Highlight({}); }

// Icon, button and label of each state stand in a row.
void QORMechanicalPage::BuildActiveFrame() {
  activeFrame = new QORDlgFrame(this, "ActiveFrame", 1);
  const char* const icons[] = {"SuppressedIcon", "UpdatedIcon", "UnresolvedIcon"};
  for (int i = 0; i < 3; ++i) (new QORDlgLabel(activeFrame, icons[i]))->SetCell({2 * i, 0, 2, 1, StretchedInRow});
  suppressed = new QORDlgCheckButton(activeFrame, "SuppressedButton");
  updated = new QORDlgCheckButton(activeFrame, "UpdatedButton");
  unresolved = new QORDlgCheckButton(activeFrame, "UnresolvedButton");
  suppressed->SetCell({0, 1, 2, 2, StretchedInRow});
  updated->SetCell({2, 1, 2, 1, StretchedInRow});
  unresolved->SetCell({4, 1, 2, 1, StretchedInRow});
  (new QORDlgLabel(activeFrame, "Updated"))->SetCell({2, 2, 2, 1, StretchedInRow});
  (new QORDlgLabel(activeFrame, "Unresolved"))->SetCell({4, 2, 2, 1, StretchedInRow});
  updated->SetSensitivity(Insensitive);
  unresolved->SetSensitivity(Insensitive);
  AddAnalyseNotificationCB(suppressed, suppressed->GetModifyNotification(), &QORMechanicalPage::OnSuppressed);
}

void QORMechanicalPage::BuildImpactedFrame() {
  impactedFrame = new QORDlgFrame(this, "ImpactedFrame", 1);
  impactedFrame->SetVisibility(Hidden);
  impactedList = new QORDlgSelectorList(impactedFrame, "ImpactedList", 0x40000);
  impactedList->SetVisibleTextHeight(4);
  auto* message = new QORDlgLabel(impactedFrame, "SelectionMessage");
  auto* selected = new QORDlgRadioButton(impactedFrame, "SelectedFeatures");
  allFeatures = new QORDlgRadioButton(impactedFrame, "AllFeatures");
  int row = 0;
  for (QORDialog* widget : Widgets{impactedList, message, selected, allFeatures})
    widget->SetCell({row++, 0, 1, 1, AtCorner});
  AddAnalyseNotificationCB(impactedList, impactedList->GetSelectNotification(), &QORMechanicalPage::OnLine);
  AddAnalyseNotificationCB(allFeatures, allFeatures->GetModifyNotification(), &QORMechanicalPage::OnAllFeatures);
}

// --- What it shows ---

int QORMechanicalPage::SetPropertyValue(const Paths& features) {
  impacted.RemoveAll();
  Highlight({});
  impactedList->ClearLines();
  impactedFrame->SetVisibility(Hidden);
  bool isSingle = features.Size() == 1;
  activeFrame->SetSensitivity(isSingle ? Sensitive : Insensitive);
  if (isSingle) {
    QORISpecObject_var feature = LeafOf(features[1]);
    ShowActivity(feature);
    ShowUpdate(feature);
    QORIUpdateError_var errors = feature;
    unresolved->SetState(StateFor(errors && errors->GetUpdateError()));
  } else {
    for (QORDlgCheckButton* button : {suppressed, updated, unresolved}) button->SetState(QORDlgStateButton::Off);
  }
  shownActivity = GetActivity();
  return shownActivity;
}

void QORMechanicalPage::ShowActivity(const QORISpecObject_var& feature) {
  QORIMechanicalProperties_var activity = feature;
  suppressed->SetState(StateFor(activity && activity->IsInactive()));
  bool mayChange = activity && WhyNotSwitched(feature).empty();
  suppressed->SetSensitivity(mayChange ? Sensitive : Insensitive);
  if (mayChange) ListImpacted(feature);
}

void QORMechanicalPage::ShowUpdate(const QORISpecObject_var& feature) {
  updated->SetState(StateFor(feature && feature->IsUpToDate(nullptr) != 1));
}

// Those that would change with the feature.
void QORMechanicalPage::ListImpacted(const QORISpecObject_var& feature) {
  QORIStructureAnalyse_var structure = QORIShapeFeatureBody_var(feature) ? feature : nullptr;
  QORListValQORBaseUnknown_var candidates;
  if (structure) structure->AnalyseChildren(QORIShapeFeatureBody::ClassName(), candidates);
  for (const QORISpecObject_var candidate : candidates) {
    QORIMechanicalProperties_var activity = candidate;
    if (!activity || candidate == feature || bool(activity->IsInactive()) == bool(GetActivity())) continue;
    if (!WhyNotSwitched(candidate).empty()) continue;
    impacted.Append(qor::Take(QORMMUIServices(candidate).MakePathElement(nullptr)));
    impactedList->SetLine(candidate->GetName());
  }
}

// --- What the user chooses ---

void QORMechanicalPage::OnSuppressed(QORCommand*, QORNotification*, void*) {
  if (!impacted.Size()) return;
  allFeatures->SetState(QORDlgStateButton::On);
  SelectAll();
  impactedFrame->SetVisibility(Shown);
}

void QORMechanicalPage::OnAllFeatures(QORCommand*, QORNotification*, void*) { SelectAll(); }

void QORMechanicalPage::SelectAll() {
  std::vector<int> lines;
  if (allFeatures->IsOn())
    for (int line = 0; line < impactedList->GetLineCount(); ++line) lines.push_back(line);
  impactedList->SetSelect(lines.data(), int(lines.size()));
  Highlight(allFeatures->IsOn() ? impacted : Paths());
}

void QORMechanicalPage::OnLine(QORCommand*, QORNotification*, void*) {
  Paths chosen;
  for (int line : impactedList->GetSelectedLines()) chosen.Append(impacted[line + 1]);
  Highlight(chosen);
}

void QORMechanicalPage::Highlight(const Paths& chosen) {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  QORHSO* lit = editor ? editor->GetHSO() : nullptr;
  if (lit && (highlighted.Size() || chosen.Size())) {
    for (const QORBaseUnknown_var& path : highlighted) lit->RemoveElement(path, 0);
    for (const QORBaseUnknown_var& path : chosen) lit->AddElement(path, 0);
    lit->DispatchChange();
  }
  highlighted = chosen;
}

// --- What it changes ---

static void ChangeActivity(const QORListValQORBaseUnknown_var& paths, int active) {
  for (const QORBaseUnknown_var& path : paths) {
    QORISpecObject_var feature = LeafOf(path);
    QORIMechanicalProperties_var activity = feature;
    if (!activity || bool(activity->IsInactive()) != bool(active)) continue;
    constexpr int both = QORMmuFeatureAction::Perform | QORMmuFeatureAction::Record;
    QORMmuFeatureAction action(feature);
    active ? action.Activate(both) : action.Inactivate(both);
    propertyTrace(active ? "ON ACTIVE " : "ON INACTIVE ", feature);
  }
}

void QORMechanicalPage::CommitModification(const Paths& features) {
  if (features.Size() != 1 || GetActivity() == shownActivity) return;
  ChangeActivity(features, GetActivity());
  ChangeActivity(highlighted, GetActivity());
  shownActivity = GetActivity();
  UpdatePart(LeafOf(features[1]));
}

void QORMechanicalPage::UpdatePart(const QORISpecObject_var& feature) {
  QORIPrtPart_var activePart(QORMMUIServices::UIActiveObject());
  new QORPrtUpdateCom(nullptr, 1, 0, bool(activePart), QORPrtUpdateCom::RunsAtOnce);  // it deletes itself
  ShowUpdate(feature);
}
