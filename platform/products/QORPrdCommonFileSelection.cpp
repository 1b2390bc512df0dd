#include "products/QORPrdCommonFileSelection.h"

#include <filesystem>

#include "features/QORIContainer.h"
#include "products/QORIAsmPiecesFactory.h"
#include "products/services.h"

void QORPrdCommonFileSelection::Keep(const QORUnicodeString& file, const QORUnicodeString&) {
  if (!files) files = std::make_unique<Texts>();
  files->Append(file);
}

HRESULT QORPrdCommonFileSelection::KeepRecognizedFiles(Texts*& given, Texts*& givenSuffixes) {
  if (!given || !givenSuffixes || given->Size() != givenSuffixes->Size()) return E_FAIL;
  Texts others, otherSuffixes;
  for (int i = 1; i <= given->Size(); ++i) {
    if (suffixes.Locate((*givenSuffixes)[i])) {
      Keep((*given)[i], (*givenSuffixes)[i]);
      continue;
    }
    others.Append((*given)[i]);
    otherSuffixes.Append((*givenSuffixes)[i]);
  }
  *given = others;
  *givenSuffixes = otherSuffixes;
  if (others.Size()) return S_OK;
  for (Texts** list : {&given, &givenSuffixes}) delete std::exchange(*list, nullptr);
  return S_OK;
}

HRESULT QORPrdCommonFileSelection::UnkeepAll() {
  files = nullptr;
  return S_OK;
}

// A file that is chosen again is the same product.
HRESULT QORPrdCommonFileSelection::ExtractProducts(QORIContainer* container, QORIProduct* father,
                                                   QORListValQORBaseUnknown_var*& products) {
  products = nullptr;
  QORIAsmPiecesFactory_var factory = QORBaseUnknown_var(container);
  if (!files || !factory) return E_FAIL;
  auto made = std::make_unique<QORListValQORBaseUnknown_var>();
  for (const QORUnicodeString& file : *files) {
    std::filesystem::path path = std::filesystem::absolute(file.ToUtf8()).lexically_normal();
    QORUnicodeString name = path.stem().string(), suffix = path.extension().string().substr(1);
    QORIProduct_var product =
        PrdFindImported(name, QORBaseUnknown_var(container), QORBaseUnknown_var(father), path.string());
    if (!product) {
      product = factory->CreateProduct(name, 1, nullptr);
      if (product) product->AddShape(suffix, path.string(), "", 1);
    }
    if (product) made->Append(product);
  }
  if (!made->Size()) return E_FAIL;
  products = made.release();
  return S_OK;
}
