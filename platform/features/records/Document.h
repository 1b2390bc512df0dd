#pragma once
// What the engine needs of a document; QORDocument derives from it.
#include <cstdint>
#include <string>
#include <vector>

#include "features/records/Container.h"

namespace features {
class Document : public qor::Object {
 public:
  Document();  // known to the session from here on
  ~Document() override;

  // By anybody since it was last saved, unless undo led back there. Not when only another document made it out of date.
  bool IsChanged() const { return content != savedContent; }

  void SetChanged();

  void SetUnchanged() { savedContent = content; }

  Ref<Container> compound;                      // always there; the containers of the document are its members
  std::uint64_t content = 0, savedContent = 0;  // each change leads to another number, undo and redo to former ones
  std::uint64_t changed;                        // number of the last change of any of its features
  bool undoable = true;                         // false: changes are not recorded (clipboard)
  bool closing = false, loading = false;
  bool waiting = false;  // links in it lead to documents that are closed
  // Where it was saved, the newest first. Links to files that were not found since lead from one of the former ones.
  std::vector<std::string> folders;
  std::vector<std::string> formerFiles;  // of which it was saved as a copy, the newest first
};
}  // namespace features
