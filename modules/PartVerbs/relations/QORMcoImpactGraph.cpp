#include "PartVerbs/relations/QORMcoImpactGraph.h"

#include <unordered_map>

#include "PartVerbs/interfaces/object_sets.h"
#include "PartVerbs/relations/QORMcoRelationsAnalyse.h"
#include "PartVerbs/relations/going.h"
#include "PartVerbs/relations/number_arrays.h"
#include "PartVerbs/services/QORMcoCCPPrivateServices.h"
#include "PartVerbs/services/QORMcoPathTools.h"
#include "PartVerbs/services/traces.h"
#include "features/QORIExternalView.h"
#include "features/QORISpecObject.h"

using Objects = QORListValQORBaseUnknown_var;

// ---- building

namespace {
// Adds objects to a list that has each of them once, and knows their numbers.
class Numbered {
 public:
  explicit Numbered(Objects& list) : list(list) {
    for (const QORBaseUnknown_var& object : list) numbers.emplace(object->GetImpl(), int(numbers.size()));
  }

  int Find(const QORBaseUnknown_var& object) {
    auto [found, isNew] = numbers.try_emplace(object->GetImpl(), list.Size());
    if (isNew) list.Append(object);
    return found->second;
  }

 private:
  Objects& list;
  std::unordered_map<const QORBaseUnknown*, int> numbers;
};

struct Row {
  int selected;
  QORBaseUnknown_var element;
  Objects users;  // that could use another element
};
}  // namespace

// Those that go themselves lose nothing.
static Objects StayingChildren(const QORBaseUnknown_var& feature, const QORMcoObjectSet& selected) {
  return QORMcoWithout(QORMcoListUsers({feature}, QORMcoWithContent({feature})), selected);
}

static Objects UsersOf(const QORBaseUnknown_var& element) {
  QORMcoPointing pointing;
  QORMcoCCPPrivateServices(element, nullptr).GetPointingElemForReplace(pointing.names, pointing.elements);
  return pointing.elements;
}

// The feature itself, and what it lets others see as far as somebody uses it.
static void AddRows(int number, const QORBaseUnknown_var& feature, std::vector<Row>& rows) {
  rows.push_back({number, feature, UsersOf(feature)});
  QORIExternalView_var view = feature;
  if (!view) return;
  for (const QORISpecObject_var& seen : view->ListExternalElements())
    if (Objects users = UsersOf(seen->GetImpl()); users.Size()) rows.push_back({number, seen->GetImpl(), users});
}

static QORPathElement* PathOf(const Objects& paths, int number) {
  QORBaseUnknown_var path = number < paths.Size() ? paths[number + 1] : nullptr;
  return path ? dynamic_cast<QORPathElement*>(path->GetImpl()) : nullptr;
}

static void AppendPath(const QORBaseUnknown_var& object, QORPathElement* reference, Objects& paths) {
  QORPathElement* path = nullptr;
  QORMcoPathTools::BuildPath(object, reference, path);
  paths.Append(qor::Take(qor::Unknown(path)));
}

void QORMcoImpactGraph::StartSide(Side& side, int count) {
  side.initial.assign(count, Affected);
  side.status = side.initial;
}

void QORMcoImpactGraph::StartChildren(int count) {
  builtRowsToChildren = rowsToChildren;
  StartSide(children, count);
}

int QORMcoImpactGraph::Build(Objects& selection, Objects& found) {
  Reset();
  StartSide(rows, selection.Size());
  Numbered numbered(found);
  QORMcoObjectSet selected(selection);
  for (int i = 0; i < selection.Size(); ++i) {
    selectionToRows.AddConnexion(i, i);
    for (const QORBaseUnknown_var& child : StayingChildren(selection[i + 1], selected))
      rowsToChildren.AddConnexion(i, numbered.Find(child));
  }
  StartChildren(found.Size());
  return found.Size();
}

void QORMcoImpactGraph::BuildWithReplace(Objects& selection, Objects& selectionPaths, Objects& rowElements,
                                         Objects& rowPaths, Objects& found, Objects& childPaths) {
  Reset();
  for (Objects* list : {&rowElements, &rowPaths, &found, &childPaths}) list->RemoveAll();
  QORMcoObjectSet selected(selection);
  std::vector<Objects> childrenOf;
  std::vector<Row> all;
  for (int i = 0; i < selection.Size(); ++i) {
    childrenOf.push_back(StayingChildren(selection[i + 1], selected));
    if (childrenOf[i].Size()) AddRows(i, selection[i + 1], all);
  }
  StartSide(rows, int(all.size()));
  for (const Row& row : all) {
    selectionToRows.AddConnexion(row.selected, rowElements.Size());
    rowElements.Append(row.element);
    AppendPath(row.element, PathOf(selectionPaths, row.selected), rowPaths);
  }

  QORMcoObjectSet elements(rowElements);
  Numbered numbered(found);
  auto connect = [&](int row, const QORBaseUnknown_var& child) {
    rowsToChildren.AddConnexion(row, numbered.Find(child));
    if (childPaths.Size() < found.Size()) AppendPath(child, PathOf(selectionPaths, all[row].selected), childPaths);
  };
  for (int first = 0, next = 0; first < int(all.size()); first = next) {
    const Objects& direct = childrenOf[all[first].selected];
    QORMcoObjectSet directSet(direct), reached;
    for (; next < int(all.size()) && all[next].selected == all[first].selected; ++next) {
      if (!all[next].users.Size()) rows.status[next] = rows.initial[next] = NotReplaceable;
      for (const QORBaseUnknown_var& user : all[next].users) {
        QORBaseUnknown_var child = user->GetImpl();
        if (!elements.Has(user)) QORMcoRelationsAnalyse(user).FindRepresentative(child);
        if (selected.Has(child)) continue;
        if (directSet.Has(child)) {
          connect(next, child);
          reached.Add(child);
        } else {
          QORMcoTraceLine(mecComTrace, "L'element pointant n'est pas un enfant direct");
        }
      }
    }
    for (const QORBaseUnknown_var& child : direct)
      if (!reached.Has(child)) connect(first, child);
  }
  StartChildren(found.Size());
}

void QORMcoImpactGraph::Reset() { *this = {}; }

// ---- what a decision changes

// The side that the decision is about and the other one exchange their roles with the direction.
void QORMcoImpactGraph::Decide(bool onRows, const int* items, int count, int value, int*& touched, int& touchedCount) {
  auto linked = [](const QORMcoConnexionGraph& graph, int item, bool fromRow) -> const std::vector<int>& {
    return fromRow ? graph.Forward(item) : graph.Backward(item);
  };
  auto change = [&](int item, int other, void (QORMcoConnexionGraph::*how)(int, int)) {
    (rowsToChildren.*how)(onRows ? item : other, onRows ? other : item);
  };
  auto settle = [&](Side& side, int item, bool isRow) {
    side.status[item] = linked(rowsToChildren, item, isRow).empty() ? int(Unaffected) : side.initial[item];
  };
  Side &own = onRows ? rows : children, &others = onRows ? children : rows;

  std::vector<int> reached;
  for (int i = 0; i < count; ++i) {
    std::vector<int> now = linked(rowsToChildren, items[i], onRows);
    std::vector<int> all = value > 0 ? now : linked(builtRowsToChildren, items[i], onRows);
    reached.insert(reached.end(), all.begin(), all.end());
    std::unordered_set<int> standing(now.begin(), now.end());
    for (int other : all)
      if (value > 0)
        change(items[i], other, &QORMcoConnexionGraph::RemoveConnexion);
      else if (others.status[other] <= 0 && !standing.count(other))
        change(items[i], other, &QORMcoConnexionGraph::AddConnexion);
  }
  for (int i = 0; i < count; ++i)
    if (value > 0)
      own.status[items[i]] = value;
    else
      settle(own, items[i], onRows);
  reached = QORMcoOnce(reached);
  for (int other : reached)
    if (others.status[other] <= 0) settle(others, other, !onRows);
  QORMcoGiveNumbers(reached, touched, touchedCount);
}

void QORMcoImpactGraph::SetRowStatus(const int* items, int count, int value, int*& touched, int& touchedCount) {
  Decide(true, items, count, value, touched, touchedCount);
}

void QORMcoImpactGraph::SetChildStatus(const int* items, int count, int value, int*& touched, int& touchedCount) {
  Decide(false, items, count, value, touched, touchedCount);
}

// ---- questions

static int* Pick(const std::vector<int>& status, const int* items, int count) {
  if (count <= 0) return nullptr;
  int* picked = new int[count];
  std::transform(items, items + count, picked, [&](int item) { return status[item]; });
  return picked;
}

int* QORMcoImpactGraph::GetRowStatus(const int* items, int count) const { return Pick(rows.status, items, count); }

int* QORMcoImpactGraph::GetChildStatus(const int* items, int count) const {
  return Pick(children.status, items, count);
}

void QORMcoImpactGraph::GetRowsOfSelection(int selected, int*& result, int& count) const {
  selectionToRows.GetForward(selected, result, count);
}

void QORMcoImpactGraph::GetSelectionOfRow(int row, int*& result, int& count) const {
  selectionToRows.GetBackward(row, result, count);
}

void QORMcoImpactGraph::GetChildrenOfRow(int row, int*& result, int& count) const {
  rowsToChildren.GetForward(row, result, count);
}

void QORMcoImpactGraph::GetRowsOfChild(int child, int*& result, int& count) const {
  rowsToChildren.GetBackward(child, result, count);
}

void QORMcoImpactGraph::GetSelectionOfChild(int child, int*& result, int& count) const {
  std::vector<int> selected;
  for (int row : rowsToChildren.Backward(child))
    selected.insert(selected.end(), selectionToRows.Backward(row).begin(), selectionToRows.Backward(row).end());
  QORMcoGiveNumbers(QORMcoOnce(selected), result, count);
}

void QORMcoImpactGraph::GetChildrenOfSelection(int selected, int*& result, int& count) const {
  std::vector<int> affected;
  for (int row : selectionToRows.Forward(selected))
    affected.insert(affected.end(), rowsToChildren.Forward(row).begin(), rowsToChildren.Forward(row).end());
  QORMcoGiveNumbers(QORMcoOnce(affected), result, count);
}
