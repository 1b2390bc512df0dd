#include "PartKernel/solving/ordering/QORCppCst.h"

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "products/QORIMove.h"

QOR_REGISTER(QORCppCst, Implementation, "RidadudovaZavuzaz")
QOR_ANSWERS(QORCppCst, QORICst)
QOR_ANSWERS(QORCppCst, LifeCycleObject)

QOR_REGISTER(QORCppCstToValid, Implementation, "RidadudovaZavuzaz")

using Objects = QORListValQORBaseUnknown_var;

QORUnicodeString QORCppCst::GetCstMode() const { return QORCstVal_Mode_Constrained; }

// --- Elements ---

QORIMechanicalImport_var QORCppCst::Import() const {
  if (QORIMechanicalImport_var import = elements[0]) return import;
  QORIMfBRep_var selection = elements[0];
  return selection ? selection->GetSupport() : nullptr;
}

QORBaseUnknown_var QORCppCst::GetElement1() const {
  QORIMechanicalImport_var import = Import();
  return import ? import->GetRelayFeature() : elements[0];
}

QORBaseUnknown_var QORCppCst::GetElement(int index) const {
  if (index == 1) return GetElement1();
  return index == 2 || index == 3 ? elements[std::size_t(index) - 1] : nullptr;
}

Objects QORCppCst::GetElements() const {
  Objects given{GetElement1()};
  for (int i : {1, 2})
    if (elements[std::size_t(i)]) given.Append(elements[std::size_t(i)]);
  return given;
}

void QORCppCst::GetElements(QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                            QORBaseUnknown_var& element3) const {
  element1 = GetElement1();
  element2 = elements[1];
  element3 = elements[2];
}

void QORCppCst::SetElement(int index, const QORBaseUnknown_var& element) {
  if (index >= 1 && index <= 3) elements[std::size_t(index) - 1] = element;
}

// --- Blocs ---

void QORCppCst::GetBlocs(Objects& blocs1, Objects& blocs2, Objects& blocs3) const {
  blocs1 = GetBloc1();
  blocs2 = GetBloc2();
  if (QORIMove_var(elements[0])) blocs3 = qor::MovablesOf(elements[0]);
}

Objects QORCppCst::GetBloc(const int& index) const {
  return index == 1 ? GetBloc1() : index == 2 ? GetBloc2() : index == 3 ? qor::MovablesOf(elements[0]) : Objects();
}

// --- Blocs of two elements that are tried ---

QORCppCstToValid::QORCppCstToValid(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                   const QORBaseUnknown_var& element3)
    : QORCppCst(CstType_On, element1, element2, element3) {
  TracedCall call("QORCppCstToValid", element1, element2, element3);
  FindBlocs();
}

// Below the part, which itself does not move.
static Objects TopmostBloc(const QORIBloc_var& bloc) {
  Objects fathers = bloc->ListFatherBlocs();
  return {fathers.Size() > 1 ? fathers[fathers.Size() - 1] : bloc};
}

void QORCppCstToValid::FindBlocs() {
  blocs1 = qor::MovablesOf(elements[0]);
  blocs2 = qor::MovablesOf(elements[1]);
  for (const QORBaseUnknown_var& object : blocs1)
    if (blocs2.Locate(object)) return;
  QORIBloc_var first = blocs1.First(), second = blocs2.First();
  if (first && second) {
    QORIBloc_var below1, below2;
    if (FindRootBloc(first, second, below1, below2) && below1 && below2) {
      blocs1 = {below1};
      blocs2 = {below2};
    }
  } else if (first) {
    blocs1 = TopmostBloc(first);
  } else if (second) {
    blocs2 = TopmostBloc(second);
  }
  ReplaceAxesBySketches(blocs1);
  ReplaceAxesBySketches(blocs2);
}
