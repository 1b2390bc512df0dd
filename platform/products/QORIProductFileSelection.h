#pragma once
// Files that become products. Whoever can make some of a kind of file extends a late type of its own with these two;
// the command that inserts files asks all of them.
#include "products/QORIProduct.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORIContainer)

class QORIProductFileSelection : public QORBaseUnknown {
  QOR_INTERFACE(QORIProductFileSelection, QORBaseUnknown, "0c5b7d1e-3d5e-5a0f-8a5e-0b3b2f6a9a11",
                "QORProductStructure1")
  using Texts = QORListValQORUnicodeString;

  virtual const Texts& GetRecognizedPathExtensions() = 0;
  // Keeps those of the files whose suffix it knows, and takes them out of both lists, which go when they are empty.
  virtual HRESULT KeepRecognizedFiles(Texts*& files, Texts*& suffixes) = 0;
  virtual Texts* GetCurrentFiles() = 0;  // borrowed; null without any
  virtual int GetSelectionCount() = 0;
  virtual HRESULT UnkeepAll() = 0;
  // The products of all files that were kept, in a new list. One that stands below the product already is in its place.
  virtual HRESULT ExtractProducts(QORIContainer* container, QORIProduct* father,
                                  QORListValQORBaseUnknown_var*& products) = 0;
};
QOR_HANDLE(QORIProductFileSelection)

// Marks every choice of products, of whatever they are made.
class QORIProductSelection : public QORBaseUnknown {
  QOR_INTERFACE(QORIProductSelection, QORBaseUnknown, "5e1ce0ea-7c6f-53c2-a3ce-5f2d7f6b9a12", "QORProductStructure1")
  virtual int GetSelectionCount() = 0;
};
QOR_HANDLE(QORIProductSelection)
