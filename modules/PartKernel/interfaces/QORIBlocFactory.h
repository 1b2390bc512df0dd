#pragma once
// Makes blocs.
#include "system/component.h"

QOR_DECLARE(QORIBloc)

class QORIBlocFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIBlocFactory, QORBaseUnknown, "8100811a-c013-0000-0280-030bf0000000", "RidadudovaZavuzaz")
  virtual QORIBloc_var CreateBloc() = 0;
};
QOR_HANDLE(QORIBlocFactory)
