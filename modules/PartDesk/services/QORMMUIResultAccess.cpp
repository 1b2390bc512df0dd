#include "PartDesk/services/QORMMUIResultAccess.h"

#include "PartDesk/interfaces/QORIMMResultAccess.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORISpecObject.h"
#include "system/dictionary.h"

static GUID resultInterface = QORIMMResultAccess::Id;

const GUID& QORMMUIResultAccess::GetInterface() { return resultInterface; }

void QORMMUIResultAccess::SetInterface(const GUID& id) {
  for (auto* type = qor::FindMetaObject(id); type; type = type->base)
    if (type == QORIResultAccess::MetaObject()) resultInterface = id;
}

class QORGeomResultAccess : public qor::Answers<qor::Object, QORIMMResultAccess> {
  QOR_CLASS(QORGeomResultAccess, QORBaseUnknown)

  HRESULT GetFeature(QORISpecObject_var& feature) override {
    feature = GetImpl();
    return S_OK;
  }

  HRESULT GetResult(QORISpecObject_var& result) override {
    QORIShapeFeatureBody_var shape = GetImpl();
    if (!shape) return GetFeature(result);
    result = shape->GetResultOUT();
    return S_OK;
  }
};
QOR_REGISTER(QORGeomResultAccess, CodeExtension, "RidadudovaZavuzazUI", "GeometricalElement")
QOR_ANSWERS(QORGeomResultAccess, QORIMMResultAccess)
