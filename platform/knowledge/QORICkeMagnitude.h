#pragma once
// What a number measures.
#include "knowledge/QORICkeType.h"

QOR_DECLARE(QORICkeUnit)

class QORICkeMagnitude : public virtual QORICkeType {
  QOR_INTERFACE(QORICkeMagnitude, QORICkeType, "36ecf969-5262-5c6e-96c8-fddd8b929948", "KnowledgeItf")
  virtual QORICkeUnit_var Unit() = 0;         // of the model: millimetres, degrees, else MKS
  virtual QORICkeUnit_var DisplayUnit() = 0;  // of texts for people
};
QOR_HANDLE(QORICkeMagnitude)
