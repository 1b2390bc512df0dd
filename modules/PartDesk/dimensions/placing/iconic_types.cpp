// Constraints without a value are icons at the elements that they bind.
#include "PartDesk/dimensions/drawing/QORD3DynamicIconGP.h"
#include "PartDesk/dimensions/drawing/QORDim_LineGP.h"
#include "PartDesk/dimensions/drawing/QORGPFactory.h"
#include "PartDesk/dimensions/placing/dimension_types.h"
#include "PartDesk/dimensions/placing/element_geometry.h"
#include "PartFacets/interfaces/QORIDimElementExtension.h"
#include "PartFacets/interfaces/QORIDimIconPlug.h"
#include "PartPrefs/settings/QORVisuCstSettings.h"

QOR_REGISTER(QORCstDimIconicBase, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimIconicTwoElements, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimIconicNElements, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimIconicOneElement, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimConcentric, Implementation, "RidadudovaZavuzazUI")

using Group = QORDim_LineGP::Group;

static bool ShowsLines() { return QORVisuCstSettings::GetVisuCstSettings()->ShowIconicLine(); }

static QORGPIconAttributes AttributesOf(QORCstDimCache& cache) {
  QORGPIconAttributes attributes;
  int red, green, blue;
  if (cache.GetColor(red, green, blue)) attributes.SetColor(red, green, blue);
  return attributes;
}

namespace {
// Its first primitives are the icons of the elements, in their order.
class IconLine : public QORDim_LineGP {
 public:
  QORMathPoint GetDragPoint(int part, QORCstDimCache&, const QORMathPoint& otherwise) const override {
    auto& entries = GetEntries();
    bool exists = part >= 0 && part < int(entries.size());
    auto* icon = exists ? dynamic_cast<const QORD3DynamicIconGP*>(entries[std::size_t(part)].primitive) : nullptr;
    QORMathPoint point = otherwise;
    if (icon) icon->GetPoint().GetValue(point);
    return point;
  }
};
}  // namespace

// Axes of a sketch and third elements show their icon only while the constraint is highlighted.
QORDim_LineGP* QORCstDimIconicBase::MakeInit(QORCstDimCache& cache) const {
  auto* line = new IconLine;
  QORGPIconAttributes attributes = AttributesOf(cache);
  std::vector<QORMathPoint> plain;
  auto& elements = cache.GetElements();
  for (std::size_t i = 0; i < elements.size(); ++i) {
    QORIDimElementExtension_var extension = elements[i];
    bool isAside = i == 2 || qor::IsSketchDirection(elements[i]);
    QORIDimIconPlug_var plug = extension && !isAside ? extension->GetIconPlug() : nullptr;
    if (plug) {
      line->AddPrimitive(QORGPFactory::Icon(plug->AddIcon(cache.GetConstraint()->GetImpl()), icon, attributes),
                         Group::Both);
      continue;
    }
    plain.push_back(qor::ReadElement(elements[i]).centre);
    line->AddPrimitive(QORGPFactory::Icon(plain.back(), icon, attributes, 0, 0),
                       isAside ? Group::Highlighted : Group::Both);
  }
  if (plain.size() == 2 && ShowsLines()) line->AddPrimitive(QORGPFactory::Line(plain[0], plain[1]), Group::Highlighted);
  AddMore(*line, cache);
  return line;
}

void QORCstDimIconicBase::GetRawPosition(QORCstDimCache& cache) const {
  QORDimMath& geometry = cache.GetGeometry();
  auto& elements = cache.GetElements();
  std::vector<qor::ElementGeometry> read;
  for (const QORBaseUnknown_var& element : elements) read.push_back(qor::ReadElement(element));
  if (read.empty()) return;
  const qor::ElementGeometry &first = read[0], &second = read.size() > 1 ? read[1] : first,
                             &middle = read.size() > 2 ? read[2] : first;
  geometry.centre = geometry.callout = middle.centre;
  geometry.axis = middle.direction;
  geometry.firstPoint = geometry.firstLineEnd = first.centre;
  geometry.secondPoint = geometry.secondLineEnd = second.centre;
  geometry.firstWitness = first.normal;
}

void QORCstDimIconicBase::ComputeCacheDrag(QORCstDimCache& cache, const QORMathPoint& point, QORCstDimOffsets&,
                                           int part) const {
  auto& elements = cache.GetElements();
  if (part < 0 || part > 1 || part >= int(elements.size())) return;
  QORIDimElementExtension_var extension = elements[std::size_t(part)];
  if (QORIDimIconPlug_var plug = extension ? extension->GetIconPlug() : nullptr) plug->MoveTo(point);
}

// Which two elements the third one relates.
void QORCstDimIconicNElements::AddMore(QORDim_LineGP& line, QORCstDimCache& cache) const {
  if (ShowsLines()) line.AddLine(cache.GetGeometry().firstPoint, cache.GetGeometry().secondPoint);
}

void QORCstDimIconicOneElement::GetRawPosition(QORCstDimCache& cache) const {
  QORDimMath& geometry = cache.GetGeometry();
  if (cache.GetElements().empty()) {
    cache.ReadGeometry(false);
  } else {
    qor::ElementGeometry read = qor::ReadElement(cache.GetElements()[0]);
    geometry.firstPoint = read.first;
    geometry.secondPoint = read.second;
    geometry.centre = read.centre;
    geometry.firstWitness = read.direction;
    geometry.axis = read.normal;
  }
  geometry.callout = geometry.centre;
  geometry.firstLineEnd = geometry.firstPoint;
  geometry.secondLineEnd = geometry.secondPoint;
}

// Below the icons of the elements, which stand above their common centre.
void QORCstDimConcentric::AddMore(QORDim_LineGP& line, QORCstDimCache& cache) const {
  line.AddPrimitive(QORGPFactory::Icon(cache.GetGeometry().centre, icon, AttributesOf(cache), -8, -8), Group::Both);
}
