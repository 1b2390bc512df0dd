#include "neighbours/sketch/feature/settle_sketch.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <string>

#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "neighbours/build_step.h"
#include "neighbours/sketch/feature/FormerDrawings.h"
#include "neighbours/sketch/feature/SketchPicture.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/settling/Phases.h"
#include "neighbours/sketch/settling/WayBack.h"
#include "neighbours/sketch/settling/mishaps.h"
#include "neighbours/sketch/settling/outlines.h"
#include "system/traces.h"

namespace neighbours {
namespace {
// With QORTraces=SKETCH each phase tells what lies elsewhere after it than before, and how far from there.
QORTrace phasesTold("SKETCH", "which phase moves what when a sketch settles");

class SketchSettling {
 public:
  SketchSettling(const QORISpecObject_var& sketch, const std::vector<BroughtIn>& sources)
      : sketch(sketch), drawing(sketch, sources) {}

  void Run();

  std::vector<std::vector<Drawn>> way;  // the drawings from before until now

 private:
  void Settle(FormerDrawings& former);
  void SettleAnew(WayBack& back);
  void Trace(const char* phase, const Picture& before, const Picture& now) const;
  [[noreturn]] void Tell(const Clash& clash);
  void RefuseOtherShape(const FormerDrawings& former) const;

  const QORISpecObject_var sketch;
  SketchPicture drawing;
  Picture& picture = drawing.picture;
  Phases phases{picture, [this](auto... seen) { Trace(seen...); }};
};

void SketchSettling::Run() {
  if (drawing.AskConditions()) {
    const auto count = std::ranges::count_if(drawing.constraints, &Constraint::drives);
    FormerDrawings former(sketch, int(count), drawing.ReadAll());
    Settle(former);
    RefuseOtherShape(former);
    drawing.RememberHeadings();
    drawing.WriteAll();
    const WayBack back(picture, former.All());
    if (!former.All().empty() && !back.HasLeftSidesOf(former.All().front()))
      former.ForgetIf([&](const Numbers& one) { return back.HasLeftSidesOf(one); });
    former.Remember(drawing.ReadAll());
  }
  drawing.WriteCorners();
  drawing.WriteSources();
  drawing.MeasureRest();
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
  text.back() = '\n';
  phasesTold.Put((qor::AliasOf(sketch).ToUtf8() + ", " + phase + ":" + text).c_str());
}

void SketchSettling::Settle(FormerDrawings& former) {
  if (!former.All().empty()) drawing.KeepProfile();
  way = {picture.Seen()};
  drawing.HoldWhatIsFixed();
  const Picture before = picture;
  WayBack back(picture, former.All());
  if (back.Return([this] { way.push_back(picture.Seen()); })) return Trace("Back to a former drawing", before, picture);
  way.resize(1);
  SettleAnew(back);
  auto settle = [this] { return phases.SettleAsExpected(); };
  Picture settled = picture;
  back.Mend(settle);
  Trace("In line again, from a former drawing", settled, picture);
  settled = picture;
  back.TakeSidesAgain(settle);
  Trace("On the former sides again", settled, picture);
  Trace("In the end", before, picture);
  way.push_back(picture.Seen());
}

void SketchSettling::SettleAnew(WayBack& back) {
  for (;;) {
    drawing.HoldWhatIsFixed();
    if (phases.PartAsBefore()) return;
    const Picture there = picture;
    const Clash clash = phases.SettleAsExpected();
    if (clash.conditions.empty()) return;
    const Picture failed = std::exchange(picture, there);
    if (drawing.PartRingsOf(clash)) continue;
    if (phases.SettleAtNewSize(clash)) return;
    picture = there;
    if (back.TakeSidesAgain([this] { return phases.SettleAsExpected(); })) return;
    picture = failed;
    Tell(clash);
  }
}

void SketchSettling::Tell(const Clash& clash) {
  std::vector<QORISpecObject_var> involved = drawing.Involved(clash);
  QORUnicodeString names;
  for (std::size_t i = 0; i < involved.size(); ++i)
    names = names + (!i ? "" : i + 1 < involved.size() ? ", " : " and ") + qor::AliasOf(involved[i]);
  if (std::size_t(clash.vanished) < drawing.features.size())  // people draw no others
    Refuse(names + ": " + qor::AliasOf(drawing.features[std::size_t(clash.vanished)]) + " would shrink to nothing.");
  Refuse(names + (involved.size() > 1 ? " contradict each other." : " cannot hold."));
}

// A shape would silently get a pin where it had a hole, or an outline would be inside out. Whoever wants that draws it
// anew: after that no former drawing is known.
void SketchSettling::RefuseOtherShape(const FormerDrawings& former) const {
  if (former.All().empty() || !qor::LinksTo(sketch, QORISpecObject::ClassName(), "Profile").Size()) return;
  const std::map<Lying, const char*> would = {{Lying::Apart, " would come out of the outline around it."},
                                              {Lying::Within, " would come to lie in another outline."},
                                              {Lying::Across, " would cross or touch another outline."}};
  const Picture before = WayBack(picture, former.All()).With(former.All().back());
  for (int element : FindMishaps(before, picture).passed)
    if (IsInsideOut(before, picture, element))
      Refuse(qor::AliasOf(drawing.features[std::size_t(element)]) + " would be turned over.");
  for (const Stray& stray : FindStrays(before, picture))
    Refuse(qor::AliasOf(drawing.features[std::size_t(stray.element)]) + would.at(stray.is));
}
}  // namespace

std::vector<std::vector<Drawn>> SettleSketch(const QORISpecObject_var& sketch, const std::vector<BroughtIn>& sources) {
  SketchSettling settling(sketch, sources);
  settling.Run();
  return settling.way;
}
}  // namespace neighbours
