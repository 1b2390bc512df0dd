// Lays a picked element of a component onto another element: the component moves.
#include "FrameSet/interfaces/QORIMf3DAxisSystem.h"
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathLine.h"
#include "ShiftDesk/placing/picked_elements.h"
#include "ShiftDesk/services/ComponentDrag.h"
#include "ShiftDesk/services/MvServices.h"
#include "ShiftDesk/services/QORMvWarningFixTPanel.h"
#include "commands/agents/QORSelectPathAgent.h"
#include "commands/dialogs/QORDialogState.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/workshops/factory.h"
#include "features/QORISpecObject.h"
#include "products/QORAsmCout.h"
#include "products/QORIUIComponent.h"

static constexpr char SnapTrace[] = "MvCmdSnap";

static QORIProduct_var ComponentOf(QORPathElementAgent* agent) {
  QORPathElement* path = agent ? agent->GetValue() : nullptr;
  return path ? qor::Take(path->SearchObject(QORIUIComponent::ClassName())) : nullptr;
}

// Takes what lies on a component, and warns when that is fixed.
class MvCompFilter : public QORAcquisitionFilter {
 public:
  MvCompFilter() : warning(new QORMvWarningFixTPanel("MvWarningFixTPanel", QORMvWarningFixTPanel::Anyway)) {
    warning->SetVisibility(QORDialog::Hidden);
  }

  ~MvCompFilter() override {
    if (warning) warning->RequestDelayedDestruction();
  }

  int GetStatus() override {
    QORIProduct_var component = ComponentOf(GetCommand());
    if (!component) return 0;
    bool isPick = dynamic_cast<QORActivate*>(GetCommand()->GetNotification());
    if (isPick && warning && QORMvCheckFixT(component)) warning->SetVisibility(QORDialog::Shown);
    return 1;
  }

 private:
  qor::Weak<QORMvWarningFixTPanel> warning;
};

// Two elements of one component move together: the second can only lie elsewhere.
class MvTargetFilter : public QORAcquisitionFilter {
 public:
  explicit MvTargetFilter(QORSelectPathAgent* const& moved) : moved(moved) {}

  int GetStatus() override {
    QORIProduct_var component = ComponentOf(GetCommand());
    return !component || !(component == ComponentOf(moved));
  }

 private:
  QORSelectPathAgent* const& moved;
};

class QORMvCmdSnap : public QORStateCommand {
  QOR_CLASS(QORMvCmdSnap, QORStateCommand)

  QORMvCmdSnap() : QORStateCommand("MvCmdSnap", 0, QORCommandExclusive) {}

  void BuildGraph() override;

 private:
  unsigned char IsElem1OutputSetAsAxis(void*);
  unsigned char ComputeTransformation(void* second);
  unsigned char ComputeAxisAxisTransfo(void*);
  void ApplyTransformation(const QORMathTransformation& motion, bool isInViewer);

  MvCompFilter filter;
  QORSelectPathAgent* first = nullptr;
  MvTargetFilter targets{first};
  QORPathElementAgent* secondAxis = nullptr;
};
QOR_REGISTER(QORMvCmdSnap, Implementation, "MoveUI")
QOR_COMMAND(QORMvCmdSnap)

void QORMvCmdSnap::BuildGraph() {
  QORAsmCout trace(SnapTrace, "BuildGraph");
  constexpr unsigned long long pickAndShow = LeftPick | ShowValue;
  first = new QORSelectPathAgent("Point1Agent", nullptr, pickAndShow);
  first->SetOrderedTypeList(
      {QORIMf3DAxisSystem::ClassName(), QORPoint::ClassName(), QORLine::ClassName(), QORPlane::ClassName()});
  first->SetFilter(&filter);
  AddCSOClient(first);
  secondAxis = new QORPathElementAgent("axis2Agent", QORIMf3DAxisSystem::ClassName(), pickAndShow);
  secondAxis->SetFilter(&targets);

  QORDialogState *start = GetInitialState("SelectFirstGeoElem"), *element = AddDialogState("SelectSecondGeoElem"),
                 *axis = AddDialogState("SelectSecondAxisElem");
  start->AddDialogAgent(first);
  axis->AddDialogAgent(secondAxis);
  AddTransition(start, axis, Condition(&QORMvCmdSnap::IsElem1OutputSetAsAxis));
  AddTransition(start, element, IsOutputSetCondition(first));
  AddTransition(axis, nullptr, IsOutputSetCondition(secondAxis), Action(&QORMvCmdSnap::ComputeAxisAxisTransfo));
  const std::pair<const char*, const char*> kinds[] = {{"Point2Agent", QORPoint::ClassName()},
                                                       {"Line2Agent", QORLine::ClassName()},
                                                       {"plane2Agent", QORPlane::ClassName()}};
  for (auto& [name, type] : kinds) {
    auto* second = new QORSelectPathAgent(name, type, pickAndShow);
    second->SetFilter(&targets);
    element->AddDialogAgent(second);
    AddTransition(element, nullptr, IsOutputSetCondition(second),
                  Action(&QORMvCmdSnap::ComputeTransformation, nullptr, nullptr, second));
  }
  SetRepeatMode(0);
}

unsigned char QORMvCmdSnap::IsElem1OutputSetAsAxis(void*) {
  return first->IsOutputSet() && QORIMf3DAxisSystem_var(QORBaseUnknown_var(first->GetElementValue()));
}

unsigned char QORMvCmdSnap::ComputeTransformation(void* agent) {
  QORAsmCout trace(SnapTrace, "ComputeTransformation");
  PickedElement moved(first->DecodeValue()), target(static_cast<QORSelectPathAgent*>(agent)->DecodeValue());
  QORMathTransformation motion;
  if (moved.Kind() && target.Kind()) {
    trace << std::string("Define ") + moved.Kind() + "-" + target.Kind() + " translation";
    motion = MotionOnto(moved, target);
  }
  ApplyTransformation(motion, false);
  return 1;
}

// ---- axis systems

// Where the axis system stands in the viewer; the canonical one when it is none. 0: it stands on no product.
static bool ReadAxis(QORPathElementAgent* agent, QORMathAxis& axis, bool& isOne) {
  QORIMf3DAxisSystem_var picked = QORBaseUnknown_var(agent->GetElementValue());
  QORIMovable_var carrier = qor::Take(agent->GetValue()->SearchObject(QORIProduct::ClassName()));
  if (!carrier) return false;
  if (picked) {
    picked->GetMathAxis(axis);
    isOne = true;
  }
  axis = carrier->WorldPlace() * axis;
  return true;
}

// Directions that are opposite stay so.
static QORMathTransformation TurnOnto(const QORMathPoint& about, const QORMathDirection& from,
                                      const QORMathDirection& to, double& angle) {
  constexpr double tolerance = QORRadianToDegree * 1e-6;
  angle = QORMathVector(from).AngleTo(QORMathVector(to));
  if (angle <= tolerance || std::abs(angle - 180) <= tolerance) return {};
  return {QORMathLine(about, QORMathVector(from) ^ QORMathVector(to)), angle};
}

unsigned char QORMvCmdSnap::ComputeAxisAxisTransfo(void*) {
  QORAsmCout trace(SnapTrace, "ComputeAxisAxisTransfo");
  QORMathAxis moved, target;
  bool hasOne = false;
  if (!ReadAxis(first, moved, hasOne) || !ReadAxis(secondAxis, target, hasOne) || !hasOne) return 1;
  QORMathPoint origin = moved.GetOrigin();
  double angle;
  QORMathTransformation first = TurnOnto(origin, moved.GetFirstDirection(), target.GetFirstDirection(), angle);
  trace << " angle XX = " << angle;
  moved = first * moved;
  QORMathTransformation second = TurnOnto(origin, moved.GetSecondDirection(), target.GetSecondDirection(), angle);
  trace << " angle YY = " << angle;
  ApplyTransformation(QORMathTransformation(target.GetOrigin() - origin) * second * first, true);
  return 1;
}

// ---- the move

void QORMvCmdSnap::ApplyTransformation(const QORMathTransformation& motion, bool isInViewer) {
  QORAsmCout trace(SnapTrace, "ApplyTransformation");
  QORPathElement* path = first->GetValue();
  ComponentDrag drag(path ? qor::Take(path->SearchObject(QORIUIComponent::ClassName())) : nullptr, SnapTrace);
  QORMathTransformation active, inverse;
  if (isInViewer) GetRelativePosition(active, inverse);
  drag.Begin();
  drag.Move(inverse * motion * active);
  drag.End();
}
