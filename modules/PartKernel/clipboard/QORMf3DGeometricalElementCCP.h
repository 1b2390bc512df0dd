#pragma once
// Copy and paste of points, lines, planes and other elements in space. A copy with a link to its source is refused as
// long as nothing can be imported from another part.
#include "PartKernel/clipboard/QORMfCCP.h"

class QORMf3DGeometricalElementCCP : public QORMfCCP {
  QOR_CLASS(QORMf3DGeometricalElementCCP, QORMfCCP)
  int BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                      QORFormat* format) override;
};
