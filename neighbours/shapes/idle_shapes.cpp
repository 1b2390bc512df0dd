#include "neighbours/shapes/idle_shapes.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>
#include <vector>

#include "commands/history/turn.h"
#include "geometry/QORBodyOperations.h"
#include "system/catalogs.h"

namespace neighbours {
// As they were built last. Some may be gone by now: they are only compared.
static std::set<const void*>& IdleShapes() {
  static std::set<const void*> shapes;
  return shapes;
}

static QORUnicodeString Describe(const QORISpecObject_var& shape) {
  QORISpecAttribute_var polarity = shape->GetAttribute("Polarity");
  QORUnicodeString name = shape->GetDisplayName();
  bool removes = polarity && polarity->GetString() == "PrtRemove";
  return QORMsgCatalog::BuildMessage("ShapeCommands", removes ? "RemovesNothing" : "AddsNothing", &name, 1);
}

// At the end of the user's step all are told in one message.
void TellIfIdle(const QORISpecObject_var& shape) {
  static std::vector<QORISpecObject_var> asked;
  if (!qor::Turn::Get().ServesUser() || !shape || std::ranges::count(asked, shape)) return;
  asked.push_back(shape);
  if (asked.size() > 1) return;
  qor::Turn::Get().AtEnd([] {
    QORUnicodeString text;
    for (const QORISpecObject_var& one : std::exchange(asked, {}))
      if (one->IsUpToDate(nullptr) && IdleShapes().count(one->GetImpl()))
        text = text + (text.IsEmpty() ? "" : "; ") + Describe(one);
    if (!text.IsEmpty()) qor::TellUser(text);
  });
}

// A shape that only touches the body may cut its faces anew. The volume tells whether anything came or went.
void Compare(const QORISpecObject_var& shape, const QORBody_var& before, const QORBody_var& after) {
  constexpr double Rounding = 1e-9;
  double volume = qor::QuickVolumeOf(before);
  if (std::abs(qor::QuickVolumeOf(after) - volume) >= Rounding * volume)
    IdleShapes().erase(shape->GetImpl());
  else if (IdleShapes().insert(shape->GetImpl()).second)
    TellIfIdle(shape);
}
}  // namespace neighbours
