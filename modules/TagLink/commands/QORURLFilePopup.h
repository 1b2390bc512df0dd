#pragma once
// Lets the user choose a file to link to. It opens in the folder where it was last closed.
#include "TagLink/commands/QORURLInteractor.h"
#include "panels/QORDlgFile.h"

class QORURLFilePopup : public QORDlgFile {
 public:
  explicit QORURLFilePopup(QORDialog* parent);
  ~QORURLFilePopup() override;

  QORURLInteractor GetOkInteractor() { return {this, GetOKNotification()}; }

  QORURLInteractor GetCancelInteractor() { return {this, GetCancelNotification()}; }
};
