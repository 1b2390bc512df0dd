#include "movies/offers.h"

int ZALVODR4() { return 1; }
