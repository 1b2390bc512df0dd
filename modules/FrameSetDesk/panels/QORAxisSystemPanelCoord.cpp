#include "FrameSetDesk/panels/QORAxisSystemPanelCoord.h"

#include "FrameSetDesk/trace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "knowledge/QORIParmPublisher.h"
#include "panels/QORCkeParamFrame.h"
#include "panels/QORDlgLabel.h"

QORAxisSystemPanelCoord::QORAxisSystemPanelCoord(QORDialog* parent, const QORString& name)
    : QORFrmDialog(parent, name, 0x00200500) {
  AddAnalyseNotificationCB(this, GetOKNotification(), &QORAxisSystemPanelCoord::PushOK);
  AddAnalyseNotificationCB(this, GetWindowCloseNotification(), &QORAxisSystemPanelCoord::PushClose);
}

const char* QORAxisSystemPanelCoord::GetResourceFilename(int level) {
  return level == 0 ? "QORAxisSystemPanelCoord" : QORFrmDialog::GetResourceFilename(level - 1);
}

void QORAxisSystemPanelCoord::BuildPanel(const QORICkeParm_var& x, const QORICkeParm_var& y, const QORICkeParm_var& z) {
  frames::TracedOperation traced;
  QORIParmPublisher_var publisher = QORMMUIServices(QORMMUIServices::UIActiveObject()).Part();

  const struct {
    const char *label, *frame, *editor;
    const QORICkeParm_var& parameter;
  } rows[] = {{"X=", "FraX", "CoordX", x}, {"Y=", "FraY", "CoordY", y}, {"Z=", "FraZ", "CoordZ", z}};

  int line = 0;
  for (auto& row : rows) {
    auto* label = new QORDlgLabel(this, row.label);
    label->SetTitle(row.label);
    label->SetCell({.row = line});
    auto* frame = new QORDlgFrame(this, row.frame, 0xc0000);
    frame->SetCell({.row = line, .column = 1, .justification = QORDlgCell::Across});
    frame->AttachFourSides(QORICkeParamFrame_var(row.parameter)
                               ->BuildEditor(frame, publisher, QORCkeNoLabel | QORCkeWithSpinner, row.editor));
    line += 10;
  }
}

void QORAxisSystemPanelCoord::PushOK(QORCommand*, QORNotification*, void*) {
  frames::TracedOperation traced;
  GetParent()->SetVisibility(Shown);
  SetVisibility(Hidden);
}

void QORAxisSystemPanelCoord::PushClose(QORCommand* from, QORNotification* notification, void* data) {
  frames::TracedOperation traced;
  PushOK(from, notification, data);
}
