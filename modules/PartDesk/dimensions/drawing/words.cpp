// Words of scenarios that read dimensions as they are drawn.
#include <cstdio>

#include "PartDesk/dimensions/drawing/DimTextLine.h"
#include "PartDesk/dimensions/drawing/QOR3DDimRep.h"
#include "commands/scenarios/driver.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/displays/QORGraphicPathElement.h"

namespace qor {
static std::string Write(const QORMathPoint& point) {
  return Driver::Write(point.GetX()) + " " + Driver::Write(point.GetY()) + " " + Driver::Write(point.GetZ());
}

static std::string ReadDimension(Driver& driver, const Driver::Words& words) {
  QORI3DGeoVisu_var display = words.empty() ? nullptr : QORBaseUnknown_var(driver.ReadPath(words[0])->GetLeafElement());
  auto* dimension = display ? dynamic_cast<QOR3DDimRep*>(display->GetRep()) : nullptr;
  if (!dimension) throw ScriptError("this is shown as no dimension");
  if (!dimension->GetLine()) return "";
  std::string what = words.size() > 1 ? words[1] : "text";
  const QORDimMath& geometry = dimension->GetCache().GetGeometry();
  if (what == "line") return Write(geometry.firstLineEnd) + " " + Write(geometry.secondLineEnd);
  if (what == "callout") return Write(geometry.callout);
  if (what == "colour") {
    int red, green, blue;
    if (!dimension->GetCache().GetColor(red, green, blue)) return "grey";
    return std::to_string(red) + " " + std::to_string(green) + " " + std::to_string(blue);
  }
  auto* text = dynamic_cast<const DimTextLine*>(dimension->GetLine());
  return text ? text->GetText().ToUtf8() : "icon";
}
QOR_READING(dimension, "constraint [text|line|callout|colour]: how it is drawn; empty: not at all", ReadDimension, 1e-3)
}  // namespace qor
