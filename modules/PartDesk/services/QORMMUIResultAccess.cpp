#include "PartDesk/services/QORMMUIResultAccess.h"

#include "PartDesk/interfaces/QORIMMResultAccess.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "system/dictionary.h"

static GUID resultInterface = QORIMMResultAccess::Id;

const GUID& QORMMUIResultAccess::GetInterface() { return resultInterface; }

void QORMMUIResultAccess::SetInterface(const GUID& id) {
  for (auto* type = qor::FindMetaObject(id); type; type = type->base)
    if (type == QORIResultAccess::MetaObject()) resultInterface = id;
}

static QORISpecObject_var Read(const QORBaseUnknown_var& element,
                               HRESULT (QORIResultAccess::*which)(QORISpecObject_var&)) {
  void* answer = nullptr;
  if (!element || element->QueryInterface(resultInterface, &answer) != S_OK) return nullptr;
  QORBaseUnknown_var held = qor::Take(static_cast<QORBaseUnknown*>(answer));
  QORISpecObject_var feature;
  if (auto* access = dynamic_cast<QORIResultAccess*>(held.Get())) (access->*which)(feature);
  return feature;
}

QORISpecObject_var QORMMUIResultAccess::GetFeature(const QORBaseUnknown_var& element) {
  return Read(element, &QORIResultAccess::GetFeature);
}

QORISpecObject_var QORMMUIResultAccess::GetResult(const QORBaseUnknown_var& element) {
  return Read(element, &QORIResultAccess::GetResult);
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
