// What a change of activity does to solids in a body: whoever builds on the solid builds again.
#include "PartKernel/elements/QORMf3DGeomEltProperties.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORISpecObject.h"

class QORMfSolidGeomProperties : public QORMf3DGeomEltProperties {
  QOR_CLASS(QORMfSolidGeomProperties, QORMf3DGeomEltProperties)

  int ApplyActivation() override { return RebuildNext(); }

  int ApplyInactivation() override { return RebuildNext(); }

 private:
  int RebuildNext() {
    QORIShapeFeatureBody_var member = GetImpl();
    if (QORISpecObject_var next = member ? member->GetNextShape() : nullptr) next->SetUpToDate(0);
    return 0;
  }
};
QOR_REGISTER(QORMfSolidGeomProperties, DataExtension, "RidadudovaZavuzaz", "Solid")
QOR_ANSWERS(QORMfSolidGeomProperties, QORIMechanicalActivity)
