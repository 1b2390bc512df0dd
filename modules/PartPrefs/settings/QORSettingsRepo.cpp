#include "PartPrefs/settings/QORSettingsRepo.h"

QOR_REGISTER(QORSettingsRepo, Implementation, "RidadudovaZavuzazUI")

void QORSettingsRepo::Rep::RefreshFrame() {
  if (daemon) daemon->RefreshFrame();
}

void QORSettingsRepo::Rep::writeBack() {
  if (daemon) daemon->writeBack();
}

QORSettingsRepo::QORSettingsRepo(const char* repositoryName)
    : repository(QORSettingRepository::GetRepository(repositoryName)) {}

void QORSettingsRepo::InitField(const QORUnicodeString& key, Rep& field, const Rep& initial) {
  fields[key] = &field;
  field.setName(key);
  field.copy(initial);
  field.RefreshFrame();
  field.read(repository);
}

QORSettingsRepo::Rep* QORSettingsRepo::Look(const QORUnicodeString& key) const {
  auto found = fields.find(key);
  return found == fields.end() ? nullptr : found->second;
}

void QORSettingsRepo::Write() {
  for (auto& [key, field] : fields) field->write(repository);
}

void QORSettingsRepo::Commit() {
  for (auto& [key, field] : fields) field->writeBack();
  Write();
}

void QORSettingsRepo::Rollback() {
  repository->Rollback();
  for (auto& [key, field] : fields) field->read(repository);
}

void QORSettingsRepo::Save() {
  Write();
  repository->SaveRepository();
}

void QORSettingsRepo::ResetDaemon() {
  for (auto& [key, field] : fields) field->ResetDaemon();
}
