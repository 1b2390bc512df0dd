#pragma once
// Who stands on others, while constraints are solved: one body with these. Components that constraints have yet to move
// against each other are no body.
#include <map>
#include <utility>
#include <vector>

#include "NumKit/QORMathTransformation.h"
#include "products/model.h"
#include "system/lists.h"

namespace neighbours {
class Carried {
 public:
  explicit Carried(products::Feature& reference);
  Carried(const Carried&) = delete;
  ~Carried();

  static bool StandsOnOthers(const QORBaseUnknown_var& component);

  // Who stands on one that constraints turned goes where it stands to that as it was drawn: else its drawing would
  // turn, wherever else it is used. Where others only shift, the drawing follows them. True: somebody went.
  bool KeepDrawings() const;

  // Whoever is dragged also takes along what is drawn on nothing else.
  static void AddTo(QORListValQORBaseUnknown_var& body);

 private:
  using All = std::vector<std::pair<QORBaseUnknown_var, QORListValQORBaseUnknown_var>>;
  static All& Current();

  struct Drawn {
    products::Feature *component, *source;
    QORMathTransformation place;  // as it was drawn on the source, where that stood before
  };

  All all;
  std::vector<Drawn> drawn;
  std::map<products::Feature*, QORMathTransformation> before;  // where all components were; empty when nobody is drawn
};
}  // namespace neighbours
