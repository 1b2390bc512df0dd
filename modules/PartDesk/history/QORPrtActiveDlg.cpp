// Switches the selected features on or off. When that concerns others that are built on them, a dialog lists those and
// offers to switch them too; else it is done at once.
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/QORMMUINotify.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMmuFeatureAction.h"
#include "PartDesk/updates/QORMMUIForHL.h"
#include "PartDesk/updates/QORPrtUpdateCom.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/shapes/Activity.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "features/QORIStructureAnalyse.h"
#include "panels/DialogCommand.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgSelectorList.h"
#include "panels/QORFrmDialog.h"
#include "panels/main_window.h"
#include "system/catalogs.h"
#include "system/errors.h"

class QORPrtActiveDlg : public qor::DialogCommand {
 public:
  // "Active" or "Inactive"; without it the selected features change to what the first of them is not.
  explicit QORPrtActiveDlg(QORString* argument)
      : DialogCommand("QORPrtActiveDlg", QORCommandExclusive), mode(argument ? *argument : QORString()) {}

 protected:
  QORDlgDialog* Build() override;
  bool Commit() override;

  void Refuse() override { uiTrace("QORPrtActiveDlg::PushCancel"); }

 private:
  bool Activates() const { return mode == "Active"; }

  void BuildWorkList();
  void BuildImpactList();
  QORDlgDialog* BuildDialog();
  QORDlgSelectorList* AddList(QORDlgFrame* frame, const char* name, const QORListValQORBaseUnknown_var& features);
  void ChangeSelectionCB(QORCommand*, QORNotification*, void*);
  void ChangeActive(const QORListValQORBaseUnknown_var& features);
  void Update();

  QORString mode;
  QORListValQORBaseUnknown_var work, impacted;
  QORMMUIForHL workHighlight, impactHighlight;
  QORDlgSelectorList* impactedList = nullptr;
  QORDlgCheckButton* withImpacted = nullptr;
};
QOR_COMMAND(QORPrtActiveDlg, QORString*)

static QORUnicodeString TextOfActivity(const char* key) { return QORMsgCatalog::BuildMessage("QORPrtActiveDlg", key); }

static void ShowErrorOf(const std::function<void()>& work) {
  QORError* error = qor::Guard(work);
  if (error) new QORMMUINotify(error);
  Flush(error);
}

QORDlgDialog* QORPrtActiveDlg::Build() {
  BuildWorkList();
  if (!work.Size()) return nullptr;
  BuildImpactList();
  if (impacted.Size()) return BuildDialog();
  ChangeActive(work);
  Update();
  return nullptr;
}

// --- Which features change ---

void QORPrtActiveDlg::BuildWorkList() {
  uiTrace("QORPrtActiveDlg::BuildWorkList");
  QORListValQORBaseUnknown_var selected;
  QORMMUICSOAnalyse::CSOSearch(selected, QORIMechanicalProperties::ClassId());
  for (auto& feature : selected)
    if (WhyNotSwitched(feature).empty()) work.Append(feature);
  if (mode.IsNull()) mode = work.Size() && qor::IsInactive(work[1]) ? "Active" : "Inactive";
  if (work.Size()) return;
  qor::ShowBox("WarningPanel", 0x100200, TextOfActivity(Activates() ? "WarningMessageActivate" : "WarningMessage"),
               TextOfActivity(Activates() ? "WarningTitleActivate" : "WarningTitle"));
}

// Whether the names of the faces and edges that the shape was made on tell of these features.
static bool IsNamedBy(const QORISpecObject_var& shape, const QORListValQORBaseUnknown_var& features) {
  return std::ranges::any_of(qor::DescendantsOf(shape, QORIMfBRep::ClassName()), [&](const QORIMfBRep_var& selection) {
    QORListValQORISpecObject_var makers;
    Flush(qor::Guard([&] { makers = selection->GetNecessaryFeatures(); }));
    return std::ranges::any_of(makers, [&](const QORISpecObject_var& maker) {
      return std::ranges::any_of(features, [&](const auto& feature) { return qor::IsWithin(maker, feature); });
    });
  });
}

// Shapes that went off with these come back with them. Where a web was, an edge is whole again: nobody can tell any
// more that one of its pieces was rounded.
static QORListValQORBaseUnknown_var ListOffBehind(const QORListValQORBaseUnknown_var& features) {
  QORListValQORBaseUnknown_var off = features;
  for (const QORIShapeFeatureBody_var feature : features)
    for (QORIShapeFeatureBody_var shape = feature; shape; shape = shape->GetNextShape())
      if (qor::IsInactive(shape) && !off.Locate(shape) && IsNamedBy(shape, off)) off.Append(shape);
  return off;
}

void QORPrtActiveDlg::BuildImpactList() {
  uiTrace("QORPrtActiveDlg::BuildImpactList");
  ShowErrorOf([&] {
    if (Activates()) impacted = ListOffBehind(work);
    for (auto& feature : work) {
      if (!QORIShapeFeatureBody_var(feature)) continue;
      QORError* error = qor::Guard([&] {
        if (QORIStructureAnalyse_var structure = feature)
          structure->AnalyseChildren(QORIShapeFeatureBody::ClassName(), impacted);
      });
      if (!error) continue;
      impacted.RemoveAll();
      new QORMMUINotify(error);
      Flush(error);
    }
    impacted.RemoveDuplicates();
    impacted.Remove(work);
    QORListValQORBaseUnknown_var changing;
    for (auto& feature : impacted)
      if (qor::IsInactive(feature) == Activates() && WhyNotSwitched(feature).empty()) changing.Append(feature);
    impacted = changing;
  });
}

// --- The dialog ---

static void SelectAll(QORDlgLines& list) {
  std::vector<int> lines;
  for (int line = 0; line < list.GetLineCount(); ++line) lines.push_back(line);
  list.SetSelect(lines.data(), int(lines.size()));
}

QORDlgDialog* QORPrtActiveDlg::BuildDialog() {
  uiTrace("QORPrtActiveDlg::BuildDialog");
  bool deactivates = mode == "Inactive";
  auto* dialog = new QORFrmDialog(qor::MainWindow(), "Active", 0x1040c01);
  dialog->AddResourcePath("QORPrtActiveDlg", "");
  dialog->SetTitle(TextOfActivity(deactivates ? "Title1" : "Title2"));
  auto* inactiveFrame = new QORDlgFrame(dialog, "InactiveFrame", 1);
  auto* impactedFrame = new QORDlgFrame(dialog, "ImpactedFrame", 1);
  inactiveFrame->SetCell({0, 0, 1, 1, QORDlgCell::Whole});
  impactedFrame->SetCell({1, 0, 1, 1, QORDlgCell::Whole});

  QORDlgSelectorList* workLines = AddList(inactiveFrame, "DeletedFeatures", work);
  SelectAll(*workLines);
  workHighlight.Highlight(work, nullptr);

  impactedList = AddList(impactedFrame, "ImpactedFeatures", impacted);
  withImpacted = new QORDlgCheckButton(impactedFrame, deactivates ? "ImpactCheck1" : "ImpactCheck2");
  withImpacted->SetCell({1, 0, 1, 1});
  AddAnalyseNotificationCB(withImpacted, withImpacted->GetModifyNotification(), &QORPrtActiveDlg::ChangeSelectionCB);
  withImpacted->SetState(QORDlgStateButton::On, 1);
  return dialog;
}

QORDlgSelectorList* QORPrtActiveDlg::AddList(QORDlgFrame* frame, const char* name,
                                             const QORListValQORBaseUnknown_var& features) {
  auto* list = new QORDlgSelectorList(frame, name, 0x40010);
  for (const QORBaseUnknown_var& feature : features) list->SetLine(qor::AliasOf(feature));
  list->SetVisibleTextHeight(std::min(features.Size(), 6));
  list->SetCell({0, 0, 1, 1, QORDlgCell::Whole});
  return list;
}

void QORPrtActiveDlg::ChangeSelectionCB(QORCommand*, QORNotification*, void*) {
  uiTrace("QORPrtActiveDlg::ChangeSelectionCB");
  if (!withImpacted->IsOn()) {
    impactedList->ClearSelect();
    impactHighlight.Unlight();
    return;
  }
  SelectAll(*impactedList);
  impactHighlight.Highlight(impacted, nullptr);
}

bool QORPrtActiveDlg::Commit() {
  uiTrace("QORPrtActiveDlg::PushOK");
  ChangeActive(work);
  if (withImpacted->IsOn()) ChangeActive(impacted);
  Update();
  return true;
}

// --- The change ---

// A solid that comes back behind the feature where work goes on becomes that feature: the user goes on from it.
static void GoOnFrom(const QORBaseUnknown_var& feature) {
  QORIMf3DBehavior_var behavior = feature;
  QORIShapeFeatureBody_var shape = feature;
  if (!behavior || behavior->IsASolid() != S_OK || !shape) return;
  QORISpecObject_var current = QORMMUIServices(feature).CurrentFeature();
  if (current && shape->ListPreviousShapeFeatures().Locate(current))
    QORMmuFeatureAction(feature).DefineInWorkObject(QORMmuFeatureAction::Perform | QORMmuFeatureAction::Record);
}

void QORPrtActiveDlg::ChangeActive(const QORListValQORBaseUnknown_var& features) {
  uiTrace("QORPrtActiveDlg::ChangeActive");
  constexpr int both = QORMmuFeatureAction::Perform | QORMmuFeatureAction::Record;
  ShowErrorOf([&] {
    for (auto& feature : features) {
      QORMmuFeatureAction action(feature);
      Activates() ? action.Activate(both) : action.Inactivate(both);
    }
    if (Activates() && features.Size() == 1) GoOnFrom(features[1]);
  });
}

void QORPrtActiveDlg::Update() {
  uiTrace("QORPrtActiveDlg::Update");
  bool inPart = !!QORIPrtPart_var(QORBaseUnknown_var(QORMMUIServices::UIActiveObject()));
  new QORPrtUpdateCom(nullptr, 1, 0, inPart, QORPrtUpdateCom::RunsAtOnce);
}
