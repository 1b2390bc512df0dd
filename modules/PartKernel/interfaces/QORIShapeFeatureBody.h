#pragma once
// Input, output and neighbours of a chain member.
// Lists that are handed out by pointer are new and belong to the caller; null: none.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORIShapeFeatureBody)
QOR_DECLARE(QORISpecAttribute)
QOR_DECLARE(QORISpecObject)

class QORIShapeFeatureBody : public QORBaseUnknown {
  QOR_INTERFACE(QORIShapeFeatureBody, QORBaseUnknown, "24209428-166a-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORISpecObject_var GetResultOUT() = 0;
  virtual QORListValQORISpecAttribute_var* GetBodyOUTAttributes() = 0;
  virtual QORListValQORBaseUnknown_var* GetBodyOUT(const char* type) = 0;
  virtual QORListValQORBaseUnknown_var* GetShape(const char* type) = 0;
  virtual int SetBodyOUT(QORBaseUnknown_var body) = 0;
  virtual int SetBodyOUT(QORListValQORBaseUnknown_var* bodies) = 0;
  virtual int SetShape(QORBaseUnknown_var body) = 0;
  virtual int SetShape(QORListValQORBaseUnknown_var* bodies) = 0;
  virtual QORListValQORBaseUnknown_var* GetBodyIN(const char* type) = 0;
  virtual int SetBodyIN(QORISpecObject_var feature) = 0;
  virtual int SetBodyIN(QORISpecAttribute_var attribute) = 0;
  virtual QORListValQORISpecAttribute_var* GetBodyINAttributes() = 0;
  virtual QORIShapeFeatureBody_var GetNextShape() = 0;
  virtual QORIShapeFeatureBody_var GetPreviousShape() = 0;
  virtual QORListValQORISpecObject_var ListPreviousShapeFeatures() = 0;
  virtual QORListValQORISpecObject_var ListNextShapeFeatures() = 0;
};
QOR_HANDLE(QORIShapeFeatureBody)
