#include "BondDesk/agents/QORFeatureImportAgent.h"

#include "BondDesk/agents/context_paths.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfGeometryAccess.h"
#include "geometry/QORBody.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

QOR_REGISTER(QORFeatureImportAgent, Implementation, "RidadudovaZavuzazUI")

namespace {
enum ImportStatus { Unchecked = -1, Possible = 0, OtherError = 1, OutOfContext = 10 };

const struct {
  const char* error;
  int status;
} refusals[] = {{QORMfErrImportCreation::ClassName(), 2},
                {QORMfErrSelfDescendingImport::ClassName(), 3},
                {QORMfErrSelfExternalizeImport::ClassName(), 4}};

QORUnicodeString AcquisitionText(const std::string& key) {
  return QORMsgCatalog::BuildMessage("QORMmuAcquisition", ("QORMmuAcquisition.QORFeatureAgent." + key).c_str());
}

int StatusOf(const QORError& error) {
  for (const auto& refusal : refusals)
    if (error.IsAKindOf(refusal.error)) return refusal.status;
  return OtherError;
}
}  // namespace

bool QORFeatureImportAgent::IsAdmitted(QORPathElement* path) {
  int status = Unchecked;
  if (!IsAnElementInQORProductContext(path, contextTransformation, status)) return true;
  inContext = 1;
  if (status == Possible) return true;
  errorCode = NotImported;
  return false;
}

bool QORFeatureImportAgent::IsAnElementInQORProductContext(QORPathElement* path, QORMathTransformation& transformation,
                                                           int& status) {
  transformation = QORMathTransformation();
  statusText = "";
  status = Unchecked;
  contextLevel = 0;
  if (IsAnElementInCurrentPart(path)) return false;
  if (!IsValidElemForCtx(activePath, path, contextLevel)) {
    status = OutOfContext;
    statusText = AcquisitionText("OutOfContext");
    return true;
  }
  QORPathElement_var seen = SeenFromContext(path);
  QORError* error = qor::Guard([&] {
    if (importFactory->CheckSelection(seen, activePath) >= 0) status = Possible;
  });
  if (error) {
    status = StatusOf(*error);
    statusText = error->GetNLSMessage();
    Flush(error);
  }
  transformation = importFactory->ComputePositioningMatrix(path, activePath);
  return true;
}

QORPathElement_var QORFeatureImportAgent::SeenFromContext(const QORPathElement_var& path) const {
  QORPathElement_var translated = qor::Take(new QORPathElement);
  bool done =
      contextLevel >= 1 && TranslatePathFromInstanceToRefCtx(activePath, path, contextLevel, translated) == S_OK;
  return done ? translated : path;
}

QORPathElement_var QORFeatureImportAgent::Bring(const QORPathElement_var& path, int position,
                                                QORBaseUnknown_var& element) {
  if (!inContext) return path;
  element = nullptr;
  if (datumFactory) {
    QORError* error = qor::Guard([&] {
      if (QORISpecObject_var copy = datumFactory->ImportSelection(activePath, path))
        element = ChooseElement(copy, position);
    });
    if (error) {
      statusText = error->GetNLSMessage();
      Flush(error);
      ShowImportError();
    }
  }
  if (element) return PathSubstitution(path, element);
  errorCode = NotImported;
  return nullptr;
}

// What of the copy answers the type that the pick answered.
QORBaseUnknown_var QORFeatureImportAgent::ChooseElement(const QORISpecObject_var& copy, int position) const {
  QORString type = GetElementType(position);
  if (type.IsNull() || Answer(copy, type)) return copy;
  if (agentFlags & TryAllTypes)
    for (int other = 1; !GetElementType(other).IsNull(); ++other)
      if (Answer(copy, GetElementType(other))) return copy;
  QORIGeometricalElement_var result = copy;
  QORBody_var body = result ? result->GetBodyResult() : nullptr;
  QORIMfGeometryAccess_var geometry = copy;
  if (!body || !geometry) return copy;
  short dimension = QORMfTopoServices::GetLowDimension(body);
  QORListValQORBaseUnknown_var selections;
  geometry->GetBReps(selections);
  for (const QORIBRepAccess_var selection : selections)
    if (selection && selection->GetLowDimension() == dimension) return selection;
  return copy;
}

void QORFeatureImportAgent::ShowImportError() {
  if (!qor::MainWindow() || statusText.IsEmpty()) return;
  qor::ShowBox(GetName() + "_ErrorMessage", 0x10100000, statusText, AcquisitionText("Title"), this);
}

// An import becomes a feature for the pick like any other element.
QORPathElement* QORFeatureImportAgent::ExtraProcessPath(QORPathElement* path, int, const QORBaseUnknown_var& element) {
  return Featurized(path, element);
}

// ---- for libraries that cannot link this one

extern "C" QORPathElementAgent* NewQORFeatureImportAgent(const char* name) {
  return new QORFeatureImportAgent(name, nullptr, 0, MfFunctionalFeaturization | MfTemporaryBody, nullptr, 0);
}
