// Constraints and bloc features as solving sees them.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIBlocFactory.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIExtCst.h"
#include "PartKernel/testing/models.h"
#include "features/LifeCycleObject.h"
#include "geometry/QORPlane.h"
#include "products/QORIMove.h"
#include "solver/QORSolverNodes.h"
#include "solver/QORSolverSession.h"
#include "system/traces.h"

namespace {
using testing::HasSubstr;
using Feature = QORISpecObject_var;

struct CstBlocs : testing::Test, PartModel {
  Feature part = MakePart();
  QORICstFactory_var factory = container;

  Feature Plane(double height) {
    return MakeElement("Plane", Geometry()->createPlane(QORMathPlane({0, 0, height}, {0, 0, 1})));
  }

  QORICst_var Drive(int type, const Feature& element1, const Feature& element2 = nullptr) {
    return factory->CreateStdConstraint(type, element1, element2, nullptr, 10, QORCstVal_Mode_Constrained);
  }

  Feature low = Plane(0), high = Plane(30);
};

double HeightOf(const Feature& plane) { return QORPlane_var(plane)->GetMathPlane().GetOrigin().GetZ(); }
}  // namespace

TEST_F(CstBlocs, DrivingConstraintsLieInTheBlocThatHoldsBothSides) {
  QORICst_var distance = Drive(CstType_Distance, low, high);
  ASSERT_TRUE(distance);
  EXPECT_TRUE(distance->GetRootBloc() == part);
  EXPECT_TRUE(distance->GetBloc1()[1] == low);
  EXPECT_TRUE(distance->GetBloc2()[1] == high);
  EXPECT_TRUE(QORIBloc_var(low)->GetFatherBloc() == part);

  EXPECT_FALSE(Drive(CstType_Distance, low, low));  // nothing could move
  EXPECT_TRUE(Drive(CstType_Reference, low)->GetRootBloc() == part);
}

TEST_F(CstBlocs, SolverGetsOneSetForEachBloc) {
  QORICst_var distance = Drive(CstType_Distance, low, high), reference = Drive(CstType_Reference, low),
              axis = Drive(CstType_ParallelAxis, high);
  QORIExtCst_var extension = distance;
  EXPECT_EQ(extension->ListExtBlocs().Size(), 2);
  EXPECT_TRUE(extension->ListElementBlocs(2)[1] == high);
  extension->ModifyBloc(2, QORIExtBloc_var(part));
  EXPECT_TRUE(extension->ListElementBlocs(2)[1] == part);
  extension->SetSolverState(5);
  extension->ResetSolverData();
  EXPECT_TRUE(extension->ListElementBlocs(2)[1] == high);
  EXPECT_EQ(extension->GetSolverState(), 2);
  EXPECT_EQ(QORIExtCst_var(axis)->GetType2(), QORFeatureType_Line);

  QORSolverSession::Reserve(0.001, 1000, 1);
  auto* root = new QORSolverSet(nullptr);
  auto load = [root](const QORICst_var& constraint, int element) {
    QORSolverSet* set = nullptr;
    QORIExtCst_var(constraint)->LoadBloc(element, root, &set);
    return set;
  };
  QORSolverSet *first = load(distance, 1), *second = load(distance, 2);
  EXPECT_EQ(first->IsFixed(), 0);
  EXPECT_EQ(second->GetFather(), root);
  EXPECT_EQ(load(reference, 1), first);
  EXPECT_EQ(first->IsFixed(), 1);
  QORSolverSet* direction = load(axis, 2);  // no bloc has it
  EXPECT_EQ(direction->IsFixed(), 1);
  EXPECT_EQ(direction->GetKey(), nullptr);
  QORSolverSession::Release();
  for (const Feature& bloc : {low, high}) bloc->Release();  // what the solver's call-backs do
}

TEST_F(CstBlocs, BlocFeaturesMoveTheirChildren) {
  QORIBloc_var bloc = QORIBlocFactory_var(container)->CreateBloc();
  bloc->AddBloc(low);
  bloc->AddBloc(high);
  EXPECT_TRUE(QORIMove_var(bloc)->GetMovable()[1] == bloc);
  QORIMove_var(bloc)->Move(QORMathTransformation(QORMathVector(0, 0, 4)));
  EXPECT_EQ(HeightOf(low), 4);
  EXPECT_EQ(HeightOf(high), 34);
  EXPECT_EQ(QORIAncestry_var(bloc)->GetAncestry().Size(), 0);  // planes stand by themselves

  std::string written;
  qor::SetTraceSink([&](const char*, const char* text) { written += text; });
  QORTrace("MFTRACE").Activate();
  QORIDump_var(bloc)->Dump(5);
  QORTrace("MFTRACE").Unactivate();
  qor::SetTraceSink(nullptr);
  EXPECT_THAT(written, HasSubstr("2: " + high->GetName().ToUtf8()));

  QORIBloc_var(part)->AddBloc(bloc);
  LifeCycleObject_var(bloc)->remove(0);
  EXPECT_EQ(QORIBloc_var(part)->ListBlocs().Size(), 0);
}
