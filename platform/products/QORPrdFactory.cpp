// Makes products and the inputs of their contexts.
#include "features/QORIContainer.h"
#include "features/records/catalogs.h"
#include "features/records/copy.h"
#include "products/QORIAProduct.h"
#include "products/QORIAsmPiecesFactory.h"
#include "products/QORIPrdContextInput.h"
#include "products/model.h"
#include "products/services.h"

using features::Container, features::Feature;

void PrdInitContainerForPrdStructure(const QORIContainer_var& container) {
  Container* record = features::ContainerOf(container);
  if (!record) return;
  for (const char* catalog : {"ProductModel.feat", "Literals.feat"}) features::OpenCatalog(*record, catalog);
}

class QORPrdFactory : public qor::Answers<qor::Object, QORIAsmPiecesFactory> {
  QOR_CLASS(QORPrdFactory, QORBaseUnknown)

  QORIProduct_var CreateProduct(const QORUnicodeString& name, int, const QORIProduct_var& father) override {
    Feature* made = products::MakeReference(Record(), name);
    QORIProduct_var reference = QORBaseUnknown_var(made);
    QORIAProduct_var above = father;
    return above && reference ? above->AddComponent(reference) : reference;
  }

  int CreateProductInput(QORIPrdContextInput_var& input) override {
    Feature* startUp = features::FindStartUp(Record(), "PRDCONTEXTINPUT", "PRDCONTEXTINPUT");
    input = startUp ? QORBaseUnknown_var(&*features::Instanciate(*startUp, "", Record())) : QORBaseUnknown_var();
    return input ? S_OK : E_FAIL;
  }

 private:
  // The first product may come before anybody prepared the container.
  Container& Record() {
    Container& record = *static_cast<Container*>(GetImpl());
    PrdInitContainerForPrdStructure(&record);
    return record;
  }
};
QOR_REGISTER(QORPrdFactory, DataExtension, "QORProductStructure1", "QORProdCont")
QOR_ANSWERS(QORPrdFactory, QORIAsmPiecesFactory)
