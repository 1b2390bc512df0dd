#pragma once
// What people did to the model by hand while calls were recorded, as far as no call tells it.
#include <set>
#include <vector>

#include "features/journal/Journal.h"
#include "system/lists.h"

namespace qor {
class HandWork {
 public:
  HandWork() : before(features::Journal::Get().Newest()) {}

  void Hear(features::Feature&, features::Journal::Deed, bool isTold);
  void MarkUndone(int first, int last, bool back);
  void MarkThrownAway(const features::Document&, const std::set<int>& transactions);

  // A call that is written down made the feature, or changed it in that transaction. One that describes the whole
  // feature also tells what was done to it before, and what came and went in it; but not how something in it was
  // changed before, such as the name of a dimension.
  void TellMade(const features::Feature&);
  void TellChanged(const features::Feature&, int transaction, bool isWhole);

  bool IsNew(const features::Feature& feature) const;  // made since the recording began, by hand or by a call
  bool HasMade(const features::Feature&) const;        // it, or what it is in, and no call: scripts do not have it
  QORListValQORUnicodeString GetNames() const;         // as people know what no call tells

 private:
  struct Deed {
    features::Ref<features::Feature> feature;
    features::Journal::Deed kind;
    int transaction;
    QORUnicodeString name;  // of what was removed
    bool isTold, isUndone;
  };

  bool Has(const features::Feature*, features::Journal::Deed) const;
  bool IsListed(const Deed&) const;
  std::vector<const features::Feature*> ListMadeUsers(const features::Feature*) const;  // outside of it

  std::vector<Deed> deeds;
  const int before;            // the last transaction that is older than the recording
  std::set<int> undoneBefore;  // those of the older ones that were turned back since
};
}  // namespace qor
