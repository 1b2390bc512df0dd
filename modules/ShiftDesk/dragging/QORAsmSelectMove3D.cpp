// Follows the compass on a component. With Shift held the constraints of the assembly hold during the drag, and the
// compass goes where they let the component go. Without it a fixed component stays, and people are told. So does one
// that they want to copy by dragging it with Ctrl.
#include "NumKit/QORMathAxis.h"
#include "ShiftDesk/services/ComponentDrag.h"
#include "ShiftDesk/services/MvServices.h"
#include "ShiftDesk/services/QORMvWarningFixTPanel.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/selection/QORCSO.h"
#include "commands/selection/QORHSO.h"
#include "features/QORISpecObject.h"
#include "products/QORAsmCout.h"
#include "products/QORIUIComponent.h"
#include "products/services.h"
#include "scene/QORI3DCompass.h"
#include "scene/QORI3DCompassPilot.h"
#include "scene/QORIAsmSelectMove3D.h"
#include "system/catalogs.h"

static constexpr char SelectMoveTrace[] = "AsmSelectMove";

class QORAsmSelectMove3D : public qor::Answers<qor::Object, QORIAsmSelectMove3D> {
  QOR_CLASS(QORAsmSelectMove3D, QORBaseUnknown)
  QORAsmSelectMove3D();
  ~QORAsmSelectMove3D() override;

  int Init(QORBaseUnknown* configuration) override;
  int End() override;
  int BeginMove(QORMathTransformation& motion) override;
  int Move(QORMathTransformation& motion) override;
  int EndMove(QORMathTransformation& motion) override;

 private:
  QORISelectMove3D_var Freely() const { return GetImpl(); }  // how the product moves without constraints

  bool InitConstrainedMove();
  void HighlightUIComponent();
  std::optional<QORMathPoint> HeldSpot(const QORMathTransformation& motion) const;
  int MoveWithConstraints(QORMathTransformation& motion, QORAsmCout& trace);

  bool isFixed = false, isCopied = false, isConstrained = false;
  ComponentDrag drag;
  QORMathTransformation achieved;  // since the drag began, as the viewer shows it
  QORMathTransformation active, inverse;
  QORFrmEditor_var editor;
  QORPathElement_var highlighted;
  int compassValue = 0;
  qor::Weak<QORMvWarningFixTPanel> warning;
};
QOR_REGISTER(QORAsmSelectMove3D, DataExtension, "MoveUI", "ASMPRODUCT")
QOR_ANSWERS(QORAsmSelectMove3D, QORIAsmSelectMove3D)

QORAsmSelectMove3D::QORAsmSelectMove3D() { QORAsmCout trace(SelectMoveTrace, "Constructor"); }

QORAsmSelectMove3D::~QORAsmSelectMove3D() { QORAsmCout trace(SelectMoveTrace, "Destructor"); }

int QORAsmSelectMove3D::Init(QORBaseUnknown* configuration) {
  QORAsmCout trace(SelectMoveTrace, "Init");
  QORISelectMove3D_var freely = Freely();
  if (!freely) return E_FAIL;
  isFixed = QORMvCheckFixT(QORIProduct_var(QORBaseUnknown_var(GetImpl())));
  return freely->Init(configuration);
}

int QORAsmSelectMove3D::End() {
  QORISelectMove3D_var freely = Freely();
  int status = freely ? freely->End() : E_FAIL;
  if (warning) warning->RequestDelayedDestruction();
  warning = nullptr;
  return status;
}

// ---- with constraints

bool QORAsmSelectMove3D::InitConstrainedMove() {
  QORAsmCout trace(SelectMoveTrace, "InitConstrainedMove");
  QORBaseUnknown_var compass(editor ? editor->GetCompass(1) : nullptr);
  QORI3DCompassPilot_var pilot = compass;
  constexpr int movesItself = 2, followsComponent = 3;
  if (!pilot || pilot->GetState() >= movesItself) return false;
  trace << "Shift modifier state is : " << pilot->GetShiftState();
  if (!pilot->GetShiftState()) return false;
  if (QORI3DCompass_var shown = compass) {
    compassValue = shown->GetValue();
    shown->SetValue(followsComponent);
  }
  return true;
}

void QORAsmSelectMove3D::HighlightUIComponent() {
  QORAsmCout trace(SelectMoveTrace, "HighlightUIComponent");
  QORIUIComponent_var component = GetImpl();
  for (int i = 1; component && editor && i <= editor->GetCSO()->GetSize(); ++i) {
    auto* path = dynamic_cast<QORPathElement*>((*editor->GetCSO())[i]->GetImpl());
    if (!path || !path->FindElement(GetImpl())) continue;
    QORPathElement_var found = qor::Take(path->GetSubPath(QORIUIComponent::ClassName()));
    if (!found || editor->GetHSO()->IsMember(found)) return;
    highlighted = found;
    editor->GetHSO()->AddElement(found);
    return;
  }
}

// While the compass only shifts, people hold the component where it stands.
std::optional<QORMathPoint> QORAsmSelectMove3D::HeldSpot(const QORMathTransformation& motion) const {
  QORI3DCompass* compass = editor ? editor->GetCompass(1) : nullptr;
  if (!compass || !QORMathTransformation(motion.GetMatrix(), {}).IsIdentity()) return std::nullopt;
  return inverse * compass->GetPosition().GetOrigin();
}

int QORAsmSelectMove3D::MoveWithConstraints(QORMathTransformation& motion, QORAsmCout& trace) {
  if (!drag.HasConstraints()) return 0;
  QORMathTransformation step = inverse * motion * achieved.Inverse() * active;
  trace << "----abs position before transfo :" << drag.Place() << "---compass transfo :" << motion
        << "---transfo For Apply :" << step;
  const auto spot = HeldSpot(motion);
  bool isSolved = spot ? drag.Solve(step, spot) : drag.Turn(inverse * motion * active);
  trace << "----abs position after transfo :" << drag.Place();
  if (!isSolved) return E_FAIL;
  achieved = active * drag.Done() * inverse;
  motion = achieved;
  return 0;
}

// ---- a drag

int QORAsmSelectMove3D::BeginMove(QORMathTransformation& motion) {
  QORAsmCout trace(SelectMoveTrace, "BeginMove");
  editor = QORFrmEditor::GetCurrentEditor();
  isConstrained = InitConstrainedMove();
  QORISelectMove3D_var freely = Freely();
  if (!freely) return 0;
  if (isConstrained) {
    HighlightUIComponent();
    achieved = {};
    drag = ComponentDrag(QORIProduct_var(QORBaseUnknown_var(GetImpl())), SelectMoveTrace);
    drag.Begin();
    GetRelativePosition(active, inverse);
    drag.BeginWithConstraints();
    return Move(motion);
  }
  QORI3DCompass* compass = editor ? editor->GetCompass(1) : nullptr;
  isCopied = compass && compass->GetDuplicateMode();
  if (isCopied) return E_FAIL;
  if (!isFixed) {
    freely->BeginMove(motion);
    return 0;
  }
  if (!warning) warning = new QORMvWarningFixTPanel("MvWarningFixTPanel", QORMvWarningFixTPanel::ByTick);
  warning->SetVisibility(QORDialog::Shown);
  return E_FAIL;
}

int QORAsmSelectMove3D::Move(QORMathTransformation& motion) {
  QORAsmCout trace(SelectMoveTrace, "Move");
  if (isConstrained) return MoveWithConstraints(motion, trace);
  QORISelectMove3D_var freely = Freely();
  if (!freely) return 0;
  if (isFixed || isCopied) return E_FAIL;
  freely->Move(motion);
  return 0;
}

int QORAsmSelectMove3D::EndMove(QORMathTransformation& motion) {
  QORAsmCout trace(SelectMoveTrace, "EndMove");
  isFixed = false;
  if (!isConstrained) {
    if (isCopied) qor::TellUser(QORMsgCatalog::BuildMessage("QORMvHeader", "CannotCopy"));
    if (QORISelectMove3D_var freely = Freely()) freely->EndMove(motion);
    return 0;
  }
  drag.EndWithConstraints();
  if (highlighted && editor) editor->GetHSO()->RemoveElement(highlighted);
  highlighted = nullptr;
  QORI3DCompass* compass = editor ? editor->GetCompass(1) : nullptr;
  if (compass) compass->SetValue(compassValue);
  drag.End();
  motion = achieved;
  return 0;
}
