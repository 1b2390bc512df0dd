#pragma once

// Tells the object that the user works in that it was modified, so that it brings itself up to date. Nothing when
// updates are not automatic.
void UpdateWhatIsWorkedIn();
