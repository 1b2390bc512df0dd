// Words of scenarios that read dimensions as they are drawn.
#include "PartDesk/dimensions/drawing/DimTextLine.h"
#include "PartDesk/dimensions/drawing/QOR3DDimRep.h"
#include "PartDesk/dimensions/drawing/QORD3DynamicIconGP.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "commands/frame/QORApplication.h"
#include "commands/scenarios/spots.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/displays/QORVisManager.h"
#include "scene/viewers/QORViewer.h"

namespace qor {
static std::string Write(const QORMathPoint& point) {
  return Driver::Write(point.GetX()) + " " + Driver::Write(point.GetY()) + " " + Driver::Write(point.GetZ());
}

// How far each icon is moved on the screen, in pixels.
static std::string WriteIcons(const QORDim_LineGP& line) {
  std::string offsets;
  for (auto& [primitive, group] : line.GetEntries()) {
    auto* icon = dynamic_cast<const QORD3DynamicIconGP*>(primitive);
    if (!icon) continue;
    int right, up;
    icon->GetOffset(right, up);
    offsets += (offsets.empty() ? "" : " ") + std::to_string(right) + " " + std::to_string(up);
  }
  return offsets;
}

// Null when the viewer does not show it.
static QOR3DDimRep* FindDrawn(const QORIDimCst_var& constraint, QORViewer& viewer) {
  QORApplication::MainApplication()->Idle();
  QORVisManager::GetVisManager()->Commit();
  QORI3DGeoVisu_var display = constraint;
  auto* dimension = display ? dynamic_cast<QOR3DDimRep*>(display->GiveRep()) : nullptr;
  bool drawn = dimension && dimension->GetLine() && dimension->LiesIn(viewer.GetMain3DViewpoint()->GetRoot());
  return drawn ? dimension : nullptr;
}

// No tree has the constraints of a sketch: people find them where they are drawn.
static std::optional<Spot> ReadDimensionSpot(Driver& driver, const Driver::Words& words) {
  QORViewer* viewer = QORViewer::GetCurrentViewer();
  if (!viewer || words.size() != 1) return std::nullopt;
  QORI2DConstraint_var constraint = QORBaseUnknown_var(driver.ReadPath(words[0])->GetLeafElement());
  QOR3DDimRep* dimension = constraint ? FindDrawn(constraint, *viewer) : nullptr;
  if (!dimension) return std::nullopt;
  const QORMathPoint at = QORMMUIServices::UIActivePlace() * dimension->GetCache().GetGeometry().callout;
  return ReadSpot(driver, {std::to_string(at.GetX()), std::to_string(at.GetY()), std::to_string(at.GetZ())});
}

QOR_AT_LOAD { EnterSpots(ReadDimensionSpot); };

static std::string ReadDimension(Driver& driver, const Driver::Words& words) {
  QORIDimCst_var constraint = words.empty() ? nullptr : QORBaseUnknown_var(driver.ReadPath(words[0])->GetLeafElement());
  QORViewer* viewer = QORViewer::GetCurrentViewer();
  if (!constraint || !viewer) throw ScriptError("this is no constraint, or there is no viewer");
  QOR3DDimRep* dimension = FindDrawn(constraint, *viewer);
  if (!dimension) return "";
  std::string what = words.size() > 1 ? words[1] : "text";
  const QORDimMath& geometry = dimension->GetCache().GetGeometry();
  if (what == "line") return Write(geometry.firstLineEnd) + " " + Write(geometry.secondLineEnd);
  if (what == "callout") return Write(geometry.callout);
  if (what == "icons") return WriteIcons(*dimension->GetLine());
  if (what == "colour") {
    int red, green, blue;
    if (!dimension->GetCache().GetColor(red, green, blue)) return "grey";
    return std::to_string(red) + " " + std::to_string(green) + " " + std::to_string(blue);
  }
  auto* text = dynamic_cast<const DimTextLine*>(dimension->GetLine());
  return text ? text->GetText().ToUtf8() : "icon";
}
// Where a drag ends depends on the size of the picture.
QOR_READING(dimension, "constraint [text|line|callout|colour|icons]: how it is drawn; empty: not at all", ReadDimension,
            0.6)
}  // namespace qor
