// Random work with groups of faces and planes, with undo, saving and changes of the part in between. Whatever happens,
// what was undone looks as before, no two groups have the same components, and after an update each reference is where
// the components together have theirs.
#include <random>
#include <set>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "TolSurf/tests/TolerancedPlate.h"
#include "features/LifeCycleObject.h"
#include "features/journal/Journal.h"

struct RandomGroups : TolerancedPlate {
  using Objects = QORListValQORBaseUnknown_var;

  int Below(int end) { return int(random() % end); }

  Objects All(const char* kind) { return model.container->ListMembers(kind); }

  QORBaseUnknown_var Any(const char* kind) {
    Objects all = All(kind);
    return all.Size() ? all[1 + Below(all.Size())] : nullptr;
  }

  void Act() {
    const char* kind = Below(2) ? QORIRGE::ClassName() : QORITTRS::ClassName();
    QORITTRS_var group = Any(QORITTRS::ClassName());
    QORBaseUnknown_var component = Any(kind);
    switch (Below(8)) {
      case 0:
      case 1: {
        QORListValQORBaseUnknown_var faces;
        for (const QORCell_var& face : Face()->GetMainToolBody()->cells(2)) faces.Append(face);
        Group({Classify(QORIFeaturize_var(Select(faces[1 + Below(faces.Size())]))->FeaturizeR())});
        break;
      }
      case 2:
      case 3:
        Group({component, Any(kind)});
        break;
      case 4:
        if (group && component) group->AddComponent(component);
        break;
      case 5:
        if (group && component) group->RemoveComponent(component);
        break;
      case 6:
        if (group) LifeCycleObject_var(group)->remove(0);
        break;
      case 7:
        neighbours::SetParameter(pad, "FirstLength", 11 + Below(20));
        break;
    }
    Update();
  }

  void Check() {
    std::set<std::set<QORBaseUnknown*>> sets;
    for (const QORITTRS_var group : All(QORITTRS::ClassName())) {
      Objects components;
      group->GetComponents(components);
      std::set<QORBaseUnknown*> members;
      for (auto& component : components) members.insert(component->GetImpl());
      EXPECT_TRUE(sets.insert(members).second) << "two groups of the same";
      EXPECT_TRUE(group->IsValid());
      EXPECT_TRUE(Feature(group)->IsUpToDate(nullptr));
    }
  }

  // From the top down: those that others need refuse to go.
  void RemoveAll() {
    for (int left = -1; left != All(QORITTRS::ClassName()).Size();) {
      left = All(QORITTRS::ClassName()).Size();
      for (const LifeCycleObject_var group : All(QORITTRS::ClassName())) group->remove(0);
    }
  }

  std::mt19937 random;
};

TEST_F(RandomGroups, StayTrue) {
  auto& journal = features::Journal::Get();
  int members = CountMembers();
  for (unsigned seed = 1; seed <= 3 && !HasFailure(); ++seed) {
    random.seed(seed);
    std::vector<std::pair<int, std::string>> steps;  // with what was there before each
    for (int i = 0; i < 40 && !HasFailure(); ++i) {
      SCOPED_TRACE("seed " + std::to_string(seed) + ", step " + std::to_string(i));
      steps.emplace_back(journal.Begin(), Inventory());
      Act();
      journal.Commit();
      Check();
      if (Below(5) == 0) {
        std::string now = Inventory();
        size_t back = 1 + Below(int(steps.size()));
        auto& [first, before] = steps[steps.size() - back];
        int last = steps.back().first;
        journal.Undo(first, last);
        EXPECT_EQ(Inventory(), before);
        journal.Redo(first, last);
        EXPECT_EQ(Inventory(), now);
      }
      if (Below(20) == 0) {
        std::string now = Inventory();
        model.SaveAndLoad();
        part = QORIPrtContainer_var(model.container)->GetPart();
        body = Face()->GetMainTool();
        pad = model.Find("Pad.1");
        steps.clear();
        EXPECT_EQ(Inventory(), now);
      }
    }
    RemoveAll();
    EXPECT_EQ(Inventory(), "");
    EXPECT_EQ(CountMembers(), members);
  }
}
