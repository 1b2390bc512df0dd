// What the commands and panels of constraints share.
#include <map>
#include <set>

#include "BondDesk/services/QORChangeCstData.h"
#include "BondDesk/services/constraint_services.h"
#include "BondDesk/services/sketch_constraints.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/constraints/making/cst_type_rules.h"
#include "PartKernel/interfaces/QORICstAnalyse.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/selection/element_comparison.h"
#include "knowledge/outside/QORI2DImportedGeometrySet.h"
#include "neighbours/sketch/settling/Relation.h"
#include "neighbours/testing/References.h"
#include "scene/images/image_path.h"
#include "system/catalogs.h"
#include "system/drawings.h"

struct Services : References {
  Services() {
    plate = Shape("Pad", Rectangle(0, 0, 100, 60), 10);
    Update();
    top = SelectAt(2, {0, 0, 10, 100, 60, 10});
    bottom = SelectAt(2, {0, 0, 0, 100, 60, 0});
  }

  int Count(const char* interfaceName = "QORISpecObject") const {
    return model.container->ListMembers(interfaceName).Size();
  }

  QORICstFactory_var Factory() const { return model.container; }

  Feature plate;
  QORIBRepAccess_var top, bottom;
};

TEST_F(Services, NamesFollowWhatTheListHolds) {
  QORListValQORUnicodeString names;
  names.Append("a");
  names.Append("b");
  EXPECT_EQ(CstUI_ListOfCstType(names), 20);
  EXPECT_EQ(names[3].ToUtf8() + " " + names[9].ToUtf8() + " " + names[20].ToUtf8(), "Distance Symmetry AnglePlanar");
  QORListValQORICstData_var types;
  EXPECT_EQ(CstUI_ListOfCstObjectType(model.container, types), 12);
  for (const QORICstData_var& type : types) EXPECT_TRUE(type);
  EXPECT_EQ(Str2DCstType(109).ToUtf8() + Str2DCstType(13).ToUtf8(), "RadiusERROR");
  QORRawCollint all = List2DCstTypes(QOR2DCstKind_Dimensional);
  EXPECT_EQ(all[4], QOR2DCstType_Radius);
  all.Append(List2DCstTypes(QOR2DCstKind_Geometric));
  EXPECT_EQ(all[7], QOR2DCstType_Symmetry);
  EXPECT_EQ(List2DCstTypes(QOR2DCstKind_All), all);
  EXPECT_EQ(List2DCstTypes(3).Size(), 0);
}

// Whoever adds a type learns here what it still lacks.
TEST(ConstraintTypes, AreCompleteInAllLibraries) {
#define TYPE_TEXTS(NAME, SHORT, CODE, NUMBER, SKETCH, TEXTS) {#NAME, #TEXTS},
  const std::map<std::string, const char*> types{QOR_CONSTRAINT_TYPES(TYPE_TEXTS)};
  for (const auto& [name, texts] : types) {
    EXPECT_TRUE(CstTypeRules::Find(name.c_str())) << name << " has no row in cst_type_rules.cpp";
    std::string icon = QORMsgCatalog::BuildMessage(texts, "IconName").ToUtf8();
    EXPECT_TRUE(qor::FindMessage(texts, "UsualName") && !icon.empty())
        << "no " << texts << ".txt tells the UsualName and the IconName of " << name;
    EXPECT_TRUE(icon.empty() || qor::FindDrawing(icon)) << "PartDesk.icons does not draw " << icon << " of " << name;
    auto look = [&](const char* what) {
      return QORMsgCatalog::BuildMessage("QORCstGenericTypeBehavior", ("CstType_" + name + what).c_str()).ToUtf8();
    };
    std::string shape = look(".RepresentationType"), picture = look(".Argument");
    EXPECT_NE(shape, "") << "QORCstGenericTypeBehavior.txt does not tell how " << name << " looks";
    EXPECT_NE(look(".FilteringGroup"), "") << "QORCstGenericTypeBehavior.txt does not tell with what to hide " << name;
    if (shape.starts_with("Dim_Iconic") || !picture.empty()) {
      EXPECT_NE(qor::FindImageFile("normal/" + picture + ".bmp"), "")
          << "PartDesk/resources/normal lacks the picture \"" << picture << ".bmp\" of " << name;
    }
  }
#define SKETCH_CODE(NAME, SHORT, CODE, NUMBER, SKETCH, TEXTS) SKETCH,
#define VARIANT(NAME, SHORT, STORED) #NAME,
  std::set<int> codes{QOR_CONSTRAINT_TYPES(SKETCH_CODE)};
  std::set<std::string> variants{QOR_CONSTRAINT_VARIANTS(VARIANT)};
  for (int type : List2DCstTypes(QOR2DCstKind_All)) {
    std::string name = Str2DCstType(type).ToUtf8();
    EXPECT_TRUE(codes.count(type) || variants.count(name)) << name << " has no row in constraint_types.h";
    EXPECT_TRUE(types.count(name) ||
                qor::FindMessage("BondDesk", ("BondDesk.ConstraintPanel.Frame." + name + ".Title").c_str()))
        << "BondDesk.txt has no title for the button of " << name;
    bool needsEllipse = type == QOR2DCstType_MajorRadius || type == QOR2DCstType_MinorRadius;
    EXPECT_TRUE(neighbours::FindRelation(type) || needsEllipse) << "Relation.cpp does not measure " << name;
  }
}

TEST_F(Services, SelectionsBecomeFeaturesOnlyForAConstraint) {
  int before = Count();
  EXPECT_FALSE(CstUI_Create3DConstraint(Factory(), 99, top, bottom)) << "there is no such type";
  EXPECT_EQ(Count(), before);
  QORICst_var distance =
      CstUI_Create3DConstraint(Factory(), CstType_Distance, 10, top, Face()->GetReferencePlanes()[1], nullptr);
  ASSERT_TRUE(distance);
  EXPECT_EQ(distance->GetCstMode(), QORCstVal_Mode_Constrained);
  EXPECT_TRUE(AreElementsEqual(distance->GetElement1(), top));
  EXPECT_FALSE(AreElementsEqual(distance->GetElement1(), bottom));

  Feature selection = distance->GetElement1(), copy = CstUI_BRepDuplicator(selection);
  EXPECT_NE(copy, selection);
  EXPECT_TRUE(AreElementsEqual(copy, selection));
  EXPECT_EQ(CstUI_BRepDuplicator(plate), plate);
}

TEST_F(Services, ProposalsTakeTheirSelectionsAlong) {
  QORListValQORICstData_var types;
  CstUI_ListOfCstObjectType(model.container, types);
  int before = Count();
  Feature first = QORIFeaturize_var(top)->FeaturizeF(), second = QORIFeaturize_var(bottom)->FeaturizeF();
  {
    QORListPtrQORMfPossibleCst possible =
        QORICstAnalyse_var(model.container)->GivePossibleCst(first, second, nullptr, types);
    ASSERT_GT(possible.Size(), 0);
    QORChangeCstData data(nullptr, possible[1]);
    for (int i = 2; i <= possible.Size(); ++i) delete possible[i];
    EXPECT_EQ(data.GetCstType(), QORCstVal_Type_Distance);
    EXPECT_EQ(data.GetElement2(), second);
    data.SetElement2(plate);
    EXPECT_EQ(data.GetPossibleCst()->GetElement(2), plate);
    EXPECT_EQ(data.GetPossibleCst()->GetStatus(), CstStatus_True);
    data.SetElement2(second);
  }
  EXPECT_EQ(Count(), before);
}

// All that one import brought into a sketch goes with one element of it.
TEST_F(Services, ImportedGeometryIsDeletedAsAWhole) {
  QORIBRepAccess_var edge = SelectAt(1, {0, 0, 10, 100, 0, 10});
  Feature sketch = NewSketch();
  Feature drawn = QORI2DWFFactory_var(sketch)->ImportGeometry(QORIFeaturize_var(edge)->FeaturizeR());
  ASSERT_TRUE(drawn);
  ASSERT_EQ(Count(QORI2DImportedGeometrySet::ClassName()), 1);
  CstUI_FEDelete(drawn);
  EXPECT_EQ(Count(QORI2DImportedGeometrySet::ClassName()), 0);
}
