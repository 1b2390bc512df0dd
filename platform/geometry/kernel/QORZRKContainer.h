#pragma once
#include <NCollection_DataMap.hxx>
#include <TopTools_ShapeMapHasher.hxx>
#include <array>
#include <map>
#include <unordered_map>
#include <vector>

#include "features/CORBAAny.h"
#include "features/QORINamingContext.h"
#include "features/QORIStream.h"
#include "features/QORIUndoTransaction.h"
#include "geometry/QORIBasicBodyFactory.h"
#include "geometry/kernel/bodies.h"

namespace qor::kernel {
struct PackedLog;
}

// Owns the geometry of one document. Nothing in it changes once it is made, so undo only has to know what came and what
// went.
class QORZRKContainer : public qor::Answers<qor::Object, QORGeoFactory, QORIBasicBodyFactory, QORIStream,
                                            QORIUndoTransaction, QORINamingContext> {
  QOR_CLASS(QORZRKContainer, QORBaseUnknown)
  QORZRKContainer();
  ~QORZRKContainer() override;

  double resolution(int) override;
  double modelSize() override;
  QORCartesianPoint_var createPoint(const QORMathPoint& point) override;
  QORPointOnCurve_var createPointOnCurve(const QORCurve_var& curve, const QORCrvParam& parameter) override;
  QORPointOnSurface_var createPointOnSurface(const QORSurface_var& surface, const QORSurParam& parameter) override;
  QORPointOnSurface_var createPointOnSurface(const QORPointOnSurface_var& copied) override;
  QORLine_var createLine(const QORMathPoint& origin, const QORMathDirection& direction) override;
  QORLine_var createLine(const QORMathPoint& from, const QORMathPoint& to) override;
  QORCircle_var createCircle(const QORMathPlane& plane, double radius, const QORCrvLimits& angles) override;
  QORCurve_var createSpline(const QORListVal<QORMathPoint>& points) override;
  QORCurve_var createSpline(const QORMathSetOfPointsNDTwoTangents& points, const QORCrvLimits& limits) override;
  QORPlane_var createPlane(const QORMathPlane& plane) override;
  QORPLine_var createPLine(const QORSurface_var& surface, const QORSurParam& from, const QORSurParam& to) override;
  QORPSpline_var createPSpline(const QORSurface_var& surface, const QORMathSetOfPointsNDTwoTangents& points) override;
  QORNonLinearTransfoPCurve_var createNonLinearTransfoPCurve(const QORPCurve_var& source, double, double,
                                                             const QORMathNonLinearTransformation2D& deformation,
                                                             const QORSurface_var& surface) override;
  QOREdge_var createEdge(const QORCurve_var& curve, const QORVertex_var& first, const QORVertex_var& last) override;
  QOREdge_var createEdge(const QORPCurve_var& curve, const QORVertex_var& first, const QORVertex_var& last) override;
  QORBody_var createBody() override;
  QORDomain_var createDomain(int dimension, int code) override;
  void remove(const QORIZRKObject_var& object, int mode) override;
  void disown(const QORIZRKObject_var& object) override;
  QORIZRKObject_var find(int tag) override;
  QORBody_var createInfinitePlane(int, int, const QORBody_var& skin, double, int, int) override;

  HRESULT Stream(QORStreamArea*& area) override;
  HRESULT UnStream(QORStreamArea* area) override;

  int NewTransaction() override;
  void AbortTransaction(int number) override;
  void CommitTransaction(int number) override;
  void RedoTransaction(int number) override;
  int IsEmptyTransaction(int number) override;
  void ForgetTransaction(int number) override;

  int GetContextKind() override { return 0; }

  QORBaseUnknown* ResolveConnector(const _SEQUENCE_octet& identifier, int, const char* interfaceName) override;
  QORListValQORBaseUnknown_var ListConnectors() override;
  int CountConnectors() override;
  _SEQUENCE_octet GetContextName() override;

  bool IsComplete() override { return true; }

  bool IsReadable() override { return true; }

  // Takes over the first reference of a new object.
  template <class T>
  T* Add(T* object) {
    Enter(*object);
    object->Release();
    return object;
  }

  void Enter(QORZRKObject&);
  void Number(QORZRKObject&);  // only a tag: for parts of an object that live and die with it
  void Renumber(QORZRKObject&, int tag);
  void Remove(QORZRKObject&);
  void Clear();
  // The object is going to be deleted.
  void Forget(QORZRKObject&);

  void ForgetCell(const TopoDS_Shape& cell) { cells.UnBind(cell); }

  void ForgetSurface(const Handle(Geom_Surface) & surface) { surfaces.erase(surface.get()); }

  QORZRKObject* Find(int tag) const;       // null when there is none
  QORZRKObject* FindKnown(int tag) const;  // also a removed one

  int LastTag() const { return lastTag; }

  // The object of a kernel cell or surface; made when there is none yet.
  QORZRKCell* CellOn(const TopoDS_Shape&);
  QORZRKSurface* SurfaceOn(const Handle(Geom_Surface) &);
  QORZRKSurface* AddSurface(QORZRKSurface*);  // takes over the first reference
  QORZRKCell* FindCell(const TopoDS_Shape&) const;
  QORZRKSurface* FindSurface(const Handle(Geom_Surface) &) const;
  QORZRKBody* BodyOn(const TopoDS_Shape&);

  // Bodies that were read say what they cover of surfaces only when somebody needs it.
  void ListBodies();
  bool hasUnlistedBodies = false;

  std::map<int, std::array<int, 3>> colours;  // of objects that a developer marked, by tag

 private:
  struct Event {
    qor::kernel::Ref<QORZRKObject> object;
    bool entered;
  };

  // What came and went in a transaction.
  struct Log {
    std::vector<Event> events;
    std::shared_ptr<const qor::kernel::PackedLog> packed;  // in their place, when it was long ago
    bool undone = false;
  };

  void Place(QORZRKObject&);
  void TakeOut(QORZRKObject&);
  void Withdraw(QORZRKObject&);
  void Note(QORZRKObject&, bool entered);
  Log* FindLog(int transaction);
  static void DropPassing(std::vector<Event>& log);
  void TakeBack(const std::vector<Event>&);
  void PackOlder(int transaction);
  void Pack(Log&);
  void Unpack(Log&);

  int lastTag = 0;
  std::unordered_map<int, qor::kernel::Ref<QORZRKObject>> living;  // by tag
  std::unordered_map<int, QORZRKObject*> known;                    // also the removed ones that a handle still holds
  NCollection_DataMap<TopoDS_Shape, QORZRKCell*, TopTools_ShapeMapHasher> cells;
  std::unordered_map<const Geom_Surface*, QORZRKSurface*> surfaces;
  std::map<int, Log> transactions;                     // by number, until they are forgotten
  std::vector<qor::kernel::Ref<QORZRKObject>> strays;  // left outside of transactions, but one of them may need it
  std::vector<int> unpacked;  // numbers of those that hold anything, the last one turned at the end
  int newest = 0, open = 0;   // numbers
};
