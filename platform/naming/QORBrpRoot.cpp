#include "naming/QORBrpRoot.h"

#include "naming/QORBrpGraph.h"

QOR_REGISTER(QORBrpRoot, Implementation, "QORGngGraph")

void QORBrpRoot::LetGo() {
  for (auto& associated : objects)
    if (associated.tag) associated.object = nullptr;
}

QORBaseUnknown_var QORBrpRoot::GetAssociatedObject(int position) const {
  if (position < 1 || position > GetNbAssociatedObjects()) return {};
  auto& associated = objects[std::size_t(position - 1)];
  if (associated.object || !associated.tag) return associated.object;
  QORBaseUnknown_var found = graph->FindObject(associated.tag);
  if (IsCurrent()) associated.object = found;
  return found;
}
