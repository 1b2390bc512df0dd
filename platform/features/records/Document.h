#pragma once
// What the engine needs of a document; QORDocument derives from it.
#include <string>
#include <vector>

#include "features/records/Container.h"

namespace features {
class Document : public qor::Object {
 public:
  Document();  // known to the session from here on
  ~Document() override;

  Ref<Container> compound;  // always there; the containers of the document are its members
  bool changed = false;     // by anybody since it was last saved; not when only another document made it out of date
  bool undoable = true;     // false: changes are not recorded (clipboard)
  bool closing = false, loading = false;
  bool waiting = false;  // links in it lead to documents that are closed
  // Where it was saved, the newest first. Links to files that were not found since lead from one of the former ones.
  std::vector<std::string> folders;
};
}  // namespace features
