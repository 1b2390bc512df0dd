#pragma once
// Copies bodies, cells and geometry together: what they share is copied once.
#include <memory>
#include <unordered_map>
#include <vector>

#include "geometry/QORGeoFactory.h"
#include "geometry/QORGeometry.h"
class QORMathTransformation;
class QORZRKJournalList;
class QORZRKObject;
QOR_DECLARE(QORCell)

namespace qor::kernel {
class Copying;
}

class QORCloneManager {
 public:
  // New objects in any case, or the object itself when nothing would change.
  enum Type { AlwaysNew = 1, NewWhenChanged = 2 };  // 0 means AlwaysNew too

  explicit QORCloneManager(const QORGeoFactory_var& factory, int type = 0);
  QORCloneManager(const QORCloneManager&) = delete;
  virtual ~QORCloneManager();

  // Before Run; adding twice is harmless. A given image is used as it is, also for faces that stand on the object.
  void Add(const QORGeometry_var& object, const QORGeometry_var& image = nullptr);
  void Run();                                                      // once
  QORGeometry_var ReadImage(const QORGeometry_var& object) const;  // of what was added or is a part of it, else empty

  // Source and image of every face and every edge between faces. Borders bear names of their own and are reported one
  // by one, see QORTopBodyTools::GetDomainBoundingCells.
  void WriteReport(QORZRKJournalList* journal, int type, int = 1) const;
  void WriteReport(QORZRKJournalList* journal, const QORCell_var& cell, int type, int = 1) const;

 protected:
  QORCloneManager(const QORMathTransformation& transformation, const QORGeoFactory_var& factory, int type);
  QORCloneManager(std::unique_ptr<qor::kernel::Copying> copying, const QORGeoFactory_var& factory);

  virtual void Prepare(const QORGeometry_var&) {}  // each body and cell, before any of them is copied

 private:
  void Associate(const QORGeometry_var& object, const QORGeometry_var& image);
  void AssociateParts(const QORGeometry_var& object);
  void CopyBentSurfaces(const QORGeometry_var& object) const;
  void Keep(QORZRKObject& object);
  QORGeometry_var CopyOf(const QORGeometry_var& object);
  QORGeometry_var MakeCopy(const QORGeometry_var& object);

  QORGeoFactory_var factory;
  std::unique_ptr<qor::kernel::Copying> copying;
  std::vector<QORGeometry_var> added;
  std::unordered_map<const QORBaseUnknown*, QORGeometry_var> images;
  bool isInPlace, keepsObjects, done = false;
};
