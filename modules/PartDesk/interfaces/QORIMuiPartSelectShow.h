#pragma once
// Names what is hidden or shown in a part.
#include "commands/selection/QORISelectShow.h"

class QORIMuiPartSelectShow : public virtual QORISelectShow {
  QOR_INTERFACE(QORIMuiPartSelectShow, QORISelectShow, "e7ff4250-7cb3-5d96-b1c9-82fae888c61c", "RidadudovaZavuzazUI")
};
QOR_HANDLE(QORIMuiPartSelectShow)
