#pragma once
// What all selections of files do alike. Those that say no more make a product of each file, which is its shape. The
// constructor of a class derived from it fills in the suffixes.
#include <memory>

#include "products/QORIProductFileSelection.h"

class QORPrdCommonFileSelection : public qor::Answers<qor::Object, QORIProductFileSelection, QORIProductSelection> {
 public:
  const Texts& GetRecognizedPathExtensions() override { return suffixes; }

  HRESULT KeepRecognizedFiles(Texts*& given, Texts*& givenSuffixes) override;

  Texts* GetCurrentFiles() override { return files.get(); }

  int GetSelectionCount() override { return files ? files->Size() : 0; }

  HRESULT UnkeepAll() override;
  HRESULT ExtractProducts(QORIContainer* container, QORIProduct* father,
                          QORListValQORBaseUnknown_var*& products) override;

 protected:
  virtual void Keep(const QORUnicodeString& file, const QORUnicodeString& suffix);

  std::unique_ptr<Texts> files;
  Texts suffixes;
};
