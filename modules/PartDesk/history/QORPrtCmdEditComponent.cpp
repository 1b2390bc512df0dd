#include "PartDesk/history/QORPrtCmdEditComponent.h"

#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "commands/agents/selection_request.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/frame_headers.h"
#include "commands/workshops/QORIEdit.h"
#include "system/catalogs.h"
#include "system/dictionary.h"

QORPrtCmdEditComponent::QORPrtCmdEditComponent(const QORISpecObject_var& feature)
    : QORCommand(nullptr, "QORPrtCmdEditComponent", QORCommandExclusive), feature(feature) {
  activateTrace("QORPrtCmdEditComponent ", feature);
}

QORPrtCmdEditComponent::~QORPrtCmdEditComponent() { activateTrace("~QORPrtCmdEditComponent"); }

int QORPrtCmdEditComponent::Activate(QORCommand*, QORNotification*) {
  RequestDelayedDestruction();
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORIMechanicalFeature_var mechanical = feature;
  if (!mechanical)
    qor::RequestSelection("EditComponent", QORMsgCatalog::BuildMessage("PartDesk", "EditComponent.NothingSelected"),
                          QORIMechanicalFeature::ClassName());
  if (!editor || !mechanical) return 0;
  QORPathElement place = QORMMUIServices(mechanical).Place();
  QORPathElement_var path = qor::Take(mechanical->BuildPathElement(&place, nullptr));
  if (!path) return 0;
  editor->GetCSO()->Empty(0);
  editor->GetCSO()->AddElement(path, 1);
  // An edition without a command has no end: the feature stays the active one.
  if (QORIEdit_var(feature) && !qor::EditObject(*path.operator->())) editor->SetActivePath(path);
  return 0;
}

// The header "EditComponent" takes the selected feature.
extern "C" QORCommand* fctCreateQORPrtCmdEditComponent(void*) {
  return new QORPrtCmdEditComponent(QORMMUICSOAnalyse::CSOSearch(QORISpecObject::ClassId()));
}

static const QORFillDictionary editComponent("QORPrtCmdEditComponent", fctCreateQORPrtCmdEditComponent);
