// Who goes along with whom in a drag.
#include <algorithm>
#include <numeric>
#include <optional>

#include "solver/newton.h"

namespace solver {
namespace {
// Goes from body to body, and sees who is reached only over another one.
class Hanging {
 public:
  Hanging(const Problem& problem, const std::vector<int>& ties, const std::set<int>& dragged)
      : ground(problem.bodies.size()), others(ground + 1), carriers(ground) {
    for (int number : ties) {
      const Tie& tie = problem.ties[number];
      std::set<size_t> tied;
      for (int i = 0; i < (tie.wish->hinge ? 3 : 2); ++i) {
        const int body = tie.bodies[i];
        tied.insert(body < 0 || problem.bodies[body].moving == 0 ? ground : size_t(body));
      }
      for (size_t body : tied) others[body].insert(tied.begin(), tied.end());
    }
    const bool isHeld = !others[ground].empty();
    for (int body : dragged) others[body].insert(ground);  // people hold it
    GoFrom(dragged);
    if (isHeld || !ring) return;
    others[*ring].insert(ground);
    GoFrom(dragged);
  }

  std::vector<int> GetCarriers() const { return carriers; }

 private:
  void GoFrom(const std::set<int>& dragged) {
    std::iota(carriers.begin(), carriers.end(), 0);
    reached.assign(others.size(), 0);
    reached[ground] = 1;
    found = {ground};
    for (int body : dragged)
      if (!reached[body]) Visit(size_t(body));
  }

  // Answers how early that one was reached which is the earliest next to any from here on.
  size_t Visit(size_t body) {
    found.push_back(body);
    size_t earliest = reached[body] = found.size();
    for (size_t next : others[body]) {
      const size_t before = found.size(), back = reached[next] ? reached[next] : Visit(next);
      earliest = std::min(earliest, back);
      if (back < reached[body] && found.size() > before) ring = body;
      if (back >= reached[body])
        for (size_t i = before; i < found.size(); ++i) carriers[found[i]] = int(body);
    }
    return earliest;
  }

  const size_t ground;                   // stands for all that doesn't move
  std::vector<std::set<size_t>> others;  // that each body is tied to
  std::vector<size_t> reached, found;    // as which one, from 1; 0: not yet
  std::vector<int> carriers;
  std::optional<size_t> ring;  // a body of one
};
}  // namespace

std::vector<int> ListCarriers(const Problem& problem, const std::vector<int>& ties, const std::set<int>& dragged) {
  return Hanging(problem, ties, dragged).GetCarriers();
}
}  // namespace solver
