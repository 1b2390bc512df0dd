#include "naming/QORBrpRoot.h"

#include "naming/QORBrpGraph.h"

QOR_REGISTER(QORBrpRoot, Implementation, "QORGngGraph")

QORBaseUnknown_var QORBrpRoot::GetAssociatedObject(int position) const {
  if (position < 1 || position > GetNbAssociatedObjects()) return {};
  auto& associated = objects[std::size_t(position - 1)];
  if (!associated.object && associated.tag) associated.object = graph->FindObject(associated.tag);
  return associated.object;
}
