// Axis systems that a person makes and edits with the panel, and what of it stays in the part.
#include "neighbours/testing/Scenario.h"

struct AxesByHand : Scenario {};
