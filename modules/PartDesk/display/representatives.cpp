// What stands for an element of a part in the picture, and which feature a picked face belongs to.

#include "PartDesk/interfaces/QORI3DToolVisu.h"
#include "PartDesk/interfaces/QORIDecodeMethod.h"
#include "PartDesk/interfaces/QORIMMUIRestore.h"
#include "PartDesk/interfaces/QORIVisuRepresentative.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartDesk/services/hierarchies.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "geometry/QORBody.h"
#include "system/component/direct_answers.h"
#include "system/errors.h"

class QORMechGeomVisuRep : public qor::Answers<qor::Object, QORIVisuRepresentative> {
  QOR_CLASS(QORMechGeomVisuRep, QORBaseUnknown)
  HRESULT GetRepresentative(QORISpecObject_var& feature, QORBaseUnknown_var& body) override;

 private:
  QORISpecObject_var FindShapeInPicture() const;
};
QOR_REGISTER(QORMechGeomVisuRep, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement")
QOR_ANSWERS_DIRECTLY(QORMechGeomVisuRep, QORIVisuRepresentative)

// The one that the nearest body above draws; a body that another one took in draws none.
QORISpecObject_var QORMechGeomVisuRep::FindShapeInPicture() const {
  for (QORISpecObject_var father = GetVisuFather(GetImpl()); father; father = GetVisuFather(father)) {
    QORI3DToolVisu_var display = father;
    if (QORBaseUnknown_var shape = display ? display->GetCurrentSolid() : nullptr) return shape;
  }
  return nullptr;
}

HRESULT QORMechGeomVisuRep::GetRepresentative(QORISpecObject_var& feature, QORBaseUnknown_var& body) {
  feature = nullptr;
  body = nullptr;
  bool isSolid = QORMuiGeometryOwner(GetImpl()).IsSolid();
  QORISpecObject_var shape = isSolid ? FindShapeInPicture() : QORISpecObject_var(GetImpl());
  if (!shape) return E_FAIL;
  QORIShapeFeatureBody_var member = isSolid ? shape : nullptr;
  QORISpecObject_var result = !isSolid ? shape : member ? member->GetResultOUT() : nullptr;
  QORListValQORBaseUnknown_var bodies = qor::ResultsOf(result, QORBody::ClassName());
  if (!bodies.Size()) return S_OK;
  feature = shape;
  body = bodies[1];
  return S_OK;
}

class QORMechGeomDecodeMethod : public qor::Answers<qor::Object, QORIDecodeMethod> {
  QOR_CLASS(QORMechGeomDecodeMethod, QORBaseUnknown)
  HRESULT Decode(QORIBRepAccess* access, QORISpecObject_var& feature) override;
};
QOR_REGISTER(QORMechGeomDecodeMethod, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement3D")
QOR_ANSWERS_DIRECTLY(QORMechGeomDecodeMethod, QORIDecodeMethod)

static bool IsAShape(const QORBaseUnknown_var& element) {
  QORIMf3DBehavior_var behavior = element;
  return !behavior || behavior->IsAShape() >= 0;
}

HRESULT QORMechGeomDecodeMethod::Decode(QORIBRepAccess* access, QORISpecObject_var& feature) {
  feature = GetImpl();
  if (IsAShape(GetImpl())) return feature ? S_OK : E_FAIL;
  if (!access) return E_FAIL;
  QORISpecObject_var origin;
  Flush(qor::Guard([&] { origin = access->GetInitialFeature(); }));
  if (origin && !IsAShape(origin)) feature = origin;
  return feature ? S_OK : E_FAIL;
}

// A constraint that an undo brought back follows its elements again.
class QORMechCstRestore : public qor::Answers<qor::Object, QORIMMUIRestore> {
  QOR_CLASS(QORMechCstRestore, QORBaseUnknown)

  int Restore() override {
    if (QORICst_var constraint = GetImpl()) constraint->Subscribe();
    return 0;
  }
};
QOR_REGISTER(QORMechCstRestore, DataExtension, "RidadudovaZavuzazUI", "ConstraintPRT")
QOR_ANSWERS(QORMechCstRestore, QORIMMUIRestore)
