// Where a part keeps the materials that are pasted on it.
#include "FinishModel/shared/model.h"
#include "PartKernel/clipboard/QORIMaterialStorage.h"
#include "features/QORIContainer.h"

class QORMatStorage : public qor::Answers<qor::Object, QORIMaterialStorage> {
  QOR_CLASS(QORMatStorage, QORBaseUnknown)

  QORIContainer_var GetMaterialContainer() override { return materials::MaterialContainer(GetImpl()); }
};
QOR_REGISTER(QORMatStorage, DataExtension, "Material", "QORPrtCont")
QOR_ANSWERS(QORMatStorage, QORIMaterialStorage)
