// What lies below a feature, and which links cross that border.
#include <gtest/gtest.h>

#include <memory>

#include "PartVerbs/interfaces/QORISpecScan.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/startups.h"

using Feature = QORISpecObject_var;

// Top holds Group and Outside, Group holds A and B, A holds A1 and A2.
struct Scan : testing::Test {
  Scan() {
    startUp = CreateStartUp("Scanned", "Scanned", "QORISpecObject", container, "", nullptr);
    startUp->AddAttribute("Members", tk_list, tk_component, sp_NEUTRAL);
    startUp->AddAttribute("In", tk_specobject, sp_IN);
    startUp->AddAttribute("Ins", tk_list, tk_specobject, sp_IN);
    startUp->AddAttribute("Out", tk_specobject, sp_OUT);
    top = Make("Top"), group = Make("Group", top), outside = Make("Outside", top);
    a = Make("A", group), b = Make("B", group), a1 = Make("A1", a), a2 = Make("A2", a);
    a1->GetAttribute("In")->SetSpecObject(a2);
    a2->GetAttribute("In")->SetSpecObject(b);
    b->GetAttribute("Ins")->SetSpecObject(outside);
    outside->GetAttribute("In")->SetSpecObject(a1);
    a->GetAttribute("Out")->SetSpecObject(a1);
  }

  ~Scan() override { document->Close(); }

  Feature Make(const char* name, const Feature& father = nullptr) const {
    Feature made = qor::Take(startUp->Instanciate(name, container, 0));
    if (father) father->GetAttribute("Members")->SetSpecObject(made);
    return made;
  }

  static std::string NameOf(const Feature& feature) { return feature->GetName().ToUtf8(); }

  static std::string NameOf(const QORISpecAttribute_var& attribute) {
    return NameOf(attribute->GetOwner()) + "." + attribute->GetName().ToUtf8();
  }

  template <class List>
  static std::string Names(List* given) {
    std::unique_ptr<List> list(given);
    std::string text;
    for (int i = 1; list && i <= list->Size(); ++i) text += (i > 1 ? " " : "") + NameOf((*list)[i]);
    return text;
  }

  QORDocument* document = QORDocument::Create("test");
  QORIContainer_var container = ZALVOCreateRootContainer(document, "QORFeatCont", "QORIContainer", "");
  Feature startUp, top, group, outside, a, b, a1, a2;
};

TEST_F(Scan, TellsWhatLiesBelowAndAbove) {
  QORListValQORISpecObject_var* all = nullptr;
  QORISpecScan_var(group)->ListAllComponents(all);
  EXPECT_EQ(Names(all), "A A1 A2 B");
  EXPECT_EQ(Names(QORISpecScan_var(a1)->ListAncestors()), "A Group Top");
  EXPECT_EQ(QORISpecScan_var(top)->ListAncestors(), nullptr);
  EXPECT_TRUE(QORISpecScan_var(a)->IsUnder(a) && QORISpecScan_var(a)->IsUnder(top) && !QORISpecScan_var(a)->IsUnder(b));
}

TEST_F(Scan, TellsWhichLinksCrossTheBorder) {
  QORISpecScan_var scan = a;
  EXPECT_EQ(Names(scan->ListExternalLinks(nullptr)), "A2.In");
  EXPECT_EQ(Names(scan->ListExternalInputFeatures()), "B");
  EXPECT_EQ(Names(scan->ListExternalPointingAttributes()), "Outside.In");
  EXPECT_EQ(Names(scan->ListExternalPointingFeatures()), "Outside");
  EXPECT_EQ(scan->CountExternalPointingFeatures(), 1);
  EXPECT_EQ(scan->CountExternalPointingFeaturesUnder(top), 1);
  EXPECT_EQ(scan->CountExternalPointingFeaturesUnder(group), 0);
  EXPECT_EQ(Names(QORISpecScan_var(group)->ListFreeComponents()), "A");
}

// An input that follows an output means the feature that puts it out.
TEST_F(Scan, TellsWhatAFeatureIsMadeFrom) {
  Feature user = Make("User", top);
  user->GetAttribute("In")->Refer(a->GetAttribute("Out"));
  user->GetAttribute("Ins")->SetSpecObject(b);
  EXPECT_EQ(Names(QORISpecScan_var(user)->ListInputFeatures()), "A B");
  EXPECT_EQ(Names(QORISpecScan_var(a)->ListOutputFeatures()), "A1");
  EXPECT_EQ(Names(QORISpecScan_var(a)->ListOutputAttributes()), "A.Out");
}
