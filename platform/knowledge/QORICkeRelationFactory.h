#pragma once
// Makes sets in a container of features; an empty name lets the modeler name them.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORISpecObject)

class QORICkeRelationFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORICkeRelationFactory, QORBaseUnknown, "75e717cd-e7a5-50ec-b425-0eb02b97c0b8", "KnowledgeItf")
  virtual QORISpecObject_var MakeRelationSet(const QORUnicodeString& name) = 0;
  virtual QORISpecObject_var MakeParameterSet(const QORUnicodeString& name) = 0;
};
QOR_HANDLE(QORICkeRelationFactory)
