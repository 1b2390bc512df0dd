#include "PartDesk/dimensions/drawing/QORCstDimCache.h"

#include "PartDesk/dimensions/placing/QORCstDimType.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartPrefs/settings/QORVisuCstSettings.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIContainer.h"
#include "knowledge/outside/QORI2DCstDiagnostic.h"
#include "scene/QORGraphicPrimitive.h"

QORCstDimCache::QORCstDimCache(const QORIDimCst_var& constraint)
    : QORCstDimCache(constraint, constraint ? constraint->GetDimensionStyle() : nullptr, own) {}

QORCstDimCache::QORCstDimCache(const QORIDimCst_var& constraint, const QORIDimDimensionStyle_var& style,
                               QORDimMath& geometry)
    : constraint(constraint),
      style(style),
      type(QORCstDimType::GetCstDimType(constraint)->RealType(constraint)),
      geometry(geometry) {}

QORDimMath& QORCstDimCache::ReadGeometry(bool angular) {
  if (constraint) constraint->ComputeDimMath(geometry, angular);
  return geometry;
}

const std::vector<QORBaseUnknown_var>& QORCstDimCache::GetElements() {
  if (elements) return *elements;
  elements.emplace();
  QORBaseUnknown_var all[3];
  int count = 0;
  if (constraint) constraint->GetElements(nullptr, count, all);
  for (const QORBaseUnknown_var& element : all)
    if (element) elements->push_back(element);
  return *elements;
}

int QORCstDimCache::GetStatus() {
  if (!status) status = constraint ? constraint->ReadStatus() : 0;
  return *status;
}

bool QORCstDimCache::GetDimensionFlag() {
  if (!(asked & Dimension)) {
    asked |= Dimension;
    if (constraint && constraint->GetDimensionFlag()) answered |= Dimension;
  }
  return answered & Dimension;
}

int QORCstDimCache::QueryFlags(int mask) {
  if (mask & Dimension) GetDimensionFlag();
  if (int missing = mask & ~asked; missing && constraint) {
    int flags = 0;
    constraint->UpdateFlags(flags, missing);
    answered |= flags & missing;
    asked |= missing;
  }
  return answered & mask;
}

void QORCstDimCache::KeepFlagsOf(const QORCstDimCache& former) {
  asked = former.asked;
  answered = former.answered;
}

bool QORCstDimCache::GetColor(int& red, int& green, int& blue) {
  constexpr int overConstrained = 255;
  if (QueryFlags(Inactive)) return false;
  QORI2DCstDiagnostic_var diagnostic = constraint;
  int state = diagnostic && diagnostic->IsOverConstrained() ? overConstrained : GetStatus();
  const int* color = QORVisuCstSettings::GetVisuCstSettings()->ColorStatus(state);
  red = color[0];
  green = color[1];
  blue = color[2];
  return true;
}

void QORCstDimCache::HighlightElements() {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (!editor) return;
  for (const QORBaseUnknown_var& element : GetElements())
    if (auto path = qor::Take(QORMMUIServices(element).MakePathElement(element))) editor->GetPSO()->AddElement(path);
}
