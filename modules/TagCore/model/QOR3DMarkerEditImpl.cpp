// A double click on a text in space opens a small panel with the text. Each panel is on its own and ends itself.
#include "TagCore/interfaces/QORI3DMarker.h"
#include "TagCore/model/events.h"
#include "TagCore/model/model_events.h"
#include "TagCore/model/text_panel.h"
#include "commands/workshops/QORExtIEdit.h"
#include "panels/main_window.h"

class QOR3DMarkerDialog : public QORFrmDialog {
 public:
  explicit QOR3DMarkerDialog(const QORI3DMarker_var& given)
      : QORFrmDialog(qor::MainWindow(), "QOR3DMarkerDialog", 0x40E00), marker(given) {
    editor = markers::AddTextLine(this, "QORMarker3DTextCmd");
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
