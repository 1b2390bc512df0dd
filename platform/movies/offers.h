#pragma once
// What this installation of the suite lets the recorder offer.

// Not 0 when the recorder may offer its own AVI format, as every installation of ours does.
int ZALVODR4();
