#pragma once
// Copy and paste of points, lines, planes, solids and other elements in space. What nothing can build again brings its
// result along, also when the part that it was copied from is closed meanwhile. An element can be pasted as a result,
// too: as an import of its source, with or without a link.
#include "PartKernel/clipboard/CopiedPlanes.h"
#include "PartKernel/clipboard/PlainCCPRules.h"
#include "PartKernel/clipboard/QORMfCCP.h"
#include "features/paths/QORPathElement.h"

QOR_DECLARE(QORGeoFactory)
QOR_DECLARE(QORGeometry)

// What nothing can build again, such as a plane, or a solid whose link to its source was cut.
bool IsDatum(const QORISpecObject_var& element);

class QORMf3DGeometricalElementCCP : public PlainCCPRules<QORMfCCP> {
  QOR_CLASS(QORMf3DGeometricalElementCCP, QORMfCCP)
  int BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                      QORFormat* format) override;
  int Create(QORBaseUnknown_Associations& associations, QORFormat* format) override;
  int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
             QORListValQORBaseUnknown_var* targets) override;
  int BoundaryRemove(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                     QORFormat* format) override;

 private:
  QORISpecObject_var ImportSource(const QORBaseUnknown_var& container, bool isLinked) const;
  void Remember(const QORISpecObject_var& source, bool isResult);
  void TakeResult(const QORMf3DGeometricalElementCCP& copy) const;
  void FollowSource(QORPathElement* from, QORPathElement* place) const;

  // Only a copy in the clipboard has these.
  QORPathElement_var path;     // to the source
  QORGeoFactory_var geometry;  // holds the result
  QORGeometry_var result;
  CopiedPlanes planes;
};
