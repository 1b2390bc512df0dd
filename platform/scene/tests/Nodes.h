#pragma once
// Features that show a block of their own, and their children.
#include <functional>

#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"
#include "scene/displays/QORExtIVisu.h"

class NodeVisu : public QORExtIVisu {
  QOR_CLASS(NodeVisu, QORExtIVisu)
  QORRep* BuildRep() override;
  int ModifyRep(const QORNotification& notice) override;
  int built = 0, modified = 0, shown = 1;
  QORBody_var body;
  std::function<void()> whileBuilt, whileModified;
};

// The container gets the catalog.
QORISpecObject_var MakeNode(const QORIContainer_var& container, const QORISpecObject_var& father = nullptr);
NodeVisu& Visu(const QORISpecObject_var& node);
