#pragma once
// The header of the update command: available while the part that is edited needs an update.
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

  QORBaseUnknown_var feature;
};
