#pragma once
// Lists the objects below a feature that a filter accepts, the last one visited first.
#include "system/component.h"
#include "system/lists.h"

using QORKWFactFilter = int (*)(const QORBaseUnknown_var& object, void* data);

class QORIKWFactRetriever : public QORBaseUnknown {
  QOR_INTERFACE(QORIKWFactRetriever, QORBaseUnknown, "6e37e18f-b13c-5870-9a92-04bb1290aaed", "KnowledgeItf")
  virtual void RetrieveFacts(QORKWFactFilter filter, void* data, QORListValQORBaseUnknown_var& facts) = 0;
};
QOR_HANDLE(QORIKWFactRetriever)
