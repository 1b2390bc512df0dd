#include "neighbours/sketch/feature/settle_sketch.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <optional>
#include <string>

#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "neighbours/build_step.h"
#include "neighbours/sketch/feature/SketchPicture.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/settling/Phases.h"
#include "neighbours/sketch/settling/Price.h"
#include "neighbours/sketch/settling/mishaps.h"
#include "neighbours/sketch/settling/one_by_one.h"
#include "neighbours/sketch/settling/outlines.h"
#include "system/traces.h"

namespace neighbours {
namespace {
// With QORTraces=SKETCH each phase tells what lies elsewhere after it than before, and how far from there.
QORTrace phasesTold("SKETCH", "which phase moves what when a sketch settles");

class SketchSettling {
 public:
  SketchSettling(const QORISpecObject_var& sketch, const std::vector<BroughtIn>& sources) : drawing(sketch, sources) {}

  void Run();

  std::vector<std::vector<Drawn>> way;  // nothing where all stays

 private:
  void Settle();
  void SettleSoundly(const Picture& start);
  Clash SettleAtOnce();
  QORUnicodeString FindOtherShape(const Picture& start) const;
  void Tell(const std::string& text) const;
  void Trace(const char* phase, const Picture& before, const Picture& now) const;
  QORUnicodeString TextOf(const Clash& clash);

  SketchPicture drawing;
  Picture& picture = drawing.picture;
  Phases phases{picture, [this](auto... seen) { Trace(seen...); }};
  bool isDirect = false;  // whether the phases led there without rings that part or another size to begin with
};

void SketchSettling::Run() {
  const bool isNew = !drawing.reference.IsKnown();
  if (drawing.AskConditions()) {
    drawing.HoldWhatIsFixed();
    const Picture start = picture;
    if (isNew || !drawing.ComesAsItIs()) Settle();
    drawing.WriteAll(start);
  }
  if (isNew) drawing.WriteCorners();
  drawing.WriteSources();
  drawing.MeasureRest();
}

void SketchSettling::Tell(const std::string& text) const {
  phasesTold.Put((qor::AliasOf(drawing.sketch).ToUtf8() + ", " + text + "\n").c_str());
}

void SketchSettling::Trace(const char* phase, const Picture& before, const Picture& now) const {
  if (!phasesTold.IsActive()) return;
  std::string text;
  for (std::size_t i = 0; i < drawing.features.size(); ++i) {
    const Drawn was = before.Look(int(i)), is = now.Look(int(i));
    double way = 0;
    for (std::size_t k = 0; k < is.numbers.size(); ++k) way = std::max(way, std::abs(is.numbers[k] - was.numbers[k]));
    if (way < Joined) continue;
    char moved[40];
    std::snprintf(moved, sizeof moved, " by %.3f,", way);
    text += " " + std::string(qor::AliasOf(drawing.features[i]).ToUtf8()) + moved;
  }
  if (text.empty()) return;
  text.pop_back();
  Tell(phase + (":" + text));
}

void SketchSettling::Settle() {
  drawing.KeepProfile();
  const Picture start = picture;
  // What was typed roughly gets exact when it settles for the first time.
  if (!drawing.reference.IsKnown() || start.AsksForChange()) {
    // From the axis of now, rules would measure another drawing after other values.
    picture.Shift(-drawing.origin);
    SettleSoundly(Picture(picture));
    picture.Shift(drawing.origin);
  }
  Trace("In the end", start, picture);
  way = {drawing.ReadDrawing(), start.Seen(), picture.Seen()};
}

// All values at once, or one after the other where that leads to a better drawing. After a refusal no line may lean
// that ran along an axis: values that contradict each other would hold in a plate that stands askew.
void SketchSettling::SettleSoundly(const Picture& start) {
  const Clash clash = SettleAtOnce();
  const QORUnicodeString refused = clash.conditions.empty() ? FindOtherShape(start) : TextOf(clash);
  const bool isRefused = refused.GetLengthInChar();
  const Picture atOnce = picture;
  const Price price = isRefused ? Price() : PriceOf(start, atOnce);
  if (!isRefused && !price.IsHigh() && phases.HaveWishesHeld()) return;

  Tell("New values come one after the other");
  const std::optional<Picture> oneByOne = SettleOneByOne(start, [&](Picture& next) {
    if (next == start) {  // as there is only one new value
      next.numbers = atOnce.numbers;
      return !isRefused && isDirect;
    }
    picture = next;
    if (!phases.SettleAsExpected().conditions.empty() || FindOtherShape(start).GetLengthInChar()) return false;
    next.numbers = picture.numbers;
    return true;
  });
  const Price other = oneByOne ? PriceOf(start, *oneByOne) : Price();
  const bool isBetter = oneByOne && (isRefused ? !other.leaning : other < price);
  if (isRefused && !isBetter) Refuse(refused);
  picture = isBetter ? *oneByOne : atOnce;
}

Clash SketchSettling::SettleAtOnce() {
  isDirect = true;
  for (;;) {
    drawing.HoldWhatIsFixed();
    const Picture there = picture;
    const Clash clash = phases.SettleAsExpected();
    if (clash.conditions.empty()) return {};
    isDirect = false;
    const Picture failed = std::exchange(picture, there);
    if (drawing.PartRingsOf(clash)) continue;
    if (phases.SettleAtNewSize(clash)) return {};
    picture = failed;
    return clash;
  }
}

QORUnicodeString SketchSettling::TextOf(const Clash& clash) {
  std::vector<QORISpecObject_var> involved = drawing.Involved(clash);
  QORUnicodeString names;
  for (std::size_t i = 0; i < involved.size(); ++i)
    names = names + (!i ? "" : i + 1 < involved.size() ? ", " : " and ") + qor::AliasOf(involved[i]);
  if (std::size_t(clash.vanished) < drawing.features.size())  // people draw no others
    return names + ": " + qor::AliasOf(drawing.features[std::size_t(clash.vanished)]) + " would shrink to nothing.";
  return names + (involved.size() > 1 ? " contradict each other." : " cannot hold.");
}

// A shape would silently get a pin where it had a hole, or an outline would be inside out. Whoever wants that draws it
// anew.
QORUnicodeString SketchSettling::FindOtherShape(const Picture& start) const {
  if (!qor::LinksTo(drawing.sketch, QORISpecObject::ClassName(), "Profile").Size()) return {};
  const std::map<Lying, const char*> would = {{Lying::Apart, " would come out of the outline around it."},
                                              {Lying::Within, " would come to lie in another outline."},
                                              {Lying::Across, " would cross or touch another outline."}};
  for (int element : FindMishaps(start, picture).passed)
    if (IsInsideOut(start, picture, element))
      return qor::AliasOf(drawing.features[std::size_t(element)]) + " would be turned over.";
  for (const Stray& stray : FindStrays(start, picture))
    return qor::AliasOf(drawing.features[std::size_t(stray.element)]) + would.at(stray.is);
  return {};
}
}  // namespace

std::vector<std::vector<Drawn>> SettleSketch(const QORISpecObject_var& sketch, const std::vector<BroughtIn>& sources) {
  SketchSettling settling(sketch, sources);
  settling.Run();
  return settling.way;
}
}  // namespace neighbours
