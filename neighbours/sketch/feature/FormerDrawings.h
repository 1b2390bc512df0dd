#pragma once
// What a sketch looked like before its last changes. Whoever typed a wrong value for once and corrects it finds the
// drawing as it was: no rule about what moves could lead back from every place.
#include <functional>
#include <vector>

#include "features/QORISpecObject.h"

namespace neighbours {
class FormerDrawings {
 public:
  // Of the sketch, which has so many constraints and looks like this now. There is no way back when somebody else
  // changed it since its constraints were solved last, or took one of them away.
  FormerDrawings(const QORISpecObject_var& sketch, int constraints, const std::vector<double>& now);

  const std::vector<std::vector<double>>& All() const { return drawings; }  // the last one is that of now

  void ForgetIf(const std::function<bool(const std::vector<double>&)>& isWrong) { std::erase_if(drawings, isWrong); }

  void Remember(const std::vector<double>& drawing);
  static void Forget(const QORISpecObject_var& sketch);  // which was turned over

 private:
  const QORISpecObject_var sketch;
  const int constraints;
  std::vector<std::vector<double>> drawings;
};
}  // namespace neighbours
