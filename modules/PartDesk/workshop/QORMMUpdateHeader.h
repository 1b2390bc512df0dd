#pragma once
// The header of the update command: available while the part that is edited needs an update. It hears of that by
// events, and looks once more when no input waits: other windows and documents change what the part depends on.
#include "commands/headers/IdleQuestion.h"
#include "commands/headers/QORCommandHeader.h"

class QORMMUpdateHeader : public QORCommandHeader {
  QOR_CLASS(QORMMUpdateHeader, QORCommandHeader)

  using QORCommandHeader::QORCommandHeader;
  QORMMUpdateHeader(const QORMMUpdateHeader&) = delete;
  ~QORMMUpdateHeader() override;

  static QORMMUpdateHeader* GetUpdateHeader();  // that of the frame; null when there is none

  void SetFeature(const QORBaseUnknown_var& given);  // follows it from now on; nothing for null

  const QORBaseUnknown_var& GetFeature() const { return feature; }

 private:
  void Refresh(const char*, void*, QORNotification*, void*, long);
  void LookAgain();

  QORBaseUnknown_var feature;
  qor::IdleQuestion question{[this] { LookAgain(); }};
};
