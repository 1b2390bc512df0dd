// Which feature supports a selection: the one in whose result its cells are looked up from now on.
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"

using namespace ElementType;

namespace {
struct Classified {
  QORMfBRepType type;  // the one that plain and border or wire elements go with
  bool canBeRelimited;
};

constexpr Classified elements[] = {{BRepType::Functional, true},  {BRepType::Functional, true},
                                   {BRepType::Functional, false}, {BRepType::Border, false},
                                   {BRepType::Border, false},     {BRepType::Wire, false},
                                   {BRepType::Wire, false}};

const Classified* Find(QORMfBRepAccessElementType element) {
  return element >= 0 && element < int(std::size(elements)) ? &elements[element] : nullptr;
}

// The first flag that is set decides; the last row is for none.
struct Choice {
  unsigned long flag;
  QORISpecObject_var (*find)(QORIBRepAccess& access);
};

QORISpecObject_var Initial(QORIBRepAccess& access) { return access.GetInitialFeature(); }

QORISpecObject_var Selecting(QORIBRepAccess& access) { return access.GetSelectingFeature(); }

QORISpecObject_var Last(QORIBRepAccess& access) { return access.GetLastFeature(); }

QORISpecObject_var None(QORIBRepAccess&) { return nullptr; }

template <auto Find>
QORISpecObject_var ResultOf(QORIBRepAccess& access) {
  return QORMfBRepUtils::GetResultFeature(Find(access));
}

constexpr unsigned long Default = ~0ul;
constexpr Choice functional[] = {{MfInitialFeatureSupport, Initial},
                                 {MfSelectingFeatureSupport, Selecting},
                                 {MfLastFeatureSupport, Last},
                                 {MfNoFeatureSupport, None},
                                 {Default, Initial}},
                 relimited[] = {{MfSelectingFeatureSupport, Selecting},
                                {MfLastFeatureSupport, ResultOf<Last>},
                                {MfInitialFeatureSupport, ResultOf<Initial>},
                                {MfNoFeatureSupport, None},
                                {Default, Selecting}};

// Where a B-Rep feature was selected itself, the element that it stands for is the better support.
QORISpecObject_var Choose(const Choice (&choices)[5], const QORIBRepAccess_var& access, unsigned long flags) {
  if (!access) return nullptr;
  auto* choice = choices;
  while (choice->flag != Default && !(flags & choice->flag)) ++choice;
  QORISpecObject_var found = choice->find(*access.operator->());
  QORIGeometricalElement_var element = QORIMfBRep_var(found) ? QORMfBRepUtils::GetSupportElement(found) : nullptr;
  return element ? QORISpecObject_var(element) : found;
}
}  // namespace

QORBaseUnknown_var QORMfBRepUtils::GetFunctionalSupport(const QORIBRepAccess_var& access,
                                                        const QORBaseUnknown_var& preset, unsigned long flags) {
  return preset ? preset : Choose(functional, access, flags);
}

QORBaseUnknown_var QORMfBRepUtils::GetRelimitedSupport(const QORIBRepAccess_var& access,
                                                       const QORBaseUnknown_var& preset, unsigned long flags) {
  if (!preset) return Choose(relimited, access, flags);
  if (QORISpecAttribute_var(preset)) return preset;
  QORISpecObject_var feature = preset;
  if (!feature) qor::Raise(new QORMfErrInternalError("support not recognized "));
  return GetResultFeature(feature);
}

// BRepType::Border and wire edges are relimited, their vertices are not.
static bool IsRelimited(QORMfBRepType type, QORMfBRepAccessElementType element) {
  return type == BRepType::Relimited ||
         ((type == BRepType::Border || type == BRepType::Wire) && (element == BorderEdge || element == WireEdge));
}

static bool HasSupport(QORMfBRepType type, QORMfBRepAccessElementType element) {
  if (type == BRepType::Functional || type == BRepType::Relimited) return true;
  const Classified* classified = Find(element);
  if (!classified || classified->type == BRepType::Functional) return false;
  return type == BRepType::Border || (type == BRepType::Wire && classified->type == BRepType::Wire);
}

QORISpecObject_var QORMfBRepUtils::GetSupportFeature(const QORIBRepAccess_var& access, QORMfBRepType type,
                                                     const QORBaseUnknown_var& preset, unsigned long flags) {
  QORMfBRepAccessElementType element = access ? access->GetBRepElementType() : NoElement;
  if (!HasSupport(type, element)) return nullptr;
  QORBaseUnknown_var support = IsRelimited(type, element) ? GetRelimitedSupport(access, preset, flags)
                                                          : GetFunctionalSupport(access, preset, flags);
  QORISpecAttribute_var attribute = support;
  return attribute && attribute->TestValue() ? attribute->GetSpecObject() : QORISpecObject_var(support);
}

QORISpecObject_var QORMfBRepUtils::GetSelectingFeature(const QORIBRepAccess_var& access) {
  MfAssert(access, "!!brep");
  return access->GetSelectingFeature();
}

// --- Kinds of elements and of B-Rep features ---

bool QORMfBRepUtils::IsCompatibleElementType(QORMfBRepType type, QORMfBRepAccessElementType element) {
  const Classified* classified = Find(element);
  return classified && classified->type == (type == BRepType::Relimited ? BRepType::Functional : type);
}

QORMfBRepType QORMfBRepUtils::GetSelectionKind(QORMfBRepAccessElementType element, int relimited) {
  const Classified* classified = Find(element);
  if (!classified) return BRepType::NoType;
  return relimited && classified->canBeRelimited ? BRepType::Relimited : classified->type;
}

// Whatever goes wrong on the way: the cell is not there.
QORMfBRepAccessElementType QORMfBRepUtils::GetAccessElementType(const QORIBRepAccess_var& access, QORMfBRepType type,
                                                                const QORBaseUnknown_var& preset, unsigned long flags) {
  QORMfBRepAccessElementType element = NoElement;
  if (!access) return element;
  Flush(qor::Guard([&] {
    QORCell_var cell = access->GetSelectingCell();
    QORBrpScope* scope = GetFeatureScope(GetSupportFeature(access, type, preset, flags), nullptr);
    QORBody_var body = scope ? GetBodyOfScope(scope) : nullptr;
    Objects domains;
    if (cell && body) QORMfTopoServices::GetDomain(cell, body, domains);
    if (domains.Size()) element = QORMfTopoServices::GetBRepAccessElementType(cell, body);
  }));
  return element;
}
