#include "PartVerbs/relations/QORMcoConnexionGraph.h"

#include <algorithm>

#include "PartVerbs/relations/number_arrays.h"
#include "PartVerbs/services/traces.h"

static std::vector<int>& Grown(std::vector<std::vector<int>>& table, int index) {
  if (index >= int(table.size())) table.resize(index + 1);
  return table[index];
}

static void RemoveOne(std::vector<int>& list, int item) {
  if (auto found = std::ranges::find(list, item); found != list.end()) list.erase(found);
}

void QORMcoConnexionGraph::AddConnexion(int from, int to) {
  Grown(forward, from).push_back(to);
  Grown(backward, to).push_back(from);
  QORMcoTraceLine(mecComTrace, "AddConnexion: ", from, " ", to);
}

void QORMcoConnexionGraph::RemoveConnexion(int from, int to) {
  RemoveOne(Grown(forward, from), to);
  RemoveOne(Grown(backward, to), from);
  QORMcoTraceLine(mecComTrace, "RemoveConnexion: ", from, " ", to);
}

const std::vector<int>& QORMcoConnexionGraph::At(const Table& table, int index) {
  static const std::vector<int> none;
  return index >= 0 && index < int(table.size()) ? table[index] : none;
}

void QORMcoConnexionGraph::GetForward(int from, int*& result, int& count) const {
  QORMcoGiveNumbers(Forward(from), result, count);
}

void QORMcoConnexionGraph::GetBackward(int to, int*& result, int& count) const {
  QORMcoGiveNumbers(Backward(to), result, count);
}
