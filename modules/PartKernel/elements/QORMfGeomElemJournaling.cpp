#include "PartKernel/elements/QORMfGeomElemJournaling.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfHiddenGeomElt.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/traces/QORMfTrace.h"

QOR_REGISTER(QORMfGeomElemJournaling, DataExtension, "RidadudovaZavuzaz", "GeometricalElement")
QOR_ANSWERS(QORMfGeomElemJournaling, QORIJournalingSpec)

// The feature that the name begins with: the master of a slave, the support of a selection, else the feature itself.
static QORISpecObject_var MasterOf(const QORISpecObject_var& feature) {
  QORISlaveGeometry_var slave = feature;
  QORISpecObject_var master = slave                     ? (slave->IsSlave() ? slave->IsSlaveTo() : nullptr)
                              : QORIMfBRep_var(feature) ? QORISpecObject_var(QORMfBRepUtils::GetSupportElement(feature))
                                                        : nullptr;
  return master ? master : feature;
}

static QORUnicodeString NameBelow(const QORISpecObject_var& feature, const QORISpecObject_var& master) {
  if (master == feature) return feature->GetName();
  bool isResult = QORISlaveGeometry_var(feature) && QORMfBRepUtils::GetResultFeature(master) == feature;
  return master->GetName() + "_" + (isResult ? "ResultOUT" : feature->GetName());
}

HRESULT QORMfGeomElemJournaling::GetJournalingName(QORUnicodeString& name) {
  QORError* error = qor::Guard([&] {
    QORISpecObject_var master = MasterOf(GetImpl());
    QORUnicodeString found = NameBelow(GetImpl(), master);
    if (QORIMfHiddenGeomElt_var hidden = master) {
      QORISpecObject_var visible;
      hidden->GetVisibleElement(visible);
      if (!visible) qor::Raise(new QORMfErrInternalError("final master feature not found"));
      found = visible->GetName() + "_" + found;
    }
    name = found;
  });
  if (error) QORMfTrace::trace << comError << " Invalid JournalingName (#" << QORMfGetDiezele(GetImpl()) << ")" << endl;
  Flush(error);
  return error ? E_FAIL : S_OK;
}
