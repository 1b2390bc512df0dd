// Who is being dragged at the moment.
#include "products/QORPrdDragNotification.h"

QOR_REGISTER(QORPrdDragNotification, Implementation, "QORProductStructure1")
QOR_REGISTER(QORPrdBeginDragNotification, Implementation, "QORProductStructure1")
QOR_REGISTER(QORPrdEndDragNotification, Implementation, "QORProductStructure1")

QORCallbackManager* QORPrdGetRootEventDispatcher() {
  static auto* dispatcher = new QORCallbackManager;  // as long as the process
  return dispatcher;
}
