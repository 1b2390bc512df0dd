#pragma once
// What became of what in one copy or paste: pairs of a source and the object made from it, in the order of their
// making. The first pair is that of the containers. A source whose copy was refused has an empty partner.
#include <unordered_map>

#include "system/component.h"
#include "system/lists.h"

class QORBaseUnknown_Associations {
 public:
  void AddAssociation(const QORBaseUnknown_var& source, const QORBaseUnknown_var& made);

  QORBaseUnknown_var IsAssociatedTo(const QORBaseUnknown_var& source) const;  // the object made from it, or empty
  QORBaseUnknown_var WasAssociatedTo(const QORBaseUnknown_var& made) const;   // its source, or empty

  // All objects made, all sources; one entry for each pair.
  const QORListValQORBaseUnknown_var& GetIsAssociatedTo() const { return made; }

  const QORListValQORBaseUnknown_var& GetWasAssociatedTo() const { return sources; }

  // Pairs by position, from 1.
  int Size() const { return sources.Size(); }

  QORBaseUnknown_var IsAssociatedTo(int position) const { return made[position]; }

  QORBaseUnknown_var WasAssociatedTo(int position) const { return sources[position]; }

 private:
  QORListValQORBaseUnknown_var sources, made;
  std::unordered_map<const QORBaseUnknown*, int> bySource, byMade;  // positions, by implementation
};
