#include "PartDesk/updates/QORUpdateUI.h"

#include "PartDesk/services/QORMMUINotify.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/updates/QORMMUILinkStatusPanel.h"
#include "PartFacets/interfaces/QORIMfSynchroFailureReport.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfSynchroFailureReportMng.h"
#include "system/catalogs.h"

QOR_REGISTER(QORUpdateUI, Implementation, "RidadudovaZavuzazUI", "QORNull")

int QORUpdateUI::AddError(QORError* error) {
  auto* failure = dynamic_cast<QORMfErrUpdate*>(error);
  return failure ? errors.AddError(failure->GetAssociatedFeature()) : 0;
}

HRESULT QORUpdateUI::UpdateLinks() {
  HRESULT result = S_OK;
  for (int i = 1; synchronises == 1 && i <= objects.Size(); ++i) {
    QORIMechanicalImport_var import = objects[i];
    QORError* error = qor::Guard([&] {
      if (import) import->SynchronizeResult();
    });
    if (!error) continue;
    result = E_FAIL;
    Keep(objects[i], error->GetNLSMessage());
    Flush(error);
    if (stops == 1) break;
  }
  return result;
}

void QORUpdateUI::Keep(const QORBaseUnknown_var& import, const QORUnicodeString& message) {
  if (errorMode == Messages) messages.Append(message);
  if (errorMode != PartReports) return;
  QORIPrtPart_var part = QORMMUIServices(import).Part();
  QORIMfSynchroFailureReportMng_var report = part;
  if (!report) return;
  report->AddFailure(import, message);
  failedParts.AppendOnce(part);
}

HRESULT QORUpdateUI::Report() {
  HRESULT result = E_FAIL;
  QORUnicodeString title;
  if (synchronises == 1)
    title = QORMsgCatalog::BuildMessage("QORPrtDefaultHeader", "QORPrtDefaultHeader.UpdateLink.Title");
  for (auto& message : messages) {
    result = S_OK;
    new QORMMUINotify(message, title, QORDlgNotify::Error);
  }
  int failures = 0;
  for (QORIMfSynchroFailureReport_var report : failedParts) {
    int count = 0;
    if (report && report->GetNumberOfFailures(count) == S_OK) failures += count;
  }
  if (!failures) return result;
  auto* panel = new QORMMUILinkStatusPanel;
  panel->Build();
  panel->AddObjects(failedParts);
  return S_OK;
}
