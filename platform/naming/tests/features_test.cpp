// Labels in documents and scripts: by the features that they name.
#include <gtest/gtest.h>

#include <memory>

#include "features/LifeCycleObject.h"
#include "features/QORICatalogManager.h"
#include "features/QORICompoundContainer.h"
#include "features/QORICutAndPastable.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORINamingContext.h"
#include "features/documents/QORDocument.h"
#include "features/startups.h"
#include "naming/QORBrpAnalyseImpact.h"
#include "naming/QORNamingReference.h"
#include "naming/QORReportErrors.h"
#include "naming/QORReportSelect.h"
#include "naming/identifiers.h"

namespace {
const qor::CatalogBuilder steps("Steps.feat", [](const QORIContainer_var& catalog) {
  auto step = CreateStartUp("Step", "Step", "QORISpecObject", catalog, "", nullptr);
  step->AddAttribute("Selection", tk_specobject, sp_NEUTRAL);
});

struct Released {
  void operator()(QORBaseUnknown* object) const { object->Release(); }
};

using Reference = std::unique_ptr<QORNamingReference, Released>;
using Selector = std::unique_ptr<QORReportSelect>;
using Text = std::unique_ptr<QORString>;

struct Features : testing::Test {
  QORDocument_var document = QORDocument::Create("", "TestPart");
  QORIContainer_var container = AddContainer();
  QORISpecObject_var sketch = New("Sketch.1"), pad = New("Pad.1");

  ~Features() override { document->Close(); }

  QORIContainer_var AddContainer() {
    QORIFactoryOfContainers_var factory = document->GetCompoundContainer();
    QORIContainer_var added = factory->CreateContainer("TestCont", "QORIContainer", "QORFeatCont");
    QORICatalogManager_var(added)->OpenCatalog("Steps.feat", "QORIContainer");
    return added;
  }

  QORISpecObject_var New(const char* name) {
    return qor::Take(FindStartUp("QORISpecObject", "Step", "Step", container)->Instanciate(name, container, 0));
  }

  static std::string Number(const QORISpecObject_var& feature) {
    return std::to_string(qor::naming::NumberOf(feature));
  }

  static Selector Read(const std::string& label) {
    QORString text(label);
    return Selector(QORReportSelect::GetSelect(&text));
  }

  std::string Front() const { return "F(" + Number(pad) + ",0,F(" + Number(sketch) + ",r1))"; }

  std::string Edge() const { return "E(F(" + Number(pad) + ",2)," + Front() + ")"; }
};
}  // namespace

TEST_F(Features, ReferencesNameFeaturesInWords) {
  QORINamingContext_var context = container;
  auto written = [&](const std::string& label) {
    return Reference(Read(label)->GetNamingReference(context))->PrintableName().GetPrintable();
  };
  auto read = [&](const QORUnicodeString& text) {
    Reference reference(QORNamingPrintable(text).BuildReference());
    return Selector(QORReportSelect::GetSelect(reference.get(), context));
  };
  EXPECT_STREQ(written(Edge()), "Edge(Face(Pad.1,2),Face(Pad.1,0,Face(Sketch.1,r1)))");
  std::string top = "F(" + Number(pad) + ",2)";
  for (auto& label :
       {Edge(), "P(" + top + ";" + Front() + "," + top + ";#1/2)", "B(" + top + ")",
        "F(" + Number(pad) + ",," + top + "," + top + ",)", "V(" + top + ",B(" + Front() + "),@1)",
        "E(" + top + "," + Front() + ";" + top + ";" + Front() + ")", "F(" + Number(sketch) + ",%28%2C%22)"}) {
    auto selector = Read(label), again = read(written(label));
    ASSERT_TRUE(selector && again) << written(label);
    EXPECT_TRUE(again->IsEqual(selector.get())) << written(label);
  }

  // Two features of one name need a hint; names may hold whatever marks they like.
  auto other = New("Pad.1");
  EXPECT_STREQ(written("F(" + Number(other) + ",2)"), ("Face(Pad.1#" + Number(other) + ",2)").c_str());
  EXPECT_TRUE(read(written(Edge()))->IsEqual(Read(Edge()).get()));
  other->SetName("Bolt 3/8\" (old), 50%");
  auto text = written("F(" + Number(other) + ",2)");
  EXPECT_EQ(text.SearchSubString("\""), -1);
  EXPECT_EQ(read(text)->GetIDScope(), qor::naming::NumberOf(other));
  LifeCycleObject_var(other)->remove(0);
  EXPECT_EQ(read(text), nullptr);
}

TEST(References, AreTreesOfTexts) {
  auto* inner = new QORNamingAtom("a,(b)");
  QORNamingEtiquette tree(QORNamingPrintable("PointOnEdge_0.25"), {inner, new QORNamingAtom("")});
  EXPECT_STREQ(inner->PrintableName().GetPrintable(), "a,(b)");
  EXPECT_STREQ(tree.PrintableName().GetPrintable(), "PointOnEdge_0.25(a%2C%28b%29,)");
  EXPECT_STREQ(tree.GetType()->PrintableName().GetPrintable(), "PointOnEdge_0.25");
  QORNamingReference* base = &tree;
  EXPECT_TRUE(base->IsAKindOf(QORNamingEtiquette::ClassName()));

  Reference read(tree.PrintableName().BuildReference());
  auto* etiquette = dynamic_cast<QORNamingEtiquette*>(read.get());
  ASSERT_TRUE(etiquette);
  ASSERT_EQ(etiquette->GetArgument().Size(), 2);
  EXPECT_STREQ(etiquette->GetArgument()[1]->PrintableName().GetPrintable(), "a,(b)");
  EXPECT_TRUE(Reference(QORNamingPrintable("50% plain, text").BuildReference())->IsAKindOf(QORNamingAtom::ClassName()));
  for (const char* faulty : {"Face(a", "Face(a))", "Face(a)b", "(a,b)c", ")", "Face(a%2)"}) {
    auto* error = qor::Guard([&] { QORNamingPrintable(faulty).BuildReference()->Release(); });
    EXPECT_TRUE(error && error->IsAKindOf(QORReportInternalError::ClassName())) << faulty;
    Flush(error);
  }
}

TEST_F(Features, StoreLabelsThatFollowThem) {
  auto label = Read(Edge())->CreateSpecObject(container);
  auto stored = [](const QORISpecObject_var& feature) {
    return Text(Selector(QORReportSelect::GetSelect(feature))->GetExtendedLabel())->Characters();
  };
  EXPECT_EQ(stored(label), Edge());
  EXPECT_EQ(QORReportSelect::GetSelect(sketch), nullptr);

  auto fillet = New("Fillet.1");
  fillet->GetAttribute("Selection")->SetSpecObject(label);
  QORListPtrQORISpecObject impacted;
  QORBrpAnalyseImpact(sketch, impacted);
  QORBrpAnalyseImpact(pad, impacted);
  ASSERT_EQ(impacted.Size(), 1);
  EXPECT_TRUE(impacted[1]->IsEqual(fillet));
  impacted[1]->Release();

  // Pasted together with the features that it names, a label names the copies.
  auto target = AddContainer();
  QORICutAndPastable_var(target)->Paste({sketch, pad, label, fillet}, nullptr, nullptr);
  QORISpecObject_var copies[3];
  for (QORISpecObject_var copy : target->ListMembers("QORISpecObject"))
    for (int i = 0; i < 3; ++i)
      if (copy->GetName() == (i == 0 ? "Sketch.1" : i == 1 ? "Pad.1" : "Fillet.1")) copies[i] = copy;
  ASSERT_TRUE(copies[0] && copies[1] && copies[2]);
  std::swap(sketch, copies[0]);
  std::swap(pad, copies[1]);
  EXPECT_EQ(stored(copies[2]->GetAttribute("Selection")->GetSpecObject()), Edge());
  std::swap(sketch, copies[0]);
  std::swap(pad, copies[1]);

  LifeCycleObject_var(sketch)->remove(0);
  std::unique_ptr<QORRawCollint> features(Selector(QORReportSelect::GetSelect(label))->GetNecessarySpec());
  EXPECT_EQ(*features, (QORRawCollint{qor::naming::NumberOf(pad), -1}));
}
