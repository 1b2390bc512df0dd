#pragma once
// Moves features with what moves with them.
#include "system/component.h"

class QORMathTransformation;

class QORIMoveFamily : public QORBaseUnknown {
  QOR_INTERFACE(QORIMoveFamily, QORBaseUnknown, "0c750416-cfdd-11d3-b83c-0008c73f25e8", "RidadudovaZavuzaz")
  virtual int MoveFamily(const QORListValQORBaseUnknown_var& features, const QORMathTransformation& motion,
                         QORListValQORBaseUnknown_var& fixed) = 0;
  virtual int MoveMinimalFamily(const QORListValQORBaseUnknown_var& features, const QORMathTransformation& motion,
                                QORListValQORBaseUnknown_var& failed, QORListValQORBaseUnknown_var& moved) = 0;
};
QOR_HANDLE(QORIMoveFamily)
