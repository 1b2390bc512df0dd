// A double click on a text in space opens a small panel with the text. Each panel is on its own and ends itself.
#include "TagCore/interfaces/QORI3DMarker.h"
#include "TagCore/model/events.h"
#include "TagCore/model/model_events.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/workshops/QORExtIEdit.h"
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORDlgLabel.h"

static QORDialog* MainWindow() {
  auto* frame = QORApplicationFrame::GetFrame();
  return frame ? frame->GetMainWindow() : nullptr;
}

class QOR3DMarkerDialog : public QORDlgDialog {
 public:
  explicit QOR3DMarkerDialog(const QORI3DMarker_var& given)
      : QORDlgDialog(MainWindow(), "QOR3DMarkerDialog", 0x40E00), marker(given) {
    SetDefaultButton(0);
    AddResourcePath("QORMarker3DTextCmd", "AnnotationDialog");
    auto* frame = new QORDlgFrame(this, "TextFrame", 1);
    AttachFourSides(frame);
    auto* label = new QORDlgLabel(frame, "TextLabel", 0);
    label->SetCell({0, 0, 1, 1, 30});
    editor = new QORDlgEditor(frame, "TextEditor", 256);
    editor->SetCell({0, 1, 1, 1, 30});
    editor->SetVisibleTextWidth(20);

    for (QORNotification* own : {GetOKNotification(), GetCancelNotification(), GetWindowCloseNotification()})
      AddAnalyseNotificationCB(this, own, &QOR3DMarkerDialog::Answer);
    AddAnalyseNotificationCB(editor, editor->GetModifyNotification(), &QOR3DMarkerDialog::Answer);
    text = marker->GetText();
    editor->SetText(text);
    SetVisibility(Shown);
  }

 private:
  void Answer(QORCommand* sender, QORNotification* notification, void*) {
    if (sender == editor) {
      text = editor->GetText();
      return;
    }
    if (notification->IsAKindOf(QORDlgOKNotification::ClassName())) Store();
    SetVisibility(Hidden);
    RequestDelayedDestruction();
  }

  void Store() {
    if (!marker || marker->GetText() == text) return;
    marker->SetText(text);
    QORMarkerModifyModelEvent(marker, marker);
    QORMarkerModifSpecEvent(marker);
    markers::Publish3D(QOR3DMarkerEvents::MARKER_3D_MODIFIED(), marker);
  }

  QORI3DMarker_var marker;
  QORUnicodeString text;
  QORDlgEditor* editor;
};

class QOR3DMarkerEditImpl : public QORExtIEdit {
  QOR_CLASS(QOR3DMarkerEditImpl, QORExtIEdit)

  QORCommand* Activate(QORPathElement*) override { return new QOR3DMarkerDialog(QORBaseUnknown_var(GetImpl())); }
};
QOR_REGISTER(QOR3DMarkerEditImpl, DataExtension, "Marker", "QOR3DMarker")
QOR_ANSWERS(QOR3DMarkerEditImpl, QORIEdit)
