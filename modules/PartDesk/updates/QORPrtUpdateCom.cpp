#include "PartDesk/updates/QORPrtUpdateCom.h"

#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/updating.h"
#include "PartDesk/updates/QORMMUILinkStatusPanel.h"
#include "PartDesk/updates/QORMmuProgressDlg.h"
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "commands/agents/selection_request.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/workshops/QORIUIActivate.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "panels/main_window.h"
#include "system/catalogs.h"
#include "system/settings.h"

QOR_COMMAND(QORPrtUpdateCom, QORString*)

// --- What to update ---

QORPrtUpdateCom::QORPrtUpdateCom(QORString* argument) : QORCommand(nullptr, "QORPrtUpdateCom", RunsAtOnce) {
  static QORString partUpdate = "PartUpdate";  // for the next click on the header, whoever changed its argument
  if (QORCommandHeader* header = QORCommandHeader::GetHeaderFromList("UpdateHeader")) header->SetArgument(&partUpdate);
  FindSelector();
  QORString mode = argument ? *argument : QORString("");
  ChooseFeature(mode);
  if (!(mode == "PartUpdate")) {
    UpdateCom(QORMMUpdateSettings::GetUpdateSettings());
    return;
  }
  _ProgressDlg = new QORMmuProgressDlg;
  _ProgressDlg->Build();
  _ProgressDlg->Init(_FeatureToUpdate, QORI3DGeometricalElement::ClassName());
  RequestStatusChange(1);
}

QORPrtUpdateCom::QORPrtUpdateCom(QORISpecObject_var feature, int automaticUpdate, int showErrorNotify,
                                 int refreshVisuModel, QORCommandMode mode)
    : QORCommand(nullptr, "QORPrtUpdateCom", mode),
      _FeatureToUpdate(feature),
      _GivenFeature(feature),
      _ShowErrorNotify(showErrorNotify),
      _RefreshVisuModel(refreshVisuModel) {
  FindSelector();
  QORMMUpdateSettings* settings = QORMMUpdateSettings::GetUpdateSettings();
  if (automaticUpdate == 1 && settings->GetAutomaticUpdate() == 1) _FeatureToUpdate = _UIActiveObject;
  if (mode == RunsAtOnce) UpdateCom(settings);
}

QORPrtUpdateCom::~QORPrtUpdateCom() {
  if (_ProgressDlg) _ProgressDlg->RequestDelayedDestruction();
}

void QORPrtUpdateCom::FindSelector() {
  _UIActiveObject = QORBaseUnknown_var(QORMMUIServices::UIActiveObject());
  SetFather(QORPrtUpdateCommandSelector::GetTopCommandSelector());
  if (QORPrtUpdateCommandSelector::HasPanelFor(_UIActiveObject)) _Selector = QORPrtUpdateCommandSelector::GetCurrent();
}

// What is worked in above the object that the user works in.
static QORBaseUnknown_var FindFormerUIActive() {
  QORPathElement path = QORMMUIServices::UIActivePath();
  if (path.Size()) {
    path.InitToLeafElement();
    path.NextFatherElement();
    path.RemoveElement();
  }
  return qor::Take(path.Search(QORIUIActivate::ClassId()));
}

void QORPrtUpdateCom::ChooseFeature(const QORString& mode) {
  bool isAutomatic = QORMMUpdateSettings::GetUpdateSettings()->GetAutomaticUpdate() == 1;
  if (mode == "PartUpdate" || (mode == "AutoUpdate" && isAutomatic)) _FeatureToUpdate = _UIActiveObject;
  if (mode == "FeatureUpdate") {
    _FeatureToUpdate = QORMMUICSOAnalyse::CSOSearch(QORISpecObject::ClassId());
    if (!_FeatureToUpdate)
      qor::RequestSelection("UpdateCSOHeader", QORMsgCatalog::BuildMessage("PartDesk", "Update.NothingSelected"),
                            QORISpecObject::ClassName());
  }
  if (mode == "UpdatePrevUI" && isAutomatic)
    if (QORISpecObject_var former = FindFormerUIActive()) {
      _UIActiveObject = former;
      _FeatureToUpdate = former;
    }
}

// --- The run ---

int QORPrtUpdateCom::Activate(QORCommand*, QORNotification*) {
  UpdateCom(QORMMUpdateSettings::GetUpdateSettings());
  return 0;
}

void QORPrtUpdateCom::ErrorManagementAction() {
  QORApplicationFrame::GetFrame()->SetBusyCursor();
  if (_FeatureToUpdate) _FeatureToUpdate->Update(nullptr);
}

QORListValQORISpecObject_var QORPrtUpdateCom::GetUpdatedParts() { return {qor::PartOf(_FeatureToUpdate)}; }

void QORPrtUpdateCom::UpdateCom(QORMMUpdateSettings* settings) {
  RequestDelayedDestruction();
  if (!_FeatureToUpdate || _FeatureToUpdate->IsUpToDate(nullptr)) return;
  QORFrmEditor* editor = QORMMUIServices::Editor();
  int transaction = editor ? editor->GetNoEngine()->NewTransaction(0) : 0;
  QORError* error = Update(settings->GetProcessUpdate() != 0);
  // One that failed is no step to take again: people mend what is wrong and go on.
  if (_FeatureToUpdate->IsUpToDate(nullptr)) LogUpdate(_FeatureToUpdate, _UIActiveObject);
  UpdateVisuArbre();
  if (error || _RefreshVisuModel) UpdateVisuModel();
  Flush(error);
  QORMMUILinkStatusPanel::ShowFailuresOf(GetUpdatedParts());
  if (transaction) editor->GetNoEngine()->CommitTransaction(transaction, transaction);
}

void QORPrtUpdateCom::UpdateVisuModel() { updateTrace("QORPrtUpdateCom::UpdateVisuModel"); }

void QORPrtUpdateCom::UpdateVisuArbre() { updateTrace("QORPrtUpdateCom::UpdateVisuArbre"); }

// --- Errors ---
//
// An update stops at what fails, unless people wish it to go on. Then each pass switches off one more of the solids
// that failed, until the rest of the part is built or nothing is left to switch off. In the end all of them are active
// again, and the panel lists what failed.

static QORUnicodeString TextOfUpdate(const char* key) { return QORMsgCatalog::BuildMessage("QORPrtUpdatePanErr", key); }

static void ShowError(const char* name, const QORUnicodeString& text, const char* title) {
  qor::ShowBox(name, 0x10000600, text, TextOfUpdate(title));
}

// The last solid among the failed features that is still active: without it the update may get further.
static QORISpecObject_var DeactivateOne(const QORListValQORISpecObject_var& failed) {
  for (int i = failed.Size(); i > 0; --i) {
    QORIMf3DBehavior_var behavior = failed[i];
    QORIMechanicalProperties_var activity = failed[i];
    if (!behavior || behavior->IsASolid() != S_OK || !activity || activity->IsInactive()) continue;
    QORIUpdateError_var errors = failed[i];
    QORMfErrUpdate* reason = errors ? errors->GetUpdateError() : nullptr;
    if (reason) reason->AddRef();
    activity->InActivate();
    if (reason) KeptErrors::Store(reason, failed[i]);  // people read it, as the shape is off for this update only
    return failed[i];
  }
  return nullptr;
}

QORError* QORPrtUpdateCom::Update(bool goesOn) {
  LinkFailures failures;
  for (int pass = 1;; ++pass) {
    QORError* error = qor::Guard([&] { ErrorManagementAction(); });
    failures.Note(GetUpdatedParts());
    auto* updateError = dynamic_cast<QORMfErrUpdate*>(error);
    if (updateError && TakeFailure(updateError, goesOn) == TryWithout) {
      Flush(error);
      continue;
    }
    if (!error && _ListInactive.Size()) {
      ShowFailures(_ListInactive);
    } else if (error && !updateError) {
      QORPrtUpdateCommandSelector::EndFor(_FeatureToUpdate);
      const bool isRefusal = dynamic_cast<QORInputError*>(error);  // of what people asked for
      ShowError("Internal_Error", error->GetNLSMessage(), isRefusal ? "UpdateErrorTitle" : "InternalErrorTitle");
    }
    EndPasses();
    failures.Restore();
    if (pass == 1) return error;
    Flush(error);
    return nullptr;
  }
}

QORPrtUpdateCom::AfterFailure QORPrtUpdateCom::TakeFailure(QORMfErrUpdate* error, bool goesOn) {
  _UpdateUI->AddError(error);
  QORListValQORISpecObject_var failed;
  QORPrtUpdateErrorList(error).BuildList(failed);
  if (!_Selector) {
    QORIUpdateError_var errors = _GivenFeature;
    QORMfErrUpdate* own = errors ? errors->GetUpdateError() : nullptr;
    if (own && _ShowErrorNotify == 1) {
      ShowError("Update_Error", qor::AliasOf(_GivenFeature) + ": " + own->GetDiagnostic(), "UpdateErrorTitle");
      return Stop;
    }
    _Selector = QORPrtUpdateCommandSelector::GetCurrent();  // that of another document, perhaps
    if (!_Selector) _Selector = new QORPrtUpdateCommandSelector;
  }
  if (QORISpecObject_var inactive = goesOn ? DeactivateOne(failed) : nullptr) {
    _ListInactive.Append(inactive);
    return TryWithout;
  }
  ShowFailures(failed);
  return Stop;
}

void QORPrtUpdateCom::ShowFailures(const QORListValQORISpecObject_var& failed) {
  if (_Selector) _Selector->InitWith(_FeatureToUpdate, failed, _UpdateUI);
}

void QORPrtUpdateCom::EndPasses() {
  bool isHealthy = !_ListInactive.Size();
  for (QORIMechanicalProperties_var activity : std::exchange(_ListInactive, {})) activity->Activate();
  if (!isHealthy || !_FeatureToUpdate || !_FeatureToUpdate->IsUpToDate(nullptr)) return;
  QORISpecObject_var part = qor::PartOf(_FeatureToUpdate);
  bool isWhole = !part || part->IsUpToDate(nullptr);  // else something beside this feature may have failed
  QORPrtUpdateCommandSelector::EndFor(isWhole ? _FeatureToUpdate : nullptr);
}

static void ListErrors(QORMfErrUpdate* error, QORListValQORISpecObject_var& features,
                       std::vector<QORMfErrUpdate*>& above) {
  if (std::ranges::count(above, error)) return;  // errors may name one another
  above.push_back(error);
  features.Append(error->GetAssociatedFeature());
  for (auto& cause : error->GetSickFeatures()) {
    QORIUpdateError_var errors = cause;
    QORMfErrUpdate* own = errors && cause != error->GetAssociatedFeature() ? errors->GetUpdateError() : nullptr;
    if (own) ListErrors(own, features, above);
  }
  above.pop_back();
}

int QORPrtUpdateErrorList::BuildList(QORListValQORISpecObject_var& features) const {
  features.RemoveAll();
  std::vector<QORMfErrUpdate*> above;
  if (auto* failure = dynamic_cast<QORMfErrUpdate*>(static_cast<QORError*>(error)))
    ListErrors(failure, features, above);
  return 0;
}
