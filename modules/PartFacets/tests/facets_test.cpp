#include <gtest/gtest.h>

#include <filesystem>
#include <regex>

#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/script_references.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/startups.h"
#include "system/files.h"

// Callers that know an interface only by name or identifier find it once the library is loaded.
TEST(Interfaces, AreInTheDictionary) {
  QORMetaClass* found = fct_FindMetaObject("QORIPrtContainer");
  ASSERT_TRUE(found);
  EXPECT_EQ(found->id, "de9f90ea-1630-11d2-a1cb-00805fc71400"_id);
  EXPECT_EQ(found->framework, "MecModInterfaces");

  int declared = 0;
  const std::regex declaration(R"(QOR_INTERFACE\(\s*(\w+))");
  for (auto& module : std::filesystem::directory_iterator(MODULES)) {
    const std::filesystem::path folder = module.path() / "interfaces", list = folder / "dictionary.cpp";
    if (!exists(list)) continue;
    const std::string entered = qor::ReadFile(list.c_str());
    for (auto& header : std::filesystem::directory_iterator(folder)) {
      const std::string text = qor::ReadFile(header.path().c_str());
      for (std::sregex_iterator one(text.begin(), text.end(), declaration), end; one != end; ++one, ++declared)
        EXPECT_NE(entered.find(" " + (*one)[1].str() + "::MetaObject();"), std::string::npos)
            << (*one)[1] << " is missing in " << list;
    }
  }
  EXPECT_GT(declared, 200);
}

TEST(ConstraintVocabulary, ModesHaveTwoNames) {
  EXPECT_EQ(CstMode_Undefined, QORCstVal_Mode_Measured);
  EXPECT_EQ(CstMode_Signed, QORCstVal_Mode_Constrained);
  EXPECT_EQ(CstMode_Unsigned, QORCstVal_Mode_Constrained);
}

// Three features named A, B and B; the last one is also called C.
struct ScriptIndex : testing::Test {
  ScriptIndex() {
    QORIContainer_var container = ZALVOCreateRootContainer(document, "QORFeatCont", "QORIContainer", "");
    QORISpecObject_var startUp = CreateStartUp("Thing", "FacetsThing", "QORISpecObject", container, "", nullptr);
    for (const char* name : {"A", "B", "B"}) list.Append(qor::Take(startUp->Instanciate(name, container, 0)));
    list[3]->SetDisplayName("C");
  }

  ~ScriptIndex() override { document->Close(); }

  QORDocument* document = QORDocument::Create("test");
  QORListValQORISpecObject_var list;
};

TEST_F(ScriptIndex, PicksByPositionNameOrAlias) {
  const struct {
    qor::Variant index;
    HRESULT result;
    long position;
  } cases[] = {{1, S_OK, 1},
               {3, S_OK, 3},
               {0, E_FAIL, -1},
               {4, E_FAIL, -1},
               {-1, E_FAIL, -1},
               {"B", S_OK, 2},
               {"C", S_OK, 3},
               {"c", E_FAIL, -1},
               {1.0, E_FAIL, -1},
               {true, E_FAIL, -1},
               {qor::Variant(), E_INVALIDARG, -1}};

  for (auto& expected : cases) {
    long position = 0;
    EXPECT_EQ(GetSpecObjectByVariantIndex(&list, expected.index, position), expected.result);
    EXPECT_EQ(position, expected.position);
  }
}

TEST_F(ScriptIndex, ReferencesNeedAPart) {
  ZALVOReference* reference = reinterpret_cast<ZALVOReference*>(1);
  EXPECT_EQ(GetReferenceFromSpec(list[1], reference), E_FAIL);
  EXPECT_EQ(reference, nullptr);
  QORISpecObject_var feature = list[1];
  EXPECT_EQ(GetSpecFromReference(nullptr, feature), E_INVALIDARG);
  EXPECT_FALSE(feature);
}
