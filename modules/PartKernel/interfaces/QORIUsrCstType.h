#pragma once
// What the interactive side needs of a type.
#include "PartFacets/interfaces/constraint_script_codes.h"
#include "PartKernel/interfaces/constraint_codes.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORMfPossibleCst;

class QORIUsrCstType : public QORBaseUnknown {
  QOR_INTERFACE(QORIUsrCstType, QORBaseUnknown, "8ee0c7fc-1632-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QorConstraintType GetIdlType() const = 0;
  virtual QORString GetResourceName() const = 0;
  virtual QORListValQORUnicodeString GetListOfAtributes(QORFeatureType kind1, QORFeatureType kind2) = 0;
  virtual unsigned char ValidateSelectedElements(QORBaseUnknown_var element1, QORBaseUnknown_var element2) = 0;
  virtual unsigned char ValidatePossibleCst(QORMfPossibleCst*& possible) = 0;
  virtual void GetSpecAttributes(QORBaseUnknown_var element1, QORBaseUnknown_var element2,
                                 QORListValQORUnicodeString& names, QORListValQORUnicodeString& values) = 0;
};
QOR_HANDLE(QORIUsrCstType)
