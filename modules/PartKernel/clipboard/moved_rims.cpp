#include "PartKernel/clipboard/moved_rims.h"

LeadRims& GetLeadRims() {
  static LeadRims lead = [](auto&...) {};
  return lead;
}
