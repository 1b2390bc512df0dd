#pragma once
// Who is drawn on whom. A part remembers in which assemblies it was drawn: each is a context, with the way to the part,
// and an input for all that it took from others there. The assembly has a connector for each input, which leads to its
// source. All else follows from these, and from the ties of what was copied together.
#include <functional>
#include <vector>

#include "products/model.h"

namespace products {
std::vector<Feature*> ContextsOf(Feature& reference);
Feature* ConnectorOf(Feature& input);               // null when it is gone
bool IsDrawnOn(const Feature& connector);           // else a constraint holds what it leads to
Feature* StepIn(Feature& reference, Feature& way);  // the component of the reference through which that way leads
void ForEachSource(Feature& reference, const std::function<void(Feature& input, Feature& source)>& work);

struct DrawnOn {
  enum Tie {
    Here,       // the part, or something in it, was drawn in this assembly
    Copied,     // it was copied together with its source: each copy belongs to that one
    Elsewhere,  // it was drawn in an assembly of which this is a copy, or the other way round
    Alike       // nothing ties it here, but it lies to the source as it does where it was drawn
  };

  Tie tie;
  Feature *part, *source;       // the source is a component of the assembly that was asked about; null outside of it
  Feature *connector, *input;   // the way to what was taken; the input is null where it only lies as drawn
  QORMathTransformation place;  // where the part would stand to the source as it was drawn
  bool isBeside = false;        // it only lies like the one that the part is drawn on, which is here as well
};

// All that something in the assembly is tied to here: its components, and parts at any depth that were drawn elsewhere.
std::vector<DrawnOn> ListTies(Feature& reference);
std::vector<DrawnOn> ListDrawnElsewhere(Feature& reference);  // those of them that were drawn in another assembly
// The components beside this one on which it stands: to which it is tied, or else those that lie alike.
std::vector<DrawnOn> ListDrawnOn(Feature& component);

// A part and what it is drawn on no longer lie to each other as they did, since one of them moved.
struct Parting {
  Feature& component;              // that shows the part
  QORMathTransformation from, to;  // where the one that moved was, and is now
  bool hasLeft;                    // that was the component itself
  bool isHeld;                     // constraints join or move them: else people may turn the part as they like
};

// Whether the component goes back to where it lies as it was drawn. Else its drawing follows what it is drawn on, in
// all components that show the part. So nothing turns that constraints hold, and who moves one of several such
// components does not shift what the others show.
bool GoesBack(const Parting& parting);

// Whether the component, or something in it, may stand on others in whatever way. Few do.
bool MayBeDrawn(Feature& component);
bool IsDrawn(Feature& component);            // the part, or something in it, on others of whatever assembly
bool IsSource(const Feature& component);     // something is drawn on the part, or on something in it
bool IsDrawnHere(const Feature& component);  // the part, or something in it, on others of this assembly
}  // namespace products
