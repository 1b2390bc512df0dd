#include "ShiftDesk/placing/MvTransfoLeafPrdFilter.h"

#include <algorithm>

#include "ShiftDesk/services/MvServices.h"
#include "features/QORISpecObject.h"
#include "products/QORAsmCout.h"
#include "products/QORIUIComponent.h"

static constexpr char FilterTrace[] = "MvTransfoLeafPrdFilter";

std::vector<MovedComponents::Component>::iterator MovedComponents::Find(const QORPathElement_var& path) {
  return std::ranges::find_if(list, [&](auto& component) { return component.path == path; });
}

bool MovedComponents::Holds(const QORIMovable_var& movable) const {
  return std::ranges::any_of(list, [&](auto& component) { return component.drag.Movable() == movable; });
}

MvTransfoLeafPrdFilter::MvTransfoLeafPrdFilter(MovedComponents& selected)
    : selected(selected), warning(new QORMvWarningFixTPanel("MvWarningFixTPanel", QORMvWarningFixTPanel::Anyway)) {
  warning->SetVisibility(QORDialog::Hidden);
}

MvTransfoLeafPrdFilter::~MvTransfoLeafPrdFilter() {
  if (warning) warning->RequestDelayedDestruction();
}

// What lies under the mouse is only tested. A click and a trap change the choice; of a trap the agent shows one object
// after the other.
int MvTransfoLeafPrdFilter::GetStatus() {
  QORPathElementAgent* agent = GetCommand();
  QORPathElement* path = agent ? agent->GetValue() : nullptr;
  if (!path) return 0;
  if (dynamic_cast<QORMultiSel*>(agent->GetNotification()))
    return ProcessFilter(path, QORInteractiveNotification::Add, true);
  auto* notification = dynamic_cast<QORInteractiveNotification*>(agent->GetNotification());
  return ProcessFilter(path, notification ? notification->GetModifier() : 0, dynamic_cast<QORActivate*>(notification));
}

int MvTransfoLeafPrdFilter::ProcessFilter(QORPathElement* picked, int modifier, bool apply) {
  QORAsmCout trace(FilterTrace, "ProcessFilter");
  QORBaseUnknown_var component = picked ? qor::Take(picked->SearchObject(QORIUIComponent::ClassName())) : nullptr;
  if (!component) return 0;
  const char* moved = mode == Components ? QORIUIComponent::ClassName() : QORIProduct::ClassName();
  QORPathElement_var path = qor::Take(picked->GetSubPath(moved));
  QORIProduct_var product = qor::Take(picked->SearchObject(moved));
  ComponentDrag drag(product, FilterTrace);
  if (!drag.Movable()) return 0;
  trace << "product : " << product->GetInstanceName();

  if (modifier > 0)
    if (auto member = selected.Find(path); member != selected.list.end()) {
      trace << "can be removed";
      if (apply) selected.list.erase(member);
      return 1;
    }
  if (modifier == 0) {
    trace << "can be empty";
    if (apply) selected.list.clear();
  } else if (selected.Holds(drag.Movable())) {
    return 0;
  }
  trace << "can be added";
  if (apply) Add(path, product, drag);
  return 1;
}

void MvTransfoLeafPrdFilter::Add(const QORPathElement_var& path, const QORIProduct_var& product,
                                 const ComponentDrag& drag) {
  selected.list.push_back({path, drag});
  if (warning && QORMvCheckFixT(product)) warning->SetVisibility(QORDialog::Shown);
}
