#include "features/notices/representation.h"

static QORBaseUnknown_var (*findRepresentation)(const QORBaseUnknown_var&) = nullptr;

void qor::EnterRepresentations(QORBaseUnknown_var (*find)(const QORBaseUnknown_var&)) { findRepresentation = find; }

QORBaseUnknown_var qor::RepresentationOf(const QORBaseUnknown_var& object) {
  return findRepresentation && object ? findRepresentation(object) : nullptr;
}
