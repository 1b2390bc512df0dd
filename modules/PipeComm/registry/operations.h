#pragma once
// Which callback serves which operation, and which one takes the answers of a peer.
#include "PipeComm/Name.h"
#include "PipeComm/xco.h"

namespace qor::xco {
// Who hears of an event, and under which name.
struct Handler {
  Name operation;
  XcoCallback callback = nullptr;

  std::intptr_t UserValue() const;  // that the operation has for this callback now
};

Handler HandlerOf(const Name& operation);  // without a callback when it is unknown

void SetCallback(const Name& operation, XcoCallback, std::intptr_t userValue);  // null removes it

void RouteAnswers(const Name& peer, const Name& operation, const Name& handler);
Handler HandlerOfAnswer(const Name& peer, const Name& operation);
}  // namespace qor::xco
