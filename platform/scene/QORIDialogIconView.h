#pragma once
// Icons in dialogs.
#include "scene/QORIVisu.h"

class QORIDialogIconView : public QORIVisu {
  QOR_INTERFACE(QORIDialogIconView, QORIVisu, "8dcc1edf-aa35-4239-bdf0-a17f4d151ab8", "Visualization")
};
QOR_HANDLE(QORIDialogIconView)
