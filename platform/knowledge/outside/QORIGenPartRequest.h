#pragma once
// What a generated drawing asks of a part. All answer 0.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORIGenPartRequest : public QORBaseUnknown {
  QOR_INTERFACE(QORIGenPartRequest, QORBaseUnknown, "847505c4-7938-5a3d-9d80-a7ef5d784543", "DraftingInterfaces")
  virtual int GetMainBody(const QORUnicodeString& mode, QORBaseUnknown_var& body) = 0;
  virtual int GetSolidBodies(const QORUnicodeString& mode, QORListValQORBaseUnknown_var& bodies) = 0;
  virtual int GetGeometricalSets(const QORUnicodeString& mode, QORListValQORBaseUnknown_var& sets) = 0;
  virtual int GetAllBodies(const QORUnicodeString& mode, QORListValQORBaseUnknown_var& bodies) = 0;
};
QOR_HANDLE(QORIGenPartRequest)
