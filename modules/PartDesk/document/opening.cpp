#include "PartDesk/document/opening.h"

#include "PartDesk/services/MMUITrace.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/interfaces/QORIMfRestore.h"
#include "features/QORICatalogManager.h"
#include "knowledge/QORICkeParmFactory.h"
#include "system/environment.h"
#include "system/errors.h"

void OpenFeatureCatalogs(const QORIContainer_var& container, bool loadedPart) {
  QORICatalogManager_var catalogs = container;
  if (!catalogs) return;
  QORICkeParmFactory_var parameters = catalogs->OpenCatalog("Literals.feat", QORICkeParmFactory::ClassName());
  if (parameters) parameters->Prepare();
  if (loadedPart) return;
  for (const char* file : {"MechMod.feat", "WF3D.feat"}) catalogs->OpenCatalog(file, QORIContainer::ClassName());
}

bool IsPartialLoad() {
  static const bool partial = QORGetEnvValue("QORPartialLoadBis") && !QORGetEnvValue("QORGlobalLoad");
  return partial;
}

void RestoreDelegatedInterfaces(const QORISpecObject_var& feature) {
  QORError* error = qor::Guard([&] {
    if (!feature || !feature->IsSubTypeOf(MfFeatureGeom)) return;
    QORIMfRestore_var restore = feature;
    if (restore && feature->GetReference()) restore->RestoreDelegatedInterfaces();
  });
  if (error) documentTrace("Restoring delegated interfaces: ERROR");
  Flush(error);
}
