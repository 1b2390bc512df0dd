#include "TagLink/commands/QORURLFilePopup.h"

#include "system/settings.h"

static constexpr const char *Repository = "URL_SETTING", *Folder = "CurrentDirectory";

QORURLFilePopup::QORURLFilePopup(QORDialog* parent) : QORDlgFile(parent, "filePopup") {
  AddResourcePath("QORURLFilePopup", "QORURLFilePopup");
  AddFilter("All Files (*.*)", "*.*");
  SetFilterPattern("*");
  QORUnicodeString folder;
  if (QORSettingRepository::GetRepository(Repository)->ReadSetting(Folder, &folder)) SetDirectory(folder);
}

QORURLFilePopup::~QORURLFilePopup() {
  auto* settings = QORSettingRepository::GetRepository(Repository);
  QORUnicodeString folder = GetDirectory();
  settings->WriteSetting(Folder, &folder);
  settings->SaveRepository();
}
