// Makes features of the types that "Material.feat" declares.
#include "FinishModel/shared/trace.h"
#include "features/QORICatalogManager.h"
#include "features/documents/QORExtensionAdapter.h"
#include "features/startups.h"
#include "knowledge/outside/QORIFeatureFactory.h"
#include "system/errors.h"

class QORMatFeatureFactory : public qor::Answers<QORExtensionAdapter, QORIFeatureFactory> {
  QOR_CLASS(QORMatFeatureFactory, QORExtensionAdapter)

  QORISpecObject_var CreateFeature(const QORUnicodeString& name, const QORUnicodeString& type) override {
    QORISpecObject_var startUp = Find(type);
    if (!startUp) {
      QORICatalogManager_var catalogs = GetImpl();
      if (catalogs) catalogs->OpenCatalog("Material.feat", QORIContainer::ClassName());
      startUp = Find(type);
    }
    if (!startUp) {
      materials::Trace("(QORMatFeatureFactory::CreateFeature) ERROR: Startup '", type,
                       "' not found in catalog 'Material.feat'\n");
      qor::Raise(new QORInputError("UnknownType", "QORMatMaterial"));
    }
    return qor::Take(startUp->Instanciate(name, GetImpl(), 0));
  }

 private:
  QORISpecObject_var Find(const QORUnicodeString& type) const {
    return FindStartUp(QORISpecObject::ClassName(), "", type, GetImpl());
  }

  materials::Lifetime lifetime{"QORMatFeatureFactory"};
};
QOR_REGISTER(QORMatFeatureFactory, DataExtension, "Material", "QORMaterialCont")
QOR_ANSWERS(QORMatFeatureFactory, QORIFeatureFactory)
