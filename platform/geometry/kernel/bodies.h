#pragma once
#include <array>
#include <memory>
#include <optional>
#include <span>
#include <unordered_map>

#include "geometry/QORBodyMesh.h"
#include "geometry/QORWire.h"
#include "geometry/kernel/cells.h"

class QORZRKBody;
struct QORMassValues;

class QORZRKDomain : public qor::kernel::KernelObject<QORWire> {
  QOR_CLASS(QORZRKDomain, QORZRKObject)

  struct Member {
    qor::kernel::Ref<QORZRKCell> cell;
    int orientation;
  };

  QORZRKDomain(int dimension, std::vector<Member> members);

  short GetLowDimension() override { return dimension; }

  short GetHighDimension() override { return dimension; }

  int cellCount() override { return int(members.size()); }

  QORCell_var cell(int position, int* orientation) override;
  int orientationOf(const QORCell_var& cell) override;
  int contains(const QORCell_var& cell) override;
  QORCellTable cells(int dimension) override;
  void addCell(const QORCell_var& cell, int orientation) override;
  QORMathBox box() override;
  std::vector<QORZRKObject*> Uses() const override;
  void Write(qor::kernel::Record&) const override;

  const short dimension;
  std::vector<Member> members;
  QORZRKBody* body = nullptr;  // none for the borders of a cell
  bool open = false;

 private:
  bool Reaches(const QORZRKCell*) const;

  std::unordered_map<const QORZRKCell*, int> orientations;
};

class QORZRKBody : public qor::kernel::KernelObject<QORBody> {
  QOR_CLASS(QORZRKBody, QORZRKObject)
  QORZRKBody() = default;  // open
  ~QORZRKBody() override;

  int GetNbDomains() override { return int(domains.size()); }

  QORDomain_var domain(int position) override;
  QORCellTable cells(int dimension) override;
  int dimension(int* valid) override;
  void regroup(const QORListValQORCell_var& cells, QORListValQORCell_var& ordered, QORRawCollint& ends) override;
  QORListValQORCell_var propagateCells(const QORListValQORCell_var& cells, int, int) override;
  QORListValQORFace_var propagateFaces(const QORListValQORFace_var& faces) override;
  void addDomain(const QORDomain_var& domain) override;
  void complete() override;
  void freeze(int, const char*) override;
  QORMathBox box() override;
  QORListValQORGeometry_var geometries() override;
  int check() override;
  std::vector<QORZRKObject*> Uses() const override;
  void Write(qor::kernel::Record&) const override;

  // Fills an open body with the cells of the shape. Without domains of its own it gets one for each connected group.
  void Complete(const TopoDS_Shape&);

  // All its cells by dimension, in the order of the shape.
  using Cells = std::array<std::vector<qor::kernel::Ref<QORZRKCell>>, 4>;
  const Cells& Table() const;
  void List() const;  // fills the tables, if that was not done yet

  // How a cell is used in this body.
  struct Use {
    const QORZRKCell* cell;
    QORZRKCell* by;  // null in the first entry of each cell, which only says that the body holds it
    short side;
  };

  std::span<const Use> UsesOf(const QORZRKCell*) const;  // raises QORTopObjInternalError for a foreign cell
  bool Holds(const QORZRKCell*) const;

  void Rest() override { std::vector<Use>().swap(uses); }

  TopoDS_Shape shape;
  std::vector<qor::kernel::Ref<QORZRKDomain>> domains;
  bool open = true;

  std::weak_ptr<const QORBodyMesh> mesh;  // as long as somebody shows it
  qor::kernel::Fineness meshFineness;
  std::shared_ptr<const QORMassValues> mass;
  std::optional<double> volume;
  std::optional<bool> hasContinuations;  // see operators/continuations.h

 private:
  using Senses = std::unordered_map<const QORZRKCell*, int>;  // of the faces and edges in the shape
  void FillTable(Senses&) const;
  void ListUses() const;
  std::span<const Use> EntriesOf(const QORZRKCell*) const;
  void FindDomains(const Senses&);
  void CoverSurfaces() const;

  // Most bodies of a part only wait for a change of an earlier shape. So what was read lists its cells when somebody
  // asks, and every body their uses.
  mutable bool isListed = false;
  mutable Cells table;
  mutable std::vector<Use> uses;  // sorted by cell
};

namespace qor::kernel {
using Shapes = std::vector<TopoDS_Shape>;

bool Has(const Shapes&, const TopoDS_Shape&);

// The parts of one kind, each once, in the order of a walk; outside leaves out those within parts of that kind.
Shapes PartsOf(const TopoDS_Shape&, TopAbs_ShapeEnum kind, TopAbs_ShapeEnum outside = TopAbs_SHAPE);
TopoDS_Shape Together(const Shapes& parts);
QORMathBox BoxOf(const TopoDS_Shape&);
int CountErrors(const TopoDS_Shape&);
}  // namespace qor::kernel
