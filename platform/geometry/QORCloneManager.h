#pragma once
// Copies bodies, cells and geometry together: what they share is copied once.
#include <memory>

#include "geometry/QORGeoFactory.h"
#include "geometry/QORGeometry.h"
class QORMathTransformation;
class QORMathTransformation1D;
class QORMathTransformation2D;
class QORZRKJournalList;
QOR_DECLARE(QORCell)

namespace qor::kernel {
class Copies;
}

class QORCloneManager {
 public:
  // Types 0 and 1 always make new objects. Type 2 answers the object itself when that changes nothing.
  explicit QORCloneManager(const QORGeoFactory_var& factory, int type = 0);
  QORCloneManager(const QORCloneManager&) = delete;
  virtual ~QORCloneManager();

  // Before Run; adding twice is harmless. A ready image is used as it is.
  void Add(const QORGeometry_var& object, const QORGeometry_var& image = nullptr);
  // How the parameters of a source turn into those of its ready image.
  void SetTransfoUV(const QORSurface_var& surface, const QORMathTransformation2D& map);
  void SetTransfoW(const QORPCurve_var& curve, const QORMathTransformation1D& map);

  void Run();                                                      // once
  QORGeometry_var ReadImage(const QORGeometry_var& object) const;  // of all that was added or is part of it, else empty

  // Source and image of every face and every edge between faces; borders, which bear names of their own, are reported
  // one by one.
  void WriteReport(QORZRKJournalList* journal, int type, int = 1) const;
  void WriteReport(QORZRKJournalList* journal, const QORCell_var& cell, int type, int = 1) const;

 protected:
  QORCloneManager(const QORMathTransformation& transformation, const QORGeoFactory_var& factory, int type);

 private:
  std::unique_ptr<qor::kernel::Copies> copies;
};
