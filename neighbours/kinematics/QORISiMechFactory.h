#pragma once
// Makes mechanisms. Answered by the container "Mechanisms".
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORISiMechanism)

class QORISiMechFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORISiMechFactory, QORBaseUnknown, "5e24948b-ee2e-4619-86ef-e0347745a5ed", "QORKiiKinematicsItf")
  virtual QORISiMechanism_var CreateMechanism(const QORUnicodeString& name) = 0;  // empty: a new name
};
QOR_HANDLE(QORISiMechFactory)
