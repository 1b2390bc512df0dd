#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <random>
#include <sstream>

#include "features/LifeCycleObject.h"
#include "features/QORIProperty.h"
#include "features/QORIUndoTransaction.h"
#include "features/records/catalogs.h"
#include "features/tests/Shapes.h"
#include "system/errors.h"

using namespace shapes;
using features::Journal;

// Everything that undo brings back, with the identity of the records.
static std::string Picture(Part& part) {
  std::ostringstream out;
  for (auto& [number, feature] : features::ContainerOf(part.container)->features) {
    if (feature->IsNull()) continue;
    out << number << " " << static_cast<features::Feature*>(feature) << " " << feature->name
        << (feature->automatic ? "*" : "") << " clean " << feature->clean << " stamp " << feature->stamp;
    for (auto& [name, value] : feature->properties) out << " " << name << "=" << value.GetText();
    for (auto name : feature->Attributes()) {
      out << "\n  " << features::TextOf(name) << " " << feature->Quality(name);
      auto link = [&](const features::LinkPtr& l) {
        auto* target = l->Get();
        out << " >" << (target ? target->number : 0) << "." << l->attribute;
      };
      auto& value = feature->Read(name);
      if (auto* single = std::get_if<features::LinkPtr>(&value); single && (*single)->Get()) link(*single);
      if (auto* list = std::get_if<features::Links>(&value)) std::for_each(list->begin(), list->end(), link);
      if (auto* text = std::get_if<QORUnicodeString>(&value)) out << " " << *text;
      if (auto* real = std::get_if<double>(&value)) out << " " << *real;
    }
    out << "\n  from";
    for (auto* l : feature->pointing)
      if (!l->owner->IsNull()) out << " " << l->owner->number << "." << l->slot;
    out << "\n";
  }
  return out.str();
}

static features::Feature* Record(const QORISpecObject_var& feature) { return features::FeatureOf(feature); }

static void Fill(Part& part) {
  auto length = part.MakeParameter(1);
  for (int i = 0; i < 12; ++i) {
    part.Make("TestConstraint");
    part.AddShape(part.root, "", length);
  }
}

// Without loops, features point to earlier ones only.
static void EditAtRandom(Part& part, std::mt19937& random, bool loops) {
  auto& features = features::ContainerOf(part.container)->features;
  if (features.size() < 5 && part.root) Fill(part);
  if (features.empty()) return;
  auto any = [&]() -> QORISpecObject_var {
    return static_cast<features::Feature*>(std::next(features.begin(), random() % features.size())->second);
  };
  QORISpecObject_var one = any(), two = any();
  if (!one || !two) return;
  if (!loops) {
    if (Record(one)->number < Record(two)->number) std::swap(one, two);
    if (one == two || two == part.root || one->GetStartUp()->GetName() == "TestSolid") return;
  }
  static const char *lists[] = {"_FtrList", "Elements"}, *singles[] = {"Measured", "ResultIN", "Length"};
  auto *list = Key(lists[random() % 2]), *single = Key(singles[random() % 3]);
  auto place = [&] { return int(random() % (At(one)->Size(list) + 1)) + 1; };
  const std::function<void()> edits[] = {
      [&] { part.Make("TestConstraint"); },
      [&] {
        if (part.root) part.AddShape(part.root, "", two);
      },
      [&] {
        if (one != part.root) LifeCycleObject_var(one)->remove(0);
      },
      [&] { At(one)->InsertAt(list, two, place()); },
      [&] { At(one)->RemovePosition(list, place()); },
      [&] { At(one)->SetSpecObject(list, two, place()); },
      [&] { At(one)->MoveToPosition(list, two, place()); },
      [&] { At(one)->SetSpecObject(single, two); },
      [&] { At(one)->Refer(single, Key("ResultOUT"), two); },
      [&] { At(one)->Unset(random() % 2 ? single : list); },
      [&] { At(one)->SetQuality(Key("Elements"), QORAttrInOut(random() % 3)); },
      [&] { one->SetName(std::to_string(random() % 100)); },
      [&] { QORIProperty_var(one)->define_property("Mark", std::to_string(random() % 9).c_str()); },
      [&] { one->AddAttribute("Own" + std::to_string(random() % 3), tk_specobject, sp_IN)->SetSpecObject(two); },
      [&] {
        if (QORError* error = qor::Guard([&] { one->Update(nullptr); })) Flush(error);
      },
      [&] {
        if (QORError* error = qor::Guard([&] { two->Update(nullptr); })) Flush(error);
      },
      [&] { one->IsUpToDate(nullptr); },
  };
  edits[random() % std::size(edits)]();
}

// The state of each feature says by itself whether all its inputs are up to date, and what was remembered still holds.
static void ExpectSoundStates(Part& part, const std::string& where) {
  auto& features = features::ContainerOf(part.container)->features;
  std::map<int, bool> remembered;
  for (auto& [number, feature] : features)
    if (!feature->IsNull()) remembered[number] = QORISpecObject_var(&*feature)->IsUpToDate(nullptr);
  for (auto& [number, feature] : features) feature->known = false;
  for (auto& [number, answer] : remembered) {
    QORISpecObject_var feature = &*features.at(number);
    ASSERT_EQ(feature->IsUpToDate(nullptr), answer) << number << where;
    ASSERT_EQ(Record(feature)->clean, answer) << number << where;
  }
}

TEST(Journal, TurnsAnythingBackAndForward) {
  for (unsigned seed = 1; seed <= 40; ++seed) {
    std::mt19937 random(seed);
    Part part;
    Fill(part);
    for (int i = 0; i < 60; ++i) EditAtRandom(part, random, false);
    Journal& journal = Journal::Get();
    std::vector<std::string> pictures{Picture(part)};
    std::vector<int> steps;
    for (int step = 0; step < 8; ++step) {
      steps.push_back(journal.Begin());
      for (int i = 0; i < 12; ++i) EditAtRandom(part, random, false);
      journal.Commit();
      ExpectSoundStates(part, " after step " + std::to_string(step) + " of " + std::to_string(seed));
      pictures.push_back(Picture(part));
    }
    for (int i = 7; i >= 0; --i) {
      journal.Undo(steps[i], steps[i]);
      ASSERT_EQ(Picture(part), pictures[i]) << "undo " << i << " of " << seed;
      ExpectSoundStates(part, " after undo " + std::to_string(i) + " of " + std::to_string(seed));
    }
    journal.Redo(steps[0], steps[4]);
    ASSERT_EQ(Picture(part), pictures[5]) << seed;
    journal.Undo(steps[2], steps[4]);
    ASSERT_EQ(Picture(part), pictures[2]) << seed;

    journal.Begin();
    for (int i = 0; i < 12; ++i) EditAtRandom(part, random, false);
    journal.Abort();
    ASSERT_EQ(Picture(part), pictures[2]) << seed;
    journal.Forget(0, steps[7]);
  }
}

// Whatever fails amid a step leaves no trace in it; what succeeds belongs to it, and to its undo.
TEST(Journal, WorkAmidAStepIsDoneOrTakenBackAsAWhole) {
  Part part;
  Journal& journal = Journal::Get();
  std::mt19937 random(7);
  auto edit = [&] {
    for (int i = 0; i < 20; ++i) EditAtRandom(part, random, false);
  };
  std::vector<std::string> before;
  std::vector<int> steps;
  for (int round = 0; round < 20; ++round) {
    before.push_back(Picture(part));
    steps.push_back(journal.Begin());
    edit();
    const std::string amid = Picture(part);
    QORError* error = journal.AllOrNothing([&] {
      edit();
      qor::Raise(new QORInternalError);
    });
    ASSERT_TRUE(error);
    Flush(error);
    EXPECT_EQ(Picture(part), amid) << round;
    EXPECT_EQ(journal.AllOrNothing(edit), nullptr);
    EXPECT_EQ(journal.Current(), steps.back());
    edit();
    journal.Commit();
  }
  const std::string end = Picture(part);
  for (int round = 20; round-- > 0;) {
    journal.Undo({steps[std::size_t(round)]});
    ASSERT_EQ(Picture(part), before[std::size_t(round)]) << round;
  }
  journal.Redo(steps);
  EXPECT_EQ(Picture(part), end);
}

TEST(Journal, FindsElementsThatMovedWithoutIt) {
  Part part;
  Journal& journal = Journal::Get();
  auto cst = part.Make("TestConstraint"), a = part.Make("TestFeature", "A"), b = part.Make("TestFeature", "B");
  int step = journal.Begin();
  Set(cst, "Elements", a);
  journal.Commit();
  At(cst)->InsertAt(Key("Elements"), b, 1);
  journal.Undo(step, step);
  EXPECT_EQ(At(cst)->Size(Key("Elements")), 1);
  EXPECT_EQ(Get(cst, "Elements", 1), b);
  journal.Forget(step, step);
}

TEST(Journal, PutsElementsBackBetweenTheirNeighboursWhateverCameSince) {
  Part part;
  Journal& journal = Journal::Get();
  auto cst = part.Make("TestConstraint");
  auto names = [&] {
    std::string text;
    for (int i = 1; i <= At(cst)->Size(Key("Elements")); ++i) text += Get(cst, "Elements", i)->GetName().ToUtf8();
    return text;
  };
  for (const char* name : {"A", "B", "C"}) Set(cst, "Elements", part.Make("TestFeature", name));
  int older = journal.Begin();
  Set(cst, "Elements", part.Make("TestFeature", "D"));
  At(cst)->MoveToPosition(Key("Elements"), Get(cst, "Elements", 1), 3);
  At(cst)->RemovePosition(Key("Elements"), 2);
  int newer = journal.Begin();
  At(cst)->InsertAt(Key("Elements"), part.Make("TestFeature", "E"), 1);
  journal.Commit();
  EXPECT_EQ(names(), "EBAD");
  journal.Undo(older, older);
  EXPECT_EQ(names(), "EABC");  // as if that one had been alone
  journal.Redo(older, older);
  EXPECT_EQ(names(), "EBAD");
  journal.Forget(older, newer);
}

// Two windows on one part undo by themselves: the first what it made, the second what it removed.
TEST(Journal, WhatWasMadeAndRemovedLivesWhenBothSaySo) {
  Journal& journal = Journal::Get();
  for (bool removalFirst : {false, true}) {
    Part part;
    auto owner = part.Make("TestFeature", "Owner");
    int made = journal.Begin();
    auto a = part.Make("TestFeature", "A");
    Set(owner, "_FtrList", a);
    int removed = journal.Begin();
    LifeCycleObject_var(a)->remove(0);
    journal.Commit();
    int first = removalFirst ? removed : made, second = removalFirst ? made : removed;
    journal.Undo(first, first);
    EXPECT_EQ(a->IsNull(), !removalFirst);
    journal.Undo(second, second);
    EXPECT_TRUE(a->IsNull());
    journal.Redo(made, made);
    EXPECT_FALSE(a->IsNull());
    EXPECT_EQ(owner->ListComponents().Size(), 1);
    journal.Redo(removed, removed);
    EXPECT_TRUE(a->IsNull());
    EXPECT_EQ(owner->ListComponents().Size(), 0);
    journal.Forget(made, removed);
  }
}

// Each step puts an element into a list, takes one out, or replaces one, and writes the same value anew, also to an
// attribute that the first of them has declared. What there is depends on which are undone, not on the order in which
// that happened.
TEST(Journal, TurnsStepsInAnyOrder) {
  Part part;
  Journal& journal = Journal::Get();
  auto cst = part.Make("TestConstraint"), a = part.Make("TestFeature", "A"), b = part.Make("TestFeature", "B"),
       c = part.Make("TestFeature", "C"), length = part.MakeParameter(0);
  Set(cst, "Elements", a);
  auto numbers = cst->AddAttribute("Numbers", tk_list, tk_double, sp_NEUTRAL);
  numbers->SetDouble(0, 1);
  auto show = [&] {
    std::string text;
    for (int i = 1; i <= At(cst)->Size(Key("Elements")); ++i) text += Get(cst, "Elements", i)->GetName().ToUtf8();
    EXPECT_EQ(numbers->GetDouble(1), At(length)->GetDouble(Key("Value")));
    auto own = cst->GetAttribute("Own");
    EXPECT_EQ(own ? own->GetDouble() : 0, At(length)->GetDouble(Key("Value")));
    return text + std::to_string(int(At(length)->GetDouble(Key("Value"))));
  };
  auto count = [&](int value) {
    SetValue(length, value);
    numbers->SetDouble(value, 1);
    cst->AddAttribute("Own", tk_double, sp_NEUTRAL)->SetDouble(value);
  };
  std::array<int, 3> steps;
  steps[0] = journal.Begin();
  Set(cst, "Elements", b);
  count(1);
  steps[1] = journal.Begin();
  At(cst)->SetSpecObject(Key("Elements"), c, 2);
  count(2);
  steps[2] = journal.Begin();
  At(cst)->RemovePosition(Key("Elements"), 2);
  count(3);
  journal.Commit();
  std::array<int, 3> order{0, 1, 2};
  do {
    for (int i : order) {
      journal.Undo(steps[i], steps[i]);
      show();
    }
    EXPECT_EQ(show(), "A0") << order[0] << order[1] << order[2];
    for (int i : {1, 2, 0}) journal.Redo(steps[i], steps[i]);
    EXPECT_EQ(show(), "A3") << order[0] << order[1] << order[2];
    journal.Undo(steps[2], steps[2]);
    EXPECT_EQ(show(), "AC2") << order[0] << order[1] << order[2];
    journal.Undo(steps[1], steps[1]);
    EXPECT_EQ(show(), "AB1") << order[0] << order[1] << order[2];
    journal.Redo(steps[1], steps[2]);
  } while (std::ranges::next_permutation(order).found);
  journal.Forget(steps[0], steps[2]);
}

TEST(Journal, KeepsAChildWithTheFatherThatTheNewerStepGaveIt) {
  Part part;
  Journal& journal = Journal::Get();
  auto a = part.Make("TestFeature", "A"), b = part.Make("TestFeature", "B"), c = part.Make("TestFeature", "C"),
       child = part.Make("TestFeature", "Child");
  for (auto& last : {a, c}) {
    Set(a, "_FtrList", child);
    int older = journal.Begin();
    child->ChangeFather("_FtrList", b, "_FtrList");
    int newer = journal.Begin();
    child->ChangeFather("_FtrList", last, "_FtrList");
    journal.Commit();
    journal.Undo(older, older);
    EXPECT_EQ(child->GetFather(), last);
    journal.Redo(older, older);
    EXPECT_EQ(child->GetFather(), last);
    EXPECT_EQ(last->ListComponents().Size(), 1);
    journal.Forget(older, newer);
  }
}

TEST(Journal, EveryFeatureKeepsOneFatherThatIsNotBelowIt) {
  Part part;
  Journal& journal = Journal::Get();
  auto a = part.Make("TestFeature", "A"), b = part.Make("TestFeature", "B"), c = part.Make("TestFeature", "C");
  int step = journal.Begin();
  Set(a, "_FtrList", b);
  journal.Undo(step, step);
  Set(b, "_FtrList", a);
  journal.Redo(step, step);
  EXPECT_TRUE(a->GetFather() == b && !b->GetFather());

  auto d = part.Make("TestFeature", "D");
  int next = journal.Begin();
  Set(c, "_FtrList", d);
  journal.Undo(next, next);
  Set(b, "_FtrList", d);
  journal.Redo(next, next);
  EXPECT_EQ(d->GetFather(), b);  // which took it in last
  EXPECT_EQ(c->ListComponents().Size(), 0);
  journal.Forget(step, next);
}

TEST(Journal, WritesOutsideOfTransactionsDoNoHarm) {
  for (unsigned seed = 1; seed <= 40; ++seed) {
    std::mt19937 random(seed);
    Part part;
    Fill(part);
    Journal& journal = Journal::Get();
    std::vector<int> steps;
    for (int i = 0; i < 200; ++i) {
      if (i % 20 == 0) steps.push_back(journal.Begin());
      if (i % 20 == 10) journal.Commit();
      EditAtRandom(part, random, true);
    }
    for (int round = 0; round < 2; ++round) {
      journal.Undo(steps[0], steps.back());
      Picture(part);
      journal.Redo(steps[0], steps.back());
      Picture(part);
    }
    journal.Forget(0, steps.back());
  }
}

// A shape that says that it is up to date holds the sum of the lengths up to it. Programs also change things and update
// while no transaction is open, between steps that are taken back and done again.
TEST(Journal, WhoeverSaysThatHeIsUpToDateIsWhateverUndoPassedBy) {
  for (unsigned seed = 1; seed <= 100; ++seed) {
    std::mt19937 random(seed);
    Part part;
    Journal& journal = Journal::Get();
    std::vector<QORISpecObject_var> lengths, shapes;
    for (int i = 0; i < 4; ++i) lengths.push_back(part.MakeParameter(i + 1));
    auto body = part.AddBody("Body");
    auto add = [&] { shapes.push_back(part.AddShape(body, "", lengths[random() % 4])); };
    for (int i = 0; i < 5; ++i) add();
    part.root->Update(nullptr);
    auto any = [&] {
      auto one = shapes[random() % shapes.size()];
      return one->IsNull() ? shapes.front() : one;  // undo took it away
    };
    std::vector<int> done, undone;
    std::string trail;
    const std::pair<const char*, std::function<void()>> edits[] = {
        {"switch", [&] { SetActive(any(), random() % 2); }},
        {"length", [&] { SetValue(lengths[random() % 4], random() % 100); }},
        {"length by the way",
         [&] {
           Journal::Pause pause;
           SetValue(lengths[random() % 4], random() % 100);
         }},
        {"other length", [&] { Set(any(), "Length", lengths[random() % 4]); }},
        {"shape", add},
        {"update one", [&] { any()->Update(nullptr); }},
        {"update", [&] { part.root->Update(nullptr); }},
        {"update", [&] { part.root->Update(nullptr); }}};
    auto edit = [&](int first) {
      auto& [name, work] = edits[first + random() % (std::size(edits) - first)];
      trail += std::string(" ") + name;
      work();
    };
    auto turn = [&](std::vector<int>& from, std::vector<int>& to, void (Journal::*way)(int, int)) {
      if (from.empty()) return;
      to.push_back(from.back());
      from.pop_back();
      (journal.*way)(to.back(), to.back());
    };
    for (int i = 0; i < 40; ++i) {
      switch (random() % 11) {
        case 0:
        case 1:
        case 2:
        case 3:
          trail += "; step:";
          for (int number : std::exchange(undone, {})) journal.Forget(number, number);
          done.push_back(journal.Begin());
          edit(0);
          edit(0);
          journal.Commit();
          break;
        case 4:
        case 5:
          trail += "; program:";
          edit(1);
          break;
        case 6:
        case 7:
          trail += "; undo";
          turn(done, undone, &Journal::Undo);
          break;
        case 8:  // a command that was cancelled after others had worked in other windows
          if (done.empty() || !undone.empty()) break;
          trail += "; cancel";
          std::swap(done[random() % done.size()], done.back());
          journal.Undo(done.back(), done.back());
          journal.Forget(done.back(), done.back());
          done.pop_back();
          std::ranges::sort(done);
          break;
        default:
          trail += "; redo";
          turn(undone, done, &Journal::Redo);
      }
      for (auto& shape : shapes) {
        if (shape->IsNull() || !shape->IsUpToDate(nullptr) || shape->IsInactive()) continue;
        double sum = 0;
        for (auto one = shape; one; one = ShapeBefore(one)) sum += At(Get(one, "Length"))->GetDouble(Key("Value"));
        ASSERT_EQ(At(shape)->GetDouble(Key("Sum")), sum) << shape->GetName().ToUtf8() << " of " << seed << trail;
      }
    }
    journal.Forget(0, journal.Begin());
    journal.Abort();
  }
}

// It was built from a length that is taken back while it is switched off, and then comes again.
TEST(Journal, WhatWasSwitchedOffMeanwhileIsBuiltFromWhatThereIs) {
  Part part;
  Journal& journal = Journal::Get();
  auto length = part.MakeParameter(1), shape = part.AddShape(part.AddBody("Body"), "", length);
  part.root->Update(nullptr);
  int changed = journal.Begin();
  SetValue(length, 5);
  journal.Begin();
  part.root->Update(nullptr);
  int off = journal.Begin();
  SetActive(shape, false);
  journal.Undo(changed, changed);
  journal.Undo(off, off);
  EXPECT_TRUE(!shape->IsInactive() && shape->IsUpToDate(nullptr));
  EXPECT_EQ(At(shape)->GetDouble(Key("Sum")), 1);
  journal.Redo(changed, changed);
  EXPECT_TRUE(shape->IsUpToDate(nullptr));
  journal.Forget(changed, off);
}

// Whoever made it knew that it needs no update, though what it reads was built only afterwards.
TEST(Journal, WhatWasUpToDateIsSoAgainWhoeverSaidSo) {
  Part part;
  Journal& journal = Journal::Get();
  auto shape = part.AddShape(part.AddBody("Body"), "", part.MakeParameter(1)), reader = part.Make("TestConstraint");
  Set(reader, "Measured", shape);
  reader->SetUpToDate(1);
  shape->Update(nullptr);
  ASSERT_TRUE(reader->IsUpToDate(nullptr));
  int step = journal.Begin();
  At(shape)->SetString(Key("Note"), "nothing that anybody reads");
  journal.Undo(step, step);
  EXPECT_TRUE(reader->IsUpToDate(nullptr));
  journal.Forget(step, step);
}

TEST(Journal, WhatIsSwitchedOffIsUpToDateWhateverIsBuiltBelowIt) {
  Part part;
  Journal& journal = Journal::Get();
  auto body = part.AddBody("Body");
  auto length = part.MakeParameter(1), first = part.AddShape(body, "", length), off = part.AddShape(body, "", length);
  part.root->Update(nullptr);
  SetActive(off, false);
  first->MarkForRebuild();
  off->Update(nullptr);
  first->Update(nullptr);
  ASSERT_TRUE(off->IsUpToDate(nullptr));
  journal.Begin();
  off->MarkForRebuild();
  off->Update(nullptr);
  journal.Abort();
  EXPECT_TRUE(off->IsUpToDate(nullptr));
}

TEST(Journal, AddressesAreNeverBroughtBack) {
  Part part;
  Journal& journal = Journal::Get();
  int error = 0, step = journal.Begin();
  part.root->AddAttribute("__Error", tk_pointer, sp_NEUTRAL)->SetPointer(&error);
  EXPECT_EQ(part.root->GetAttribute("__Error")->GetPointer(), &error);
  journal.Undo(step, step);
  EXPECT_FALSE(part.root->GetAttribute("__Error"));
  journal.Redo(step, step);
  EXPECT_FALSE(part.root->GetAttribute("__Error"));
  journal.Forget(step, step);
}

// As a feature that keeps the last hold on a window does, whose history forgets its steps.
struct KeepsAHistory : features::Feature {
  using Feature::Feature;

  ~KeepsAHistory() override { Journal::Get().Forget(step, step); }

  int step = 0;
};

TEST(Journal, ForgetsMoreWhileItForgets) {
  for (bool closes : {false, true}) {
    Part part;
    Journal& journal = Journal::Get();
    auto& container = *features::ContainerOf(part.container);
    int first = journal.Begin();
    auto keeper = features::Own(new KeepsAHistory(container, features::Feature::MetaObject(), nullptr));
    keeper->Die();
    int second = journal.Begin(), last = journal.Begin();
    keeper->step = last;
    part.Make("TestFeature");
    journal.Commit();
    keeper = nullptr;
    EXPECT_FALSE(journal.IsEmpty(last));
    closes ? journal.Forget(*container.document) : journal.Forget(first, second);
    EXPECT_TRUE(journal.IsEmpty(last));
    journal.Forget(first, last);
  }
}

// Whether somebody works in a step or a program in none, and one such work within another.
TEST(Journal, TakesBackWorkThatFails) {
  Part part;
  Journal& journal = Journal::Get();
  auto make = [&](const char* name) { part.Make("TestFeature")->SetName(name); };
  auto isThere = [&](const char* name) { return Picture(part).find(name) != std::string::npos; };
  for (bool isInStep : {true, false}) {
    const int step = journal.Begin();
    make("Before");
    if (!isInStep) journal.Commit();
    EXPECT_EQ(journal.AllOrNothing([&] {
      make("Outer");
      QORError* error = journal.AllOrNothing([&] {
        make("Inner");
        qor::Raise(new QORError);
      });
      EXPECT_TRUE(error);
      Flush(error);
      make("Later");
    }),
              nullptr);
    EXPECT_EQ(bool(journal.Current()), isInStep);
    EXPECT_TRUE(isThere("Outer") && isThere("Later") && !isThere("Inner"));
    journal.Undo(step, isInStep ? journal.Newest() : step);
    EXPECT_FALSE(isThere("Before") || isThere("Outer") || isThere("Later"));
    journal.Forget(step, journal.Newest());
  }
}

// A container with a content of its own, which it undoes itself.
struct GraphExt : qor::Answers<qor::Object, QORIUndoTransaction> {
  QOR_CLASS(GraphExt, QORBaseUnknown)
  static inline int changes = 0;
  static inline std::string calls;

  int NewTransaction() override {
    changes = 0;
    calls += "new ";
    return 5;
  }

  void AbortTransaction(int number) override { calls += "back " + std::to_string(number) + " "; }

  void CommitTransaction(int) override { calls += "commit "; }

  void RedoTransaction(int number) override { calls += "again " + std::to_string(number) + " "; }

  int IsEmptyTransaction(int) override { return changes == 0; }

  void ForgetTransaction(int number) override { calls += "forget " + std::to_string(number); }
};
QOR_REGISTER(GraphExt, DataExtension, "Test", "TestGraph")
QOR_ANSWERS(GraphExt, QORIUndoTransaction)

TEST(Journal, AsksContainersWithAContentOfTheirOwn) {
  Part part;
  Journal& journal = Journal::Get();
  int told = 0;
  auto before = std::exchange(journal.onTurn, [&](bool, const auto& touched) { told += 10 + int(touched.size()); });
  QORIFactoryOfContainers_var(part.document->GetCompoundContainer())->CreateContainer("TestGraph", "QORIContainer", "");
  part.document->SetUnchanged();
  int step = journal.Begin();
  EXPECT_TRUE(journal.IsEmpty(step));
  GraphExt::changes = 1;  // and no feature does, as when a build fails halfway
  journal.Commit();
  EXPECT_FALSE(journal.IsEmpty(step));
  EXPECT_TRUE(part.document->IsChanged());
  journal.Undo(step, step);
  EXPECT_FALSE(part.document->IsChanged());
  journal.Redo(step, step);
  EXPECT_TRUE(part.document->IsChanged());
  EXPECT_EQ(told, 40);
  journal.onTurn = before;
  journal.Forget(step, step);
  EXPECT_EQ(GraphExt::calls, "new commit back 5 again 5 forget 5");
  GraphExt::calls = "";
  step = journal.Begin();
  part.Make("TestFeature");
  journal.Commit();
  journal.Undo(step, step);
  EXPECT_EQ(GraphExt::calls, "new commit forget 5");  // nothing happened to it in that step
  journal.Forget(step, step);
}
