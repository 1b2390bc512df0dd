#pragma once
// How a drawing settles after a new value, as people expect it. CONTRIBUTING.md tells the phases in their order.
#include <functional>

#include "neighbours/sketch/settling/solve.h"

namespace neighbours {
class Phases {
 public:
  // Hears of each phase what the drawing was before it and is now: whoever looks for the one that moved something asks
  // for it. An attempt that failed is followed by the next one, which begins where the first one did.
  using Listener = std::function<void(const char* phase, const Picture& before, const Picture& now)>;

  Phases(Picture& picture, Listener listener) : picture(picture), listener(std::move(listener)) {}

  Clash SettleAsExpected() { return SettleMoved() ? Clash() : SettleAsExpected(1); }

  bool HaveWishesHeld() const { return haveWishesHeld; }  // in the last drawing, all that could be had together

  // Lengths that were typed in another unit and are corrected together lead too far for any way: on it, all that is
  // drawn would be next to nothing. So what belongs together becomes as large as its lengths are now, about the origin,
  // and settles from there.
  bool SettleAtNewSize(const Clash& clash);

 private:
  void LeadFromOldPlaces(double growth);
  Clash SolveFromOldPlaces(double growth, Clash (&solve)(Picture&));
  bool SolveAlongAxes(const Picture& there, const Clash& clash, const std::function<Clash()>& solve);
  Clash TryToSettle(double growth);
  Clash SettleAsExpected(double growth);
  bool Settles(const Picture& there, const std::function<Clash()>& settle);
  bool SettleMoved();
  bool SettleAboutAxis(double growth);
  bool SettleTurned(double growth);
  Picture::Family FamilyOf(const Clash& clash) const;
  double GrowthOf(const Picture::Family& family) const;

  Picture& picture;
  const Listener listener;
  bool haveWishesHeld = true;
  bool haveTakenAlong = false;  // figures that moved in the last drawing, what is drawn in them
};
}  // namespace neighbours
