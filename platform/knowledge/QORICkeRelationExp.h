#pragma once
// A formula.
#include "knowledge/QORICkeRelation.h"
#include "system/text.h"

QOR_DECLARE(QORIParmPublisher)

class QORICkeRelationExp : public virtual QORICkeRelation {
  QOR_INTERFACE(QORICkeRelationExp, QORICkeRelation, "5a686e55-03ab-57ef-8c16-9c79ecbb5c83", "KnowledgeItf")
  virtual QORUnicodeString Body() = 0;  // with the present names of its inputs
  // Takes the same as QORICkeParmFactory::MakeFormula.
  virtual void SetBody(const QORUnicodeString& body, const QORListValQORBaseUnknown_var& inputs,
                       const QORIParmPublisher_var& publisher) = 0;
};
QOR_HANDLE(QORICkeRelationExp)
