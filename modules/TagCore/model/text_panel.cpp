#include "TagCore/model/text_panel.h"

#include "panels/QORDlgLabel.h"

QORDlgEditor* markers::AddTextLine(QORDlgDialog* panel, const QORString& texts) {
  panel->SetDefaultButton(0);
  panel->AddResourcePath(texts, "AnnotationDialog");
  auto* frame = new QORDlgFrame(panel, "TextFrame", 1);
  panel->AttachFourSides(frame);
  (new QORDlgLabel(frame, "TextLabel"))->SetCell({0, 0, 1, 1, 30});
  auto* editor = new QORDlgEditor(frame, "TextEditor", 256);
  editor->SetCell({0, 1, 1, 1, 30});
  editor->SetVisibleTextWidth(20);
  return editor;
}
