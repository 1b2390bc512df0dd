#pragma once
// A relation between two sets whose members are numbered from 0. It may hold a connection twice.
#include <vector>

class QORMcoConnexionGraph {
 public:
  explicit QORMcoConnexionGraph(int fromCount) : forward(fromCount) {}

  void AddConnexion(int from, int to);
  void RemoveConnexion(int from, int to);  // one of them

  // A new array for the caller, null when there is none.
  void GetForward(int from, int*& result, int& count) const;
  void GetBackward(int to, int*& result, int& count) const;

  // The same for reading; empty for an item that nothing is connected to.
  const std::vector<int>& Forward(int from) const { return At(forward, from); }

  const std::vector<int>& Backward(int to) const { return At(backward, to); }

 private:
  using Table = std::vector<std::vector<int>>;
  static const std::vector<int>& At(const Table& table, int index);

  Table forward, backward;
};
