// Makes products and the inputs of their contexts.
#include <algorithm>

#include "features/QORIContainer.h"
#include "features/documents/QORDocument.h"
#include "features/documents/files.h"
#include "features/records/Session.h"
#include "features/records/catalogs.h"
#include "features/records/copy.h"
#include "products/QORIAProduct.h"
#include "products/QORIAsmPiecesFactory.h"
#include "products/QORIPrdContextInput.h"
#include "products/model.h"
#include "products/services.h"

using features::Container, features::Feature;

static void OpenCatalogs(Container& container) {
  for (const char* catalog : {"ProductModel.feat", "Literals.feat"}) features::OpenCatalog(container, catalog);
}

// Only open documents are looked into: what closes the circle comes last.
static bool HoldsProductInItself(const Container& container) {
  features::Session::Quiet opensNothing;
  return std::ranges::any_of(container.features, [](auto& member) {
    Feature* product = products::RecordOf(&*member.second);
    return product && products::IsReference(*product) && products::IsEndless(*product);
  });
}

void PrdInitContainerForPrdStructure(const QORIContainer_var& container) {
  Container* record = features::ContainerOf(container);
  if (!record) return;
  OpenCatalogs(*record);
  if (HoldsProductInItself(*record))
    features::RefuseFile("InItself", QORDocument::Of(container)->GetStorageName().ToUtf8());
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
    OpenCatalogs(record);
    return record;
  }
};
QOR_REGISTER(QORPrdFactory, DataExtension, "QORProductStructure1", "QORProdCont")
QOR_ANSWERS(QORPrdFactory, QORIAsmPiecesFactory)
