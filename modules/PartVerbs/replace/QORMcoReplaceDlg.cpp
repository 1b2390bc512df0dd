#include "PartVerbs/replace/QORMcoReplaceDlg.h"

#include "PartVerbs/replace/QORMcoReplaceFrame.h"
#include "panels/main_window.h"

QORMcoReplaceDlg::QORMcoReplaceDlg(QORCommand* father) : QORMcoCCPDlg(qor::MainWindow(), "ReplaceDlg_", 0x40C01) {
  SetFather(father);
}

void QORMcoReplaceDlg::Build(unsigned flags) {
  AddResourcePath("PartVerbs", "ReplaceDlg_");
  frame = new QORMcoReplaceFrame(this);
  frame->Build(flags | QORMcoReplaceFrame::StartsSensitive);
  frame->SetCell({0, 0, 1, 1, QORDlgCell::Across});
}
