#include "space.h"

#include <algorithm>
#include <set>

#include "NumKit/QORMathBox.h"
#include "features/CORBAAny.h"

namespace {
class Container : public qor::Answers<qor::Object, QORINamingContext> {
  QOR_CLASS(Container, QORBaseUnknown)
  std::map<int, QORBaseUnknown*> objects;  // by tag

  int Add(QORBaseUnknown* object) {
    object->AddRef();
    objects[int(objects.size()) + 1] = object;
    return int(objects.size());
  }

  ~Container() override {
    for (auto& [tag, object] : objects) object->Release();
  }

  int GetContextKind() override { return 0; }

  QORBaseUnknown* ResolveConnector(const _SEQUENCE_octet& identifier, int, const char* interfaceName) override {
    auto found = objects.find(identifier[0] | identifier[1] << 8);
    return found == objects.end() ? nullptr : found->second->QueryInterface(interfaceName);
  }

  QORListValQORBaseUnknown_var ListConnectors() override { return {}; }

  int CountConnectors() override { return int(objects.size()); }

  _SEQUENCE_octet GetContextName() override { return {}; }

  bool IsComplete() override { return true; }

  bool IsReadable() override { return true; }
};
QOR_REGISTER(Container, Implementation, "Tests")
QOR_ANSWERS(Container, QORINamingContext)

class Cell : public qor::Answers<qor::Object, QORCell> {
  QOR_CLASS(Cell, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  Cell(Container& container, const std::string& text, QORListValQORCell_var bounds, QORMathBox extent)
      : text(text), bounds(bounds), extent(extent), number(container.Add(qor::Unknown(this))) {}

  int tag() override { return number; }

  short GetDimension() override { return short(text.size() < 3 ? text.size() - 1 : 2); }

  QORGeometry_var geometry() override { return {}; }

  QORListValQORCell_var boundary() override { return bounds; }

  QORListVal<QORBoundedCell> bounded(const QORBody_var& body) override;

  QORListValQORDomain_var boundingDomains() override { return {}; }

  QORMathBox box() override { return extent; }

  // 1 when the loop runs along the edge, whose points are in order.
  short Side(const std::string& edge) const { return (text + text[0]).find(edge) != text.npos ? 1 : -1; }

  std::string text;

 private:
  QORListValQORCell_var bounds;
  QORMathBox extent;
  int number;
};
QOR_REGISTER(Cell, Implementation, "Tests")
QOR_ANSWERS(Cell, QORCell)

class Solid : public qor::Answers<qor::Object, QORBody> {
  QOR_CLASS(Solid, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  Solid(Container& container, std::vector<QORCell_var> cells)
      : all(std::move(cells)), number(container.Add(qor::Unknown(this))) {}

  int tag() override { return number; }

  QORCellTable cells(int dimension) override {
    std::vector<QORCell_var> found;
    for (auto& cell : all)
      if (dimension < 0 || cell->GetDimension() == dimension) found.push_back(cell);
    return QORCellTable(found);
  }

  int GetNbDomains() override { return 0; }

  QORDomain_var domain(int) override { return {}; }

  int dimension(int*) override { return 3; }

  void regroup(const QORListValQORCell_var&, QORListValQORCell_var&, QORRawCollint&) override {}

  QORListValQORCell_var propagateCells(const QORListValQORCell_var&, int, int) override { return {}; }

  QORListValQORFace_var propagateFaces(const QORListValQORFace_var&) override { return {}; }

  void addDomain(const QORDomain_var&) override {}

  void complete() override {}

  void freeze(int, const char*) override {}

 private:
  std::vector<QORCell_var> all;
  int number;
};
QOR_REGISTER(Solid, Implementation, "Tests")
QOR_ANSWERS(Solid, QORBody)

QORListVal<QORBoundedCell> Cell::bounded(const QORBody_var& body) {
  QORListVal<QORBoundedCell> found;
  for (auto& cell : body->cells(GetDimension() + 1))
    if (cell->boundary().Locate(QORCell_var(this)))
      found.Append({cell, dynamic_cast<Cell*>(cell->GetImpl())->Side(text)});
  return found;
}
}  // namespace

Space::Space() : container(qor::Unknown(new Container)) { container->Release(); }

QORINamingContext_var Space::Context() const { return container; }

QORCell_var Space::operator()(const std::string& text) {
  auto& cell = cells[text];
  if (cell) return cell;
  QORListValQORCell_var bounds;
  QORMathBox extent;
  for (char point : text)
    if (points.count(point)) extent.AddInside(points[point]);
  if (text.size() == 2) {
    for (char point : text) bounds.Append((*this)(std::string(1, point)));
  } else if (text.size() > 2) {
    for (std::size_t start = 0, end; start < text.size(); start = end + 1) {
      end = std::min(text.find(' ', start), text.size());
      for (std::size_t i = start; i < end; ++i) {
        std::string edge{text[i], text[i + 1 < end ? i + 1 : start]};
        std::sort(edge.begin(), edge.end());
        bounds.Append((*this)(edge));
      }
    }
  }
  auto* made = new Cell(*dynamic_cast<Container*>(container->GetImpl()), text, bounds, extent);
  cell = QORCell_var(made);
  made->Release();
  return cell;
}

QORBody_var Space::Body(const std::vector<std::string>& texts) {
  std::vector<QORCell_var> all;
  std::set<QORBaseUnknown*> known;
  for (auto& text : texts) all.push_back((*this)(text));
  for (std::size_t i = 0; i < all.size(); ++i)
    for (auto& bound : all[i]->boundary())
      if (known.insert(bound->GetImpl()).second) all.push_back(bound);
  std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a->GetDimension() > b->GetDimension(); });
  auto* made = new Solid(*dynamic_cast<Container*>(container->GetImpl()), all);
  QORBody_var body(made);
  made->Release();
  return body;
}
