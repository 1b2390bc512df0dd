#include "PartDesk/editing/QORMMUIIsolateDlg.h"

#include "panels/QORDlgCheckButton.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

QORMMUIIsolateDlg::QORMMUIIsolateDlg() : QORFrmDialog(qor::MainWindow(), "IsolateDlg_", 0x40C01) {
  constexpr QORDlgCell only{0, 0, 1, 1, QORDlgCell::Whole};
  if (QORMsgCatalog().LoadMsgCatalog("PartDesk")) AddResourcePath("PartDesk", "IsolateDlg_");
  auto* frame = new QORDlgFrame(this, "IsolateFrame_", 0x80001);
  frame->SetCell(only);
  check = new QORDlgCheckButton(frame, "CheckDelete_");
  check->SetCell(only);
}
