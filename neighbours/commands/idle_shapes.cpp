#include "neighbours/commands/idle_shapes.h"

#include <cmath>

#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "commands/history/turn.h"
#include "geometry/QORBody.h"
#include "geometry/QORMassProperties3D.h"
#include "system/catalogs.h"

// A shape that only touches the body may cut its faces anew. The volume tells whether anything came or went.
static bool IsIdle(const QORIShapeInOutAccess_var& plugs) {
  constexpr double Rounding = 1e-9;
  if (!plugs) return false;
  QORBody_var in, out;
  plugs->GetBodyIN(in);
  plugs->GetBodyOUT(out);
  if (!in || !out) return false;
  double before = QORMassProperties3D(in).volume(), after = QORMassProperties3D(out).volume();
  return std::abs(after - before) < Rounding * before;
}

void neighbours::TellIfIdle(const QORISpecObject_var& shape) {
  if (!qor::Turn::Get().ServesUser()) return;
  qor::Turn::Get().AtEnd([shape] {
    if (!shape || !shape->IsUpToDate(nullptr) || !IsIdle(shape)) return;
    QORISpecAttribute_var polarity = shape->GetAttribute("Polarity");
    QORUnicodeString name = shape->GetDisplayName();
    bool removes = polarity && polarity->GetString() == "PrtRemove";
    qor::TellUser(QORMsgCatalog::BuildMessage("ShapeCommands", removes ? "RemovesNothing" : "AddsNothing", &name, 1));
  });
}
