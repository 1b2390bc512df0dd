// Writes over a view: a click tells where, then a panel asks for the text.
#include "TagCore/interfaces/QORIPersistent2DMarker.h"
#include "TagCore/model/catalog.h"
#include "TagCore/model/text_panel.h"
#include "TagCore/plane/MarkerCanvas.h"
#include "TagCore/plane/figures.h"
#include "TagCore/traces.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/workshops/factory.h"

class QORMarkerTextCmd : public QORStateCommand {
  QOR_CLASS(QORMarkerTextCmd, QORStateCommand)

  QORMarkerTextCmd() : QORStateCommand("", 64, QORCommandShared) {
    QORMarkerInitCatalog();
    if (QORIPersistent2DMarker_var storage = markers::GetEditedDocument()) storage->GetMarkerContainer();
  }

  ~QORMarkerTextCmd() override {
    Enter("~QORMarkerTextCmd ");
    if (dialog) dialog->RequestDelayedDestruction();
  }

  void BuildGraph() override;
  int Activate(QORCommand* from, QORNotification* notification) override;
  int Desactivate(QORCommand* from, QORNotification* notification) override;
  int Cancel(QORCommand* from, QORNotification* notification) override;

  const char* GetResourceFilename(int level) override {
    return level ? QORStateCommand::GetResourceFilename(level - 1) : "QORMarkerTextCmd";
  }

 private:
  static void Enter(const char* method) { markerMethods("-->Enter QORMarkerTextCmd::", method); }

  void AnnotationTextCB(QORCommand* mouse, QORNotification* notification, void*);
  int OpenDialog(void*);
  int TheModifyEnd(void*);
  int TheApply(void*);
  int TheOKEnd(void*);
  int TheCancelEnd(void*);

  qor::Weak<QORDlgDialog> dialog;
  QORDlgEditor* editor = nullptr;
  std::unique_ptr<MarkerCanvas> canvas;
  std::vector<QORMathPoint2Df> anchor;
  QORUnicodeString text;
  QORNotification placed;  // the command tells itself that the mouse chose a place
};
QOR_REGISTER(QORMarkerTextCmd, Implementation, "Marker")
QOR_COMMAND(QORMarkerTextCmd)

void QORMarkerTextCmd::BuildGraph() {
  Enter("BuildGraph");
  auto [panel, line, ok, cancel, apply, close, modify] = markers::TextDialog("QORMarkerTextCmd");
  dialog = panel;
  editor = line;
  QORDialogAgent* place = markers::Await("PlaceAgent", this, &placed);

  QORDialogState *point = GetInitialState("State0"), *write = AddDialogState("State1");
  point->AddDialogAgent(place);
  for (QORDialogAgent* agent : {cancel, ok, apply, modify, close}) write->AddDialogAgent(agent);

  using Step = int (QORMarkerTextCmd::*)(void*);

  const struct {
    QORDialogState *from, *to;
    QORDialogAgent* agent;
    Step step;
  } transitions[] = {
      {point, write, place, &QORMarkerTextCmd::OpenDialog},
      {write, write, modify, &QORMarkerTextCmd::TheModifyEnd},
      {write, write, apply, &QORMarkerTextCmd::TheApply},
      {write, nullptr, ok, &QORMarkerTextCmd::TheOKEnd},
      {write, nullptr, cancel, &QORMarkerTextCmd::TheCancelEnd},
      {write, nullptr, close, &QORMarkerTextCmd::TheCancelEnd},
  };

  for (auto& [from, to, agent, step] : transitions) AddTransition(from, to, IsOutputSetCondition(agent), Action(step));
}

int QORMarkerTextCmd::Activate(QORCommand* from, QORNotification* notification) {
  Enter("Activate");
  canvas = MarkerCanvas::Make(this);
  if (canvas)
    AddAnalyseNotificationCB(canvas->GetIndicator(), QORManipulator::GetQOREndManipulate(),
                             &QORMarkerTextCmd::AnnotationTextCB);
  else
    RequestDelayedDestruction();
  return QORStateCommand::Activate(from, notification);
}

int QORMarkerTextCmd::Desactivate(QORCommand* from, QORNotification* notification) {
  Enter("Desactivate");
  canvas = nullptr;
  return QORStateCommand::Desactivate(from, notification);
}

int QORMarkerTextCmd::Cancel(QORCommand* from, QORNotification* notification) {
  Enter("Cancel");
  canvas = nullptr;
  if (dialog) dialog->SetVisibility(QORDialog::Hidden);
  return QORStateCommand::Cancel(from, notification);
}

void QORMarkerTextCmd::AnnotationTextCB(QORCommand* mouse, QORNotification* notification, void*) {
  Enter("AnnotationTextCB");
  anchor = {MarkerCanvas::PlaceOf(mouse, notification)};
  canvas->KeepCamera();
  SendNotification(this, &placed);
}

int QORMarkerTextCmd::OpenDialog(void*) {
  Enter("OpenDialog");
  dialog->SetVisibility(QORDialog::Shown);
  text = editor->GetText();
  return 1;
}

int QORMarkerTextCmd::TheModifyEnd(void*) {
  Enter("TheModifyEnd");
  text = editor->GetText();
  return 1;
}

int QORMarkerTextCmd::TheApply(void*) {
  Enter("TheApply");
  markerDetails("annotation = ", text.ToUtf8());
  if (canvas) canvas->Show(text.IsEmpty() ? nullptr : markers::MakeFigure(QOR2DMarkerText, anchor, text));
  return 1;
}

int QORMarkerTextCmd::TheOKEnd(void*) {
  Enter("TheOKEnd");
  dialog->SetVisibility(QORDialog::Hidden);
  markerDetails("annotation = ", text.ToUtf8());
  if (!text.IsEmpty()) canvas->Add(QOR2DMarkerText, anchor, text);
  return 1;
}

int QORMarkerTextCmd::TheCancelEnd(void*) {
  Enter("TheCancelEnd");
  dialog->SetVisibility(QORDialog::Hidden);
  return 1;
}
