#pragma once
// Which links of parts could not follow their source, over several updates for one command. Each update of a part
// forgets what failed in the one before, and tries that again only once the source has changed.
#include <vector>

#include "features/QORISpecObject.h"

class LinkFailures {
 public:
  void Note(const QORListValQORISpecObject_var& parts);  // after an update of them
  void Restore() const;                                  // in the reports of their parts: those that still fail

 private:
  struct Failure {
    QORISpecObject_var part, import;
    QORUnicodeString message;
  };

  std::vector<Failure> failures;
};
