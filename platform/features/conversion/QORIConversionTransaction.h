#pragma once
// Converts many elements of an older model at once, so that what they share is made once. Converters offer it by
// extending the session with the factory.
#include "features/conversion/QORIConvertEntity.h"

class QORIConversionTransaction : public QORBaseUnknown {
  QOR_INTERFACE(QORIConversionTransaction, QORBaseUnknown, "bd2a175e-aa86-5d4b-84bc-b72e821305f9",
                "QORObjectModelerBase")
  virtual void SetEntities(QORFormat* format, const QORListValQORBaseUnknown_var& entities) = 0;
  virtual void Reserved() = 0;
  virtual void Run() = 0;
  virtual void ListCreated(QORListValQORBaseUnknown_var& made) = 0;  // appends
};
QOR_HANDLE(QORIConversionTransaction)

class QORIConversionTransactionFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIConversionTransactionFactory, QORBaseUnknown, "e16e8e8a-d063-518f-bf90-2971657464c3",
                "QORObjectModelerBase")
  virtual QORIConversionTransaction* CreateTransaction(const QORIContainer_var& container) = 0;  // new, for the caller
};
QOR_HANDLE(QORIConversionTransactionFactory)
