#include "PartDesk/dimensions/drawing/QORDim_LineGP.h"

#include <cctype>

#include "PartDesk/dimensions/drawing/QORCstDimCache.h"
#include "PartDesk/dimensions/drawing/QORD3DynamicIconGP.h"
#include "PartDesk/dimensions/drawing/QORGPFactory.h"
#include "PartDesk/dimensions/drawing/dynamic_primitives.h"
#include "PartPrefs/settings/QORVisuCstSettings.h"
#include "scene/QOR3DFixedArrowGP.h"

static const QORVisuCstSettings& Settings() { return *QORVisuCstSettings::GetVisuCstSettings(); }

QORDim_LineGP::~QORDim_LineGP() {
  for (auto& [primitive, group] : entries) primitive->Release();
}

void QORDim_LineGP::AddPrimitive(QORGraphicPrimitive* primitive, int group) {
  if (!primitive) return;
  entries.push_back({primitive, group});
  auto* icon = dynamic_cast<QORD3DynamicIconGP*>(primitive);
  if (!icon) return;
  int right, up;
  icon->GetOffset(right, up);
  QORMathPoint place;
  icon->GetPoint().GetValue(place);
  AddToBoundingSphere(place, float(std::abs(right) + std::abs(up) + 1));
}

void QORDim_LineGP::Draw(QORRender& render, int path) {
  int pass = path ? Highlighted : Scene;
  for (std::size_t i = 0; i < entries.size(); ++i) {
    auto& [primitive, group] = entries[i];
    render.SetSubElement(int(i) + (group & Text ? TextPart : 0));
    if (group & pass) primitive->Draw(render);
  }
}

void QORDim_LineGP::AddLine(const QORMathPoint& from, const QORMathPoint& to) {
  if (!(from == to)) AddPrimitive(QORGPFactory::Line(from, to), Both);
}

void QORDim_LineGP::AddArrow(const QORMathPoint& tip, const QORMathDirection& direction, const QORMathPoint& other,
                             bool outward, bool second) {
  AddPrimitive(new DimArrowsGP(QORMathPointf(tip), QORMathPointf(other), QORMathDirectionf(direction),
                               float(Settings().GetLongfleche()), float(Settings().GetDemihaut()), outward, second),
               Both);
}

void QORDim_LineGP::AddExtensionLines(const QORDimMath& geometry) {
  AddPrimitive(new DimExtensionsGP({QORMathPointf(geometry.firstPoint), QORMathPointf(geometry.firstLineEnd)},
                                   {QORMathPointf(geometry.secondPoint), QORMathPointf(geometry.secondLineEnd)},
                                   float(Settings().GetGap()), float(Settings().GetOverRun())),
               Both);
}

void QORDim_LineGP::AddToBoundingSphere(const QORMathPoint& point, float pixels) {
  sphere += QOR3DBoundingSphere(QORMathPointf(point), 1e-5f, pixels);
}

// Where the dimension believes its points to be, each with its direction and a letter: that of the sector at the
// centre.
void QORDim_LineGP::AddDebugMarkers(QORCstDimCache& cache) {
  constexpr float arrowLength = 15;
  if (!Settings().ShowDebugInfo()) return;
  const QORDimMath& geometry = cache.GetGeometry();
  char sector = char('C' + geometry.layout.sector);
  if (geometry.layout.reserved) sector = char(std::tolower(sector));

  const struct {
    const QORMathPoint &from, &to;
    const QORMathDirection& direction;
    char letter;
    const char* indent;
  } marks[] = {{geometry.centre, geometry.callout, geometry.axis, sector, ""},
               {geometry.firstPoint, geometry.firstLineEnd, geometry.firstWitness, '1', "  "},
               {geometry.secondPoint, geometry.secondLineEnd, geometry.secondWitness, '2', "    "}};

  for (auto& [from, to, direction, letter, indent] : marks) {
    auto tell = [&](const QORMathPoint& at, const char* kind) {
      AddPrimitive(QORGPFactory::UnborderdedAnnotation(at, std::string(indent) + kind + letter), Highlighted);
    };
    if (from == to) {
      tell(from, "*");
    } else {
      tell(from, "w");
      tell(to, "d");
    }
    AddPrimitive(new QOR3DFixedArrowGP(QORMathPointf(from), QORMathDirectionf(direction), arrowLength), Highlighted);
  }
}
