#include "PartDesk/dimensions/drawing/drag_command.h"

#include <utility>

#include "PartDesk/dimensions/drawing/QORCstDimRep.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "commands/dialogs/QORCommandSelector.h"
#include "features/paths/QORPathElement.h"
#include "products/services.h"
#include "scene/displays/QORRepPath.h"
#include "scene/manipulators/QOR3DManipulator.h"
#include "system/errors.h"

namespace {
// People click and open menus on dimensions as on all else; only drags are special.
class DimensionManipulator : public QOR3DManipulator {
 public:
  explicit DimensionManipulator(QORCommand* father) : QOR3DManipulator(father, "DimManip") {}

  bool TakesOnlyDrags() const override { return true; }
};
}  // namespace

class QORCstCommandManipulator : public QORCommand {
  QOR_CLASS(QORCstCommandManipulator, QORCommand)
  static constexpr bool CreatedByName = false;

  QORCstCommandManipulator();

  QOR3DManipulator* GetManipulator() const { return manipulator; }

 private:
  QORCstDimRep* GetPick(QORNotification* notification) const;  // null: something else lies under the mouse
  void OnEnter(QORCommand*, QORNotification* notification, void*);
  void OnBegin(QORCommand*, QORNotification* notification, void*);
  void OnMove(QORCommand*, QORNotification* notification, void*);
  void OnEnd(QORCommand*, QORNotification* notification, void*);

  QOR3DManipulator* manipulator;
  QORCstDimRep_var dragged;  // null outside a drag, so that it does not outlive its document
};
QOR_REGISTER(QORCstCommandManipulator, Implementation, "RidadudovaZavuzazUI")

QORCstCommandManipulator::QORCstCommandManipulator()
    : QORCommand(QORCommandSelector::GetDefaultCommandSelectorInstance(), "QORCstCommandManipulator"),
      manipulator(new DimensionManipulator(this)) {
  AddAnalyseNotificationCB(manipulator, QORManipulator::GetQORPreactivate(), &QORCstCommandManipulator::OnEnter);
  AddAnalyseNotificationCB(manipulator, QORManipulator::GetQORBeginManipulate(), &QORCstCommandManipulator::OnBegin);
  AddAnalyseNotificationCB(manipulator, QORManipulator::GetQORManipulate(), &QORCstCommandManipulator::OnMove);
  AddAnalyseNotificationCB(manipulator, QORManipulator::GetQOREndManipulate(), &QORCstCommandManipulator::OnEnd);
}

QORCstDimRep* QORCstCommandManipulator::GetPick(QORNotification* notification) const {
  auto picked = qor::Take(manipulator->SendCommandSpecificObject(QORRepPath::ClassName(), notification));
  auto* path = picked ? dynamic_cast<QORRepPath*>(picked->GetImpl()) : nullptr;
  QORRep* rep = path ? path->GetLeafRep() : nullptr;
  if (!rep) qor::Raise(new QORMfErrUpdate("no representation under the mouse"));
  QORCstDimRep* dimension = QORCstDimRep::SafeCast(rep);
  if (!dimension) return nullptr;
  QORPathElement_var shown =
      qor::Take(manipulator->SendCommandSpecificObject(QORPathElement::ClassName(), notification));
  dimension->SetPlace(ComputeTransfo(shown));
  dimension->SetDraggedPart(path->GetSubElement());
  return dimension;
}

void QORCstCommandManipulator::OnEnter(QORCommand*, QORNotification* notification, void*) {
  Flush(qor::Guard([&] {
    if (QORCstDimRep* dimension = GetPick(notification)) dimension->PlaceManipulator(*manipulator);
  }));
}

void QORCstCommandManipulator::OnBegin(QORCommand*, QORNotification* notification, void*) {
  Flush(qor::Guard([&] {
    dragged = GetPick(notification);
    if (dragged) dragged->BeginDrag(*manipulator);
  }));
}

void QORCstCommandManipulator::OnMove(QORCommand*, QORNotification*, void*) {
  Flush(qor::Guard([&] {
    if (dragged) dragged->OnManipulate(*manipulator);
  }));
}

void QORCstCommandManipulator::OnEnd(QORCommand*, QORNotification*, void*) {
  Flush(qor::Guard([&] {
    QORCstDimRep_var dimension = std::exchange(dragged, nullptr);
    if (!dimension) return;
    dimension->EndDrag(manipulator->GetPosition());
    dimension->SetDraggedPart(0);
  }));
}

QOR3DManipulator* qor::GetDimensionManipulator() {
  static auto* command = new QORCstCommandManipulator;
  return command->GetManipulator();
}
