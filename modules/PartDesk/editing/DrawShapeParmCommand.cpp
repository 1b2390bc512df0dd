// While the parameters of a shape are edited, the constraints of its geometry are drawn with its body. People select as
// always, so that a double click edits a dimension.
#include <algorithm>

#include "PartDesk/interfaces/QORI3DCstVisuAppender.h"
#include "PartDesk/interfaces/QORIEditParm.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/change_notices.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIDimGraphicalAnnotation.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/frame_headers.h"
#include "features/QORIDescendants.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecObject.h"
#include "system/catalogs.h"

class DrawShapeParmCommand : public QORCommand {
 public:
  explicit DrawShapeParmCommand(QORBaseUnknown* element)
      : QORCommand(nullptr, "DrawShapeParmCommand", QORCommandExclusive), element(element) {}

  int Activate(QORCommand*, QORNotification*) override;

  int Desactivate(QORCommand*, QORNotification*) override { return Show(QORAppendConstraint::Hidden); }

  int Cancel(QORCommand*, QORNotification*) override { return Show(QORAppendConstraint::Hidden); }

  int AnalyseNotification(QORCommand* from, QORNotification* notification) override {
    return qor::SelectOrEdit(notification) ? 0 : QORCommand::AnalyseNotification(from, notification);
  }

 private:
  int Show(QORAppendConstraint::Removal removal);
  void ChangeActivePath(const QORPathElement& own, QORAppendConstraint::Removal removal);

  QORBaseUnknown_var element;
  QORPathElement saved;  // what was worked in before
};

// The body or set that lies nearest the part.
static QORIBasicTool_var OutermostTool(QORPathElement& path) {
  QORIBasicTool_var outermost;
  path.InitToLeafElement();
  while (QORBaseUnknown_var step = path.NextFatherElement()) {
    if (QORIPrtPart_var(step)) break;
    if (QORIBasicTool_var tool = step) outermost = tool;
  }
  return outermost;
}

// Whoever went on from the shape stays there: into its sketch, to change a dimension of it or to draw.
void DrawShapeParmCommand::ChangeActivePath(const QORPathElement& own, QORAppendConstraint::Removal removal) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return;
  const bool isHere = editor->GetActivePath() == own;
  if (removal == QORAppendConstraint::Shown && !isHere) {
    saved = editor->GetActivePath();
    editor->SetActivePath(own);
  } else if (removal == QORAppendConstraint::Hidden && isHere) {
    editor->SetActivePath(saved);
  }
}

static QORListValQORISpecObject_var ListSketches(const QORISpecObject_var& shape) {
  QORIShapeFeatureProperties_var properties = shape;
  return properties ? properties->GiveMeYourFavoriteSketches() : QORListValQORISpecObject_var();
}

static bool HasDimensions(const QORISpecObject_var& shape) {
  QORListValQORISpecObject_var sources = ListSketches(shape);
  sources.Append(shape);
  return std::ranges::any_of(sources, [](auto& source) {
    return qor::DescendantsOf(source, QORIDimGraphicalAnnotation::ClassName()).Size() > 0;
  });
}

int DrawShapeParmCommand::Activate(QORCommand*, QORNotification*) {
  auto* frame = QORApplicationFrame::GetFrame();
  if (!HasDimensions(element)) {
    QORUnicodeString name = QORISpecObject_var(element)->GetDisplayName();
    const char* key = ListSketches(element).Size() ? "NotYet" : "None";
    if (frame) frame->SetMessage(QORMsgCatalog::BuildMessage("DrawShapeParmCommand", key, &name, 1));
    RequestDelayedDestruction();
    return 0;
  }
  return Show(QORAppendConstraint::Shown);
}

int DrawShapeParmCommand::Show(QORAppendConstraint::Removal removal) {
  bool isShown = removal == QORAppendConstraint::Shown;
  if (auto* frame = QORApplicationFrame::GetFrame())
    frame->SetPrompt(isShown ? QORMsgCatalog::BuildMessage("DrawShapeParmCommand", "Prompt") : QORUnicodeString());
  QORIMechanicalFeature_var feature = element;
  QORPathElement place = QORMMUIServices(element).Place();
  QORPathElement_var path = feature ? qor::Take(feature->BuildPathElement(&place, nullptr)) : nullptr;
  if (!path) return 0;
  ChangeActivePath(*path.operator->(), removal);
  QORIModelEvents_var events = element;
  QORIBasicTool_var tool = OutermostTool(*path.operator->());
  if (!tool || !events) return 0;
  QORAppendConstraint notice(tool, element, removal);
  events->Dispatch(notice);
  return 0;
}

class ShapeEditParm : public qor::Answers<qor::Object, QORIEditParm> {
  QOR_CLASS(ShapeEditParm, QORBaseUnknown)

  QORCommand* Activate(QORPathElement* path) override {
    uiTrace("ShapeEditParm::Activate");
    QORBaseUnknown_var shown = path ? qor::Take(path->Search(QORI3DCstVisuAppender::ClassId())) : nullptr;
    return shown ? new DrawShapeParmCommand(shown->GetImpl()) : nullptr;
  }
};
QOR_REGISTER(ShapeEditParm, DataExtension, "RidadudovaZavuzazUI", "MechanicalShapeFeature")
QOR_ANSWERS(ShapeEditParm, QORIEditParm)
