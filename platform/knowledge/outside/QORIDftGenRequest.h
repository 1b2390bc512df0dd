#pragma once
// What the drafting generator asks of a part and of its bodies. Arrays are new; the caller deletes them.
#include "NumKit/QORMathTransformation.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORGeoFactory)
QOR_DECLARE(QORIDftGenRequest)
QOR_DECLARE(QORISpecObject)
class QORIDftGenContext;
class QORIUnknownList;

struct QORDftBodyRecord {
  QORBody_var body;
  QORISpecObject_var feature;  // whose result the body is
  QORGeoFactory_var factory;
  QORMathTransformation transformation;
};

struct QORDftToolRequest {
  QORIDftGenRequest_var request;
  QORMathTransformation transformation;
};

class QORIDftGenRequest : public QORBaseUnknown {
  QOR_INTERFACE(QORIDftGenRequest, QORBaseUnknown, "8a31177e-4144-5143-a6fb-19093a7fff25", "DraftingInterfaces")
  virtual HRESULT GetToolRequests(QORIDftGenContext* context, QORDftToolRequest*& requests, int& count) = 0;
  virtual HRESULT GetBodyRecords(QORIDftGenContext* context, QORDftBodyRecord*& records, int& count) = 0;
  virtual HRESULT Reserved3(void*, void*, void*) = 0;
  virtual HRESULT Reserved4(void*, void*, void*, void*, void*) = 0;
  virtual HRESULT Reserved5() = 0;
  // The inputs are the generator's own. The list is new, with one reference for the caller.
  virtual HRESULT ListGeneratedItems(void* input1, void* input2, void* input3, QORIUnknownList** items) = 0;
};
QOR_HANDLE(QORIDftGenRequest)
