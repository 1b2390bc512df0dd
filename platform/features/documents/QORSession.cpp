#include "features/QORSession.h"

QOR_REGISTER(QORSession, Implementation, "QORObjectModelerBase")

QORSession* QORSession::GetPtrSession() {
  static auto* session = new QORSession;
  return session;
}
