#pragma once
// Makes products in the container that it extends.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORIPrdContextInput)
QOR_DECLARE(QORIProduct)

class QORIAsmPiecesFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIAsmPiecesFactory, QORBaseUnknown, "7f79ed8b-0c01-59b7-af0f-b3053bea9883", "QORProductStructure1")
  // A new reference and its component under the father, or the reference alone when there is no father.
  virtual QORIProduct_var CreateProduct(const QORUnicodeString& name, int flag, const QORIProduct_var& father) = 0;
  virtual int CreateProductInput(QORIPrdContextInput_var& input) = 0;  // negative: refused
};
QOR_HANDLE(QORIAsmPiecesFactory)
