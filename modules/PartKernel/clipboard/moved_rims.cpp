#include "PartKernel/clipboard/moved_rims.h"

LeadRims& GetLeadRims() {
  static LeadRims lead = [](auto&...) {};
  return lead;
}

TurnUsers& GetTurnUsers() {
  static TurnUsers turn = [](auto&...) {};
  return turn;
}
