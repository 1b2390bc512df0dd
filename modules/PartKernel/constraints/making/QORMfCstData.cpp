#include "PartKernel/constraints/making/QORMfCstData.h"

#include "PartKernel/constraints/making/cst_type_rules.h"
#include "PartKernel/interfaces/QORICstElement.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "features/startups.h"
#include "products/QORIMove.h"
#include "system/errors.h"

QOR_REGISTER(QORMfCstData, DataExtension, "RidadudovaZavuzaz", "ConstraintType")
QOR_ANSWERS(QORMfCstData, QORICstData)

QORISpecObject_var QORMfCstData::GetStartUp() {
  QORISpecObject_var type = GetImpl();
  if (!Rules()) return type;
  QORUnicodeString builtAs = QORUnicodeString("CstType_") + Rules()->builtAs;
  return FindStartUp(QORISpecObject::ClassName(), builtAs, builtAs, type->GetFeatContainer());
}

int QORMfCstData::GetNbElements() { return Rules() ? Rules()->elements : 0; }

QORListValQORUnicodeString QORMfCstData::ListAttributes(QORFeatureType kind1, QORFeatureType kind2) {
  if (!Rules() || !Rules()->attributes) return {};
  return Rules()->attributes(kind1, kind2);
}

QORListValQORUnicodeString QORMfCstData::ListValueMagnitudes() {
  QORListValQORUnicodeString magnitudes;
  if (Rules())
    for (auto& [magnitude, name] : Rules()->values) magnitudes.Append(magnitude);
  return magnitudes;
}

QORListValQORUnicodeString QORMfCstData::ListValueNames() {
  QORListValQORUnicodeString names;
  if (Rules())
    for (auto& [magnitude, name] : Rules()->values) names.Append(name);
  return names;
}

QORCstElemValidity QORMfCstData::ValidElements(QORListValQORBaseUnknown_var elements, int dimension) {
  TracedCall call("ValidElements", elements);
  const CstTypeRules* rules = Rules();
  if (!rules) return call.Answer(NoConstraint);
  QORCstElemValidity validity = ComputeValidity(rules->modes, ValidElems(rules->checkedElements, elements));
  if (validity == NoConstraint || dimension != 3 || !rules->inSpace) return call.Answer(validity);
  validity = ComputeValidity(validity, rules->inSpace([&](int element) {
    QORFeatureType kind = QORFeatureType_None;
    if (element <= elements.Size()) QORFGetType(elements[element], kind, 1, nullptr);
    return kind;
  }));
  return call.Answer(rules->solvedElements ? ValidSolve(rules->solvedElements, elements, validity) : validity);
}

QORCstElemValidity QORMfCstData::ValidElems(int count, QORListValQORBaseUnknown_var elements) {
  TracedCall call("ValidElems", elements);
  if (elements.Size() < count) return call.Answer(NoConstraint);
  for (int i = 1; i <= count; ++i)
    if (!QORICstElement_var(elements[i])) return call.Answer(NoConstraint);
  switch (count) {
    case 1:
      return call.Answer(QORICstElement_var(elements[1])->ValidElement());
    case 2:
      return call.Answer(QORICstElement_var(elements[1])->ValidElement(elements[2]));
    case 3:
      return call.Answer(QORICstElement_var(elements[1])->ValidElement(elements[2], elements[3]));
    default:
      return call.Answer(NoConstraint);
  }
}

// The values of the enumeration are bits: 1 for measuring, 2 for driving.
QORCstElemValidity QORMfCstData::ComputeValidity(QORCstElemValidity required, QORCstElemValidity found) {
  TracedCall call("ComputeValidity", required, found);
  return call.Answer(QORCstElemValidity(required & found));
}

QORCstElemValidity QORMfCstData::ValidSolve(int count, QORListValQORBaseUnknown_var elements,
                                            QORCstElemValidity validity) {
  TracedCall call("ValidSolve", elements);
  if (validity == NoConstraint) return call.Answer(NoConstraint);
  if (validity == MeasuredOnly || !elements.Size()) return call.Answer(MeasuredOnly);
  QORCstElemValidity solved = MeasuredOnly;
  if (QORError* error = qor::Guard([&] { solved = TestSolve(count, elements, validity); })) {
    Flush(error);
    solved = MeasuredOnly;
  }
  return call.Answer(solved);
}

QORCstElemValidity QORMfCstData::TestSolve(int count, const QORListValQORBaseUnknown_var& elements,
                                           QORCstElemValidity validity) {
  auto nothingMoves = [validity](const char* reason) {
    QORMfStatic::TraceCst(reason, 0);
    return validity;
  };
  QORListValQORBaseUnknown_var movable = qor::MovablesOf(elements[1]);
  if (!movable.Size()) return nothingMoves("ValidSolve (1)");
  for (int i = 2; i <= count; ++i) {
    if (!QORIMove_var(elements[i])) return nothingMoves("ValidSolve (3)");
    if (!qor::MovablesOf(elements[i]).Size()) return nothingMoves("ValidSolve (2)");
  }
  QORIExtBloc_var bloc = movable[1];
  QORRawCollint counts;
  counts.Append(count);
  return bloc && bloc->TestOrderCsts(elements, counts) == 0 ? validity : MeasuredOnly;
}
