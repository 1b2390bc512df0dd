#include "PartKernel/clipboard/QORMfCCP.h"

#include "features/QORIContainer.h"

QOR_REGISTER(QORMfCCP, DataExtension, "RidadudovaZavuzaz", "MechanicalFeature")
QOR_ANSWERS(QORMfCCP, QORICutAndPastable)

QORIPrtContCCPManagement_var PasteManagementOf(const QORISpecObject_var& feature) {
  QORIContainer_var container = feature->GetFeatContainer();
  return container && !QORSpecIsClipSource(container) ? QORBaseUnknown_var(container) : nullptr;
}

int QORMfCCP::Update(QORBaseUnknown_Associations& associations, QORFormat* format,
                     QORListValQORBaseUnknown_var* targets) {
  QORISpecObject_var feature = GetImpl();
  QORIPrtContCCPManagement_var pastes = PasteManagementOf(feature);
  if (pastes) pastes->AddFeatureToDestroyOnIncident(feature);
  int result = ObjectCCP_SPEC::Update(associations, format, targets);
  if (pastes) pastes->AddFeatureToCleanAfterPaste(feature);
  return result;
}
