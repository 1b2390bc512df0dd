#pragma once
// What the engine needs of a document; QORDocument derives from it.
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "features/records/Container.h"

namespace features {
// Where a document stood at its last save there. What was made later is not the same in two copies of a file, though
// it may have the same number.
struct FormerFile {
  std::string place;
  std::map<int, int> lastNumbers;  // by container
};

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
  // Of one that shows others: its own file, and those from which it was copied, renamed or saved anew; the newest
  // first.
  std::vector<FormerFile> formerFiles;
  // Of one that follows others in assemblies that were saved anew since: what each of these remembered then. Its own
  // file comes first there.
  std::vector<std::vector<FormerFile>> assemblies;
};
}  // namespace features
