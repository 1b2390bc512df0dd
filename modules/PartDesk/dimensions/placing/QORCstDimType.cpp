#include "PartDesk/dimensions/placing/QORCstDimType.h"

#include <algorithm>
#include <memory>

#include "PartDesk/dimensions/drawing/QORDim_LineGP.h"
#include "PartDesk/dimensions/placing/dimension_types.h"
#include "PartDesk/dimensions/placing/filter_groups.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIDimBehavior.h"
#include "PartFacets/interfaces/QORIDimElementExtension.h"
#include "PartFacets/interfaces/QORIDimTextStyle.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORParmDictionary.h"
#include "system/catalogs.h"

QOR_REGISTER(QORCstDimType, Implementation, "RidadudovaZavuzazUI")

QORCstDimType* QORCstDimType::GetCstDimType(const QORIDimCst_var& constraint) {
  QORCstDimType* type = constraint ? constraint->GetDimBehavior() : nullptr;
  return type ? type : Error();
}

// The table has no place for code 8, and those behind it move up by one.
int QORCstDimType::GetCstDimCode(int typeCode) {
  if (typeCode >= 1 && typeCode <= 7) return typeCode;
  return typeCode >= 9 && typeCode <= 16 ? typeCode - 1 : 0;
}

// --- The text ---

static constexpr char TextCatalog[] = "QORCstDimType";

QORString QORCstDimType::NLSKeyToString(bool) const { return Name() + ".ToString"; }

// The value as it is shown; the parameter keeps what is stored.
static QORICkeParm_var MakeMultiple(const QORICkeParm_var& value, double factor) {
  return QORParmDictionary::GetVolatileFactory()->MakeOfMagnitude(value->Magnitude(), value->Name(),
                                                                  value->Value()->AsReal() * factor);
}

QORUnicodeString QORCstDimType::ToString(QORCstDimCache& cache) const {
  constexpr std::size_t mostPlaces = 9;
  static const QORUnicodeString unknown = QORMsgCatalog::BuildMessage(TextCatalog, "Unknown_value");
  const QORIDimCst_var& constraint = cache.GetConstraint();
  if (!constraint) return unknown;
  int count = 0;
  std::unique_ptr<QORICkeParm_var[]> values(constraint->ListValues(count));
  if (!count) return unknown;
  double factor = GetMagnitude(cache);
  if (cache.QueryFlags(QORCstDimCache::ValueAsShown)) factor = 1;
  std::vector<QORUnicodeString> texts;
  for (int i = 0; i < count; ++i) {
    const QORICkeParm_var& value = values[std::size_t(i)];
    texts.push_back(!value ? unknown : factor == 1 ? value->AsShown() : MakeMultiple(value, factor)->AsShown());
  }
  texts.resize(std::max(texts.size(), mostPlaces), unknown);
  QORString key = NLSKeyToString(cache.GetDimensionFlag());
  QORUnicodeString text = QORMsgCatalog::BuildMessage(TextCatalog, key, texts.data(), int(texts.size()));
  if (!(constraint->GetCstMode() == QORCstVal_Mode_Measured)) return text;
  return QORMsgCatalog::BuildMessage(TextCatalog, "Measured_value", &text, 1);
}

// --- What is drawn ---

QORDim_LineGP* QORCstDimType::MakeInit(QORCstDimCache&) const { return new QORDim_LineGP; }

QORDim_LineGP* QORCstDimType::Callout(QORCstDimCache& cache) const {
  std::unique_ptr<QORDim_LineGP> line(MakeInit(cache));
  line->Init(cache);
  return line.release();
}

// --- Where it stands ---

void QORCstDimType::EvalPosition(const QORIDimDimensionStyle_var& style, QORDimMath& geometry) {
  QORCstDimCache cache(style ? style->GetDimCst() : nullptr, style, geometry);
  EvaluatePosition(cache);
}

void QORCstDimType::GetRawPosition(const QORIDimCst_var& constraint, QORDimMath& geometry) {
  QORCstDimCache cache(constraint, constraint->GetDimensionStyle(), geometry);
  EvaluatePosition(cache);
}

void QORCstDimType::GetRawPosition(QORCstDimCache& cache) const { cache.ReadGeometry(false); }

void QORCstDimType::EvaluatePosition(QORCstDimCache& cache) const {
  GetExactPosition(cache);
  MakeText(cache);
}

// An end that lies on an element without limits may be anywhere on it: it stays where the raw position has it.
void QORCstDimType::GetExactPosition(QORCstDimCache& cache) const {
  GetRawPosition(cache);
  QORDimMath& geometry = cache.GetGeometry();
  geometry.firstLineEnd = geometry.firstPoint;
  geometry.secondLineEnd = geometry.secondPoint;
  AdjustToExactPoint(cache);
}

void QORCstDimType::PlaceByStyle(QORCstDimCache& cache) const {
  GetExactPosition(cache);
  EvaluatePositionDelta(QORCstDimOffsets(cache.GetStyle()), cache);
}

void QORCstDimType::EvaluatePositionDelta(const QORCstDimOffsets&, QORCstDimCache&) const {}

void QORCstDimType::AdjustToExactPoint(QORCstDimCache& cache) const {
  QORDimMath& geometry = cache.GetGeometry();
  QORMathPoint* const points[] = {&geometry.firstPoint, &geometry.secondPoint};
  const QORMathPoint* const ends[] = {&geometry.firstLineEnd, &geometry.secondLineEnd};
  auto& elements = cache.GetElements();
  for (std::size_t i = 0; i < std::min<std::size_t>(elements.size(), 2); ++i)
    if (QORIDimElementExtension_var extension = elements[i]) *points[i] = extension->AdjustPoint(*points[i], *ends[i]);
}

double qor::LineOffsetInForce(const QORCstDimOffsets& offsets, const QORDimMath& geometry) {
  return offsets.line != 0 ? offsets.line : geometry.GetDefaultOffset();
}

void QORCstDimType::MakeText(QORCstDimCache& cache) const {
  QORDimMath& geometry = cache.GetGeometry();
  QORCstDimOffsets offsets(cache.GetStyle());
  geometry.centre = (geometry.firstPoint + geometry.secondPoint) / 2;
  geometry.callout = geometry.centre +
                     (qor::LineOffsetInForce(offsets, geometry) + offsets.text) * geometry.firstWitness +
                     offsets.centre * QORMathDirection(geometry.axis ^ geometry.firstWitness);
}

void QORCstDimType::ComputeCacheDrag(QORCstDimCache& cache, const QORMathPoint& point, QORCstDimOffsets& offsets,
                                     int part) const {
  const QORDimMath& geometry = cache.GetGeometry();
  QORMathVector reach = point - (geometry.firstPoint + geometry.secondPoint) / 2;
  double away = reach * geometry.firstWitness;
  offsets.centre = reach * QORMathDirection(geometry.axis ^ geometry.firstWitness);
  if (part & QORDim_LineGP::TextPart)
    offsets.text = away - qor::LineOffsetInForce(offsets, geometry);
  else
    offsets.line = away;
}

QORMathVector QORCstDimType::GetDeltaVector(QORCstDimCache&) const { return {}; }

// --- The filter ---

int QORCstDimType::IsTypeFiltered() const { return !qor::IsFilterGroupShown(filterGroup); }

int QORCstDimType::SetTypeFiltering(int group) {
  int changed = filterGroup != group;
  filterGroup = group;
  return changed;
}
