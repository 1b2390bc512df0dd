#include "neighbours/shapes/idle_shapes.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>
#include <vector>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "commands/history/turn.h"
#include "features/QORIAlias.h"
#include "geometry/QORBodyOperations.h"
#include "neighbours/commands/part_at_work.h"
#include "neighbours/shapes/ShapeKind.h"
#include "system/catalogs.h"

namespace neighbours {
// As they were built last. Some may be gone by now: they are only compared.
static std::set<const void*>& IdleShapes() {
  static std::set<const void*> shapes;
  return shapes;
}

// Then there is nothing on its other side either.
static bool IsFirst(const QORISpecObject_var& shape) {
  const QORIMechanicalTool_var body = shape->GetFather();
  return body && body->GetFirstShapeFeature() == shape;
}

// By what it does to its body, which stands in one of these attributes.
static const char* TextFor(const QORISpecObject_var& shape) {
  for (const char* attribute : {"Polarity", "Operation"}) {
    QORISpecAttribute_var found = shape->GetAttribute(attribute);
    QORUnicodeString deed = found ? found->GetString() : QORUnicodeString();
    const ShapeKind* kind = FindShapeKind(shape);
    if (kind && kind->GoesIntoFace() && !IsFirst(shape)) return "CutsBeside";
    if (deed == "PrtRemove" || deed == "Remove") return "RemovesNothing";
    if (deed == "Intersect") return "CutsNothingOff";
  }
  return "AddsNothing";
}

// The shapes of other parts have the same names.
static QORUnicodeString Describe(const QORISpecObject_var& shape) {
  const QORUnicodeString name = shape->GetDisplayName();
  const QORUnicodeString text = QORMsgCatalog::BuildMessage("ShapeCommands", TextFor(shape), &name, 1);
  const QORISpecObject_var part = qor::PartOf(shape);
  if (part == GetPartAtWork()) return text;
  const QORUnicodeString told[] = {qor::AliasOf(part), text};
  return QORMsgCatalog::BuildMessage("ProductUpdate", "InPart", told, 2);
}

void TellIfIdle(const QORISpecObject_var& shape) {
  static std::vector<QORISpecObject_var> asked;
  if (!qor::Turn::Get().ServesUser() || !shape || std::ranges::count(asked, shape)) return;
  asked.push_back(shape);
  if (asked.size() > 1) return;
  qor::TellTogether([] {
    QORUnicodeString text;
    for (const QORISpecObject_var& one : std::exchange(asked, {}))
      if (one->IsUpToDate(nullptr) && IdleShapes().count(one->GetImpl()))
        text += (text.IsEmpty() ? "" : "; ") + Describe(one);
    return text;
  });
}

bool NoteIdle(const QORISpecObject_var& shape, bool isIdle) {
  if (isIdle) return IdleShapes().insert(shape->GetImpl()).second;
  IdleShapes().erase(shape->GetImpl());
  return false;
}

// A shape that only touches the body may cut its faces anew. The volume tells whether anything came or went.
void Compare(const QORISpecObject_var& shape, const QORBody_var& before, const QORBody_var& after) {
  constexpr double Rounding = 1e-9;
  double volume = qor::QuickVolumeOf(before);
  if (NoteIdle(shape, std::abs(qor::QuickVolumeOf(after) - volume) < Rounding * volume)) TellIfIdle(shape);
}
}  // namespace neighbours
