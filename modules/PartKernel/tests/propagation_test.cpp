// Who makes propagations, and what they say while they belong to nothing. How they spread is tested on whole parts.
#include <gtest/gtest.h>

#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMfPropagFactManager.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/interfaces/QORIMfPropagationFactory.h"
#include "PartKernel/testing/models.h"
#include "features/documents/QORExtensionAdapter.h"
#include "naming/QORNamingReference.h"

namespace {
// Of a type that is there already, or of one of its own.
struct OtherFactory : qor::Answers<QORImplementationAdapter, QORIMfPropagationFactory> {
  explicit OtherFactory(const char* type) : type(type) {}

  QORIMfPropagation_var CreateMfPropagation(const QORIContainer_var&, const QORUnicodeString&) override { return {}; }

  int GetPropagationTypes(QORListValQORUnicodeString& types) override {
    types = {"Odd"};
    return 1;
  }

  QORUnicodeString GetFactoryType() override { return type; }

  QORUnicodeString type;
};

struct Propagations : testing::Test {
  PartModel model;
  QORIMfPropagFactManager_var manager = model.container;
};
}  // namespace

TEST_F(Propagations, AreMadeByType) {
  constexpr const char* Own = "MfPropagationFactory";
  EXPECT_FALSE(manager->GetFactory(Own));
  EXPECT_FALSE(manager->CreatePropagation("MfTangencyPropagation", Own));
  EXPECT_FALSE(manager->CreatePropagation("Odd"));
  QORIMfPropagationFactory_var own = manager->GetFactory(Own);
  ASSERT_TRUE(own);
  QORListValQORUnicodeString types{"what was there"};
  EXPECT_EQ(own->GetPropagationTypes(types), 3);
  EXPECT_EQ(types, (QORListValQORUnicodeString{"MfTangencyPropagation", "MfAdjacentPropagation", "MfPropagationNone"}));

  QORListVal<QORIMfPropagation_var> made;
  for (const QORUnicodeString& type : types) {
    QORIMfPropagation_var propagation = manager->CreatePropagation(type);
    ASSERT_TRUE(propagation) << type.ToUtf8();
    EXPECT_EQ(propagation->GetJournalingName(), type);
    QORNamingReference* reference = propagation->GetNamingReference();
    EXPECT_EQ(reference->PrintableName().GetPrintable(), "MfPropagation(" + type + ")");
    reference->Release();
    for (const QORIMfPropagation_var& other : made) EXPECT_FALSE(propagation->IsSame(other));
    EXPECT_TRUE(propagation->IsSame(manager->CreatePropagation(type)));
    EXPECT_FALSE(propagation->IsSame(nullptr));
    EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { propagation->GetNbInits(); }), "Porpagation does nt aggregated");
    made.Append(propagation);
  }

  auto add = [&](const char* type) {
    QORIMfPropagationFactory_var factory = qor::Take(static_cast<QORIMfPropagationFactory*>(new OtherFactory(type)));
    manager->AddFactory(factory);
    return factory;
  };
  add(Own);
  EXPECT_TRUE(manager->GetFactory(Own) == own);
  QORIMfPropagationFactory_var other = add("Other");
  EXPECT_TRUE(manager->GetFactory("Other") == other);
  manager->RemoveFactory(other);
  EXPECT_FALSE(manager->GetFactory("Other"));
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] { manager->AddFactory(nullptr); }), "!!factory");
}
