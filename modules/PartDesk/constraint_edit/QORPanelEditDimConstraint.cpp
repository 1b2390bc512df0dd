#include "PartDesk/constraint_edit/QORPanelEditDimConstraint.h"

#include <memory>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIParmPublisher.h"
#include "panels/QORCkeParamFrame.h"

QORPanelEditDimConstraint::QORPanelEditDimConstraint(QORDialog* parent, QORCommand*, const QORString& name, int,
                                                     const QORIDimCst_var& dimension)
    : QORFrmDialog(parent, name, 0x1241c00), dimension(dimension) {
  AddResourcePath("QORCstEditPanel", "QORCstEditPanel.Dimension");
}

void QORPanelEditDimConstraint::Build() {
  auto* frame = new QORDlgFrame(this, "Frame", 0x80001);
  frame->SetCell({.justification = 0x1e});
  frame->AddResourcePath("QORCstEditPanel", "QORCstEditPanel.EditFrame");
  if (!dimension) return;
  QORIParmPublisher_var publisher = dimension;
  if (QORISpecObject_var part = qor::PartOf(dimension)) publisher = part;

  int count = 0, column = 0;
  std::unique_ptr<QORICkeParm_var[]> values(dimension->ListValues(count));
  for (int i = 0; i < count; ++i) {
    if (!values[i]) continue;
    QORCkeParamFrame* editor =
        QORICkeParamFrame_var(values[i])->BuildEditor(frame, publisher, QORCkeWithSpinner, "Value");
    editor->SetVisibleTextWidth(11);
    editor->SetCell({.column = column++});
  }
}
