#include "PartKernel/propagation/QORMfPropagation.h"

#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/reference_words.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "geometry/QORBody.h"

QOR_REGISTER(QORMfPropagation, DataExtension, "RidadudovaZavuzaz", "FeaturePropagation")
QOR_ANSWERS(QORMfPropagation, QORIMfPropagation)
QOR_ANSWERS(QORMfPropagation, QORIDump)

QORIMfSuperBRepFeature_var QORMfPropagation::GetSuperBRepFeature() const {
  QORISpecObject_var father = GetFather();
  if (!father) MfRefuse("Porpagation does nt aggregated");
  QORIMfSuperBRepFeature_var owner = father;
  if (!owner) MfRefuse("Feature SuperBRep doesnt exist");
  return owner;
}

int QORMfPropagation::GetNbInits() { return GetSuperBRepFeature()->GetNbInits(); }

int QORMfPropagation::GetCells(int index, QORBrpScope* scope, Cells& cells) {
  return GetSuperBRepFeature()->GetCells(index, scope, cells);
}

QORBody_var QORMfPropagation::GetBody(QORBrpScope* scope) { return GetSuperBRepFeature()->GetBody(scope); }

int QORMfPropagation::ResolveInitialCells(QORBrpScope* scope, Cells& cells, QORMfResolution resolution) {
  return GetSuperBRepFeature()->ResolveInitialCells(scope, cells, resolution);
}

QORIMfBRep_var QORMfPropagation::GetInitialBRep() { return GetSuperBRepFeature()->GetInitialBRep(); }

QORNamingReference* QORMfPropagation::GetNamingReference() {
  return QORMfBRepResolve::GetPropagationNamingReference(GetJournalingName());
}

int QORMfPropagation::IsSame(const QORIMfPropagation_var& other) {
  return other && other->GetJournalingName() == GetJournalingName();
}

QORUnicodeString QORMfPropagation::GetJournalingName() { return strMfNonePropagation; }

void QORMfPropagation::Resolve(QORBrpScope* scope, Cells& cells, QORMfResolution resolution) {
  Cells initial;
  ResolveInitialCells(scope, initial, resolution);
  cells.Append(initial);
}

void QORMfPropagation::ResolveSecours(QORBrpScope*, Cells& fallbackCells, Cells& cells, QORMfResolution) {
  cells.Append(fallbackCells);
}

void QORMfPropagation::Dump(int) {
  QORMfTrace& out = QORMfTrace::trace;
  QORError* error = qor::Guard([&] {
    out << enter << "--- Dump Feature Propagation ------" << endl;
    out << comment << "name           : " << GetName() << endl;
    out << comment << "SuperBRep      : " << QORISpecObject_var(GetSuperBRepFeature())->GetName() << endl;
    out << comment << "initial BRep   : " << QORISpecObject_var(GetInitialBRep())->GetName() << endl;
    out << comment << "nb Inits       : " << GetNbInits() << endl;
    out << leave << "--- Dump Feature Propagation -------" << endl;
  });
  if (error) out << comError << "Dump Feature Propagation  (Catchee)" << endl;
  Flush(error);
}
