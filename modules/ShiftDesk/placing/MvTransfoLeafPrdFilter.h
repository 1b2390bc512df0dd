#pragma once
// Chooses the components that the numeric command moves. A click replaces the choice, or with a modifier changes it.
#include <vector>

#include "ShiftDesk/services/ComponentDrag.h"
#include "ShiftDesk/services/QORMvWarningFixTPanel.h"
#include "commands/agents/QORPathElementAgent.h"

struct MovedComponents {
  struct Component {
    QORPathElement_var path;
    ComponentDrag drag;
  };

  std::vector<Component> list;

  std::vector<Component>::iterator Find(const QORPathElement_var& path);
  bool Holds(const QORIMovable_var& movable) const;
};

class MvTransfoLeafPrdFilter : public QORAcquisitionFilter {
 public:
  explicit MvTransfoLeafPrdFilter(MovedComponents& selected);
  ~MvTransfoLeafPrdFilter() override;

  enum Mode { Leaves = 0, Components = 1 };

  void SetMode(Mode given) { mode = given; }

  int GetStatus() override;

 private:
  int ProcessFilter(QORPathElement* path, int modifier, bool apply);
  void Add(const QORPathElement_var& path, const QORIProduct_var& product, const ComponentDrag& drag);

  MovedComponents& selected;
  Mode mode = Components;
  qor::Weak<QORMvWarningFixTPanel> warning;
};
