#include "features/documents/QORSession.h"

QOR_REGISTER(QORSession, Implementation, "QORObjectModelerBase")

QORSession* QORSession::GetPtrSession() {
  static auto* session = new QORSession;
  return session;
}
