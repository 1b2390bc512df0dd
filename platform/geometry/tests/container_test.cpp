#include <sstream>

#include "NumKit/QORMathPlane.h"
#include "features/QORINamingContext.h"
#include "features/QORIStream.h"
#include "features/QORIUndoTransaction.h"
#include "features/documents/QORExtensionAdapter.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORFace.h"
#include "geometry/QORMassProperties3D.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPointOnCurve.h"
#include "shapes.h"

namespace {
// Kind, tag and place of every cell, in the order of the body.
std::string Describe(const QORBody_var& body) {
  std::ostringstream text;
  for (auto& cell : body->cells(-1)) {
    text << cell->GetDimension() << " " << cell->tag();
    if (auto geometry = cell->geometry()) text << " " << geometry->tag() << " " << geometry->IsA();
    text << cell->box() << "\n";
  }
  for (int i = 1; i <= body->GetNbDomains(); ++i) text << body->domain(i)->tag() << " " << body->domain(i)->cellCount();
  return text.str();
}

std::string Save(const QORGeoFactory_var& factory) {
  QORStreamArea* area = nullptr;
  EXPECT_EQ(QORIStream_var(factory)->Stream(area), S_OK);
  std::string bytes(area->GetBlock(), area->GetLength());
  delete area;
  return bytes;
}

HRESULT Load(const QORGeoFactory_var& factory, const std::string& bytes) {
  QORStreamArea area(bytes);
  return QORIStream_var(factory)->UnStream(&area);
}
}  // namespace

TEST_F(Geometry, SavedGeometryComesBackAsItWas) {
  QORBody_var cylinder = Cylinder();
  QORCurve_var line = Segment({0, 0, 0}, {1, 0, 0});
  QORBody_var sheet = qor::CreatePrism(factory, Wire(line), {0, 1, 0});
  QORPointOnCurve_var middle = factory->createPointOnCurve(line, {0.5, line->limits()});
  QORPlane_var plane = factory->createPlane(QORMathPlane({1, 2, 3}, QORMathVector(1, 1, 0)));
  QORBody_var lost = Cylinder();
  QOREdge_var edge = lost->cells(1).Next();
  QORPointOnCurve_var onLostEdge = factory->createPointOnCurve(edge->curve(), 0.5);
  lost->remove(0);
  std::string bytes = Save(factory);

  QORGeoFactory_var other = qor::CreateGeoFactory();
  ASSERT_EQ(Load(other, bytes), S_OK);
  for (auto& body : {box, cylinder, sheet}) EXPECT_EQ(Describe(QORBody_var(other->find(body->tag()))), Describe(body));
  QORPointOnCurve_var point = other->find(middle->tag());
  ExpectNear(point->GetPoint(), {0.5, 0, 0});
  EXPECT_TRUE(point->curve() == other->find(line->tag()));
  EXPECT_TRUE(onLostEdge);
  ExpectNear(QORPointOnCurve_var(other->find(onLostEdge->tag()))->GetPoint(), onLostEdge->GetPoint());
  ExpectNear(QORPlane_var(other->find(plane->tag()))->GetMathPlane().GetOrigin(), {1, 2, 3});
  EXPECT_EQ(other->createPoint({0, 0, 0})->tag(), factory->createPoint({0, 0, 0})->tag());
  EXPECT_EQ(Load(other, Save(other)), S_OK);
  EXPECT_EQ(Describe(QORBody_var(other->find(box->tag()))), Describe(box));
}

TEST_F(Geometry, DamagedGeometryIsRefused) {
  std::string bytes = Save(factory);
  QORGeoFactory_var other = qor::CreateGeoFactory();
  EXPECT_EQ(Load(other, ""), E_FAIL);
  EXPECT_EQ(Load(other, "something else"), E_FAIL);
  for (std::size_t length : {std::size_t(20), bytes.size() / 4, bytes.size() / 2, bytes.size() - 20})
    EXPECT_EQ(Load(other, bytes.substr(0, length)), E_FAIL) << length;
  EXPECT_FALSE(other->find(box->tag()));
  EXPECT_EQ(QORIStream_var(other)->UnStream(nullptr), S_OK);
}

TEST_F(Geometry, RemovedCellsReadAsEmpty) {
  QORBody_var cylinder = Cylinder();
  QORListValQORCell_var held;
  for (auto& cell : box->cells(-1)) held.Append(cell);
  QORGeometry_var surface = held[1]->geometry();
  int tag = held[1]->tag();
  box->remove(0);
  EXPECT_FALSE(box);
  for (auto& cell : held) EXPECT_FALSE(cell);
  EXPECT_FALSE(surface);
  EXPECT_FALSE(factory->find(tag));
  EXPECT_TRUE(cylinder->cells(2).Next());
}

// A body takes along what was made for it, but not the plane of somebody else.
TEST_F(Geometry, WhatOthersUseStays) {
  QORCurve_var line = Segment({0, 0, 0}, {1, 0, 0});
  QORPoint_var point = factory->createPointOnCurve(line, 0.2);
  QORBody_var wire = Wire(line);
  QORCell_var edge = wire->cells(1).Next();
  QORBody_var sheet = qor::CreatePrism(factory, wire, {0, 0, 1});
  QORFace_var face = sheet->cells(2).Next();
  QORGeometry_var plane = face->geometry();
  wire->remove();
  point->remove();
  EXPECT_TRUE(line && !edge && face);
  sheet->remove();
  EXPECT_TRUE(!face && !plane);
}

TEST_F(Geometry, UndoAndRedoBringBackTheSameObjects) {
  QORIUndoTransaction_var undo = factory;
  std::string before = Describe(box);
  int none = undo->NewTransaction();
  Cylinder()->remove(0);  // it came and went
  undo->CommitTransaction(none);
  EXPECT_TRUE(undo->IsEmptyTransaction(none));

  int number = undo->NewTransaction();
  QORCell_var face = box->cells(2).Next();
  box->remove(0);
  QORBody_var cylinder = Cylinder();
  undo->CommitTransaction(number);
  EXPECT_FALSE(undo->IsEmptyTransaction(number));

  for (int round = 0; round < 2; ++round) {
    EXPECT_TRUE(!face && cylinder);
    undo->AbortTransaction(number);
    EXPECT_TRUE(face && !cylinder);
    EXPECT_EQ(Describe(box), before);
    EXPECT_TRUE(factory->find(face->tag()) == face);
    undo->RedoTransaction(number);
  }
  // What went by itself in between stays away, and takes nothing along that others use.
  cylinder->remove(0);
  undo->AbortTransaction(number);
  EXPECT_EQ(Describe(box), before);
  box->remove(0);
  EXPECT_FALSE(face->geometry());
}

TEST_F(Geometry, StepsTakenBackInAnotherOrderLeaveWhatOthersAreBuiltOn) {
  QORIUndoTransaction_var undo = factory;
  int first = undo->NewTransaction();
  QORLine_var line = factory->createLine({0, 0, 0}, QORMathDirection(1, 0, 0));
  undo->CommitTransaction(first);
  int second = undo->NewTransaction();
  QORPoint_var point = factory->createPointOnCurve(line, 0.2);
  undo->CommitTransaction(second);

  undo->AbortTransaction(first);
  EXPECT_TRUE(line && point);
  undo->AbortTransaction(second);
  EXPECT_TRUE(!line && !point);
  undo->RedoTransaction(second);
  EXPECT_TRUE(line && point);
  undo->RedoTransaction(first);
  undo->AbortTransaction(second);
  EXPECT_TRUE(line && !point);
}

// Each step replaces a body, as updates do.
TEST_F(Geometry, OldStepsComeBackExactly) {
  QORIUndoTransaction_var undo = factory;
  auto tell = [&](int tag) {
    QORBody_var body = factory->find(tag);
    std::ostringstream text;
    text << Describe(body) << "\n" << std::hexfloat << QORMassProperties3D(body).volume() << " " << body->check();
    return text.str() + " " + std::to_string(QORINamingContext_var(factory)->CountConnectors());
  };
  std::vector<QORBody_var (*)(const QORGeoFactory_var&, const QORMathAxis&)> tools{
      [](auto& factory, auto& axis) { return qor::CreateCylinder(factory, axis, 0.7, 20); },
      [](auto& factory, auto& axis) { return qor::CreateCone(factory, axis, 0.3, 0.8, 1); },
      [](auto& factory, auto& axis) { return qor::CreateSphere(factory, axis, 0.9); },
      [](auto& factory, auto& axis) { return qor::CreateTorus(factory, axis, 0.6, 0.2); }};
  box = qor::CreateBox(factory, {0, 0, 0}, {36, 4, 4});
  std::vector<std::pair<int, std::string>> states{{box->tag(), tell(box->tag())}};
  std::vector<int> steps;
  for (int i = 0; i < 18; ++i) {
    steps.push_back(undo->NewTransaction());
    QORMathAxis axis({2. * i + 1, i % 3 + 1., 4}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
    QORBody_var tool = tools[std::size_t(i) % tools.size()](factory, axis);
    auto way = i % 5 ? qor::Combination::Remove : qor::Combination::Add;
    std::exchange(box, qor::CombineBodies(factory, way, box, tool))->remove();
    tool->remove();
    undo->CommitTransaction(steps.back());
    states.emplace_back(box->tag(), tell(box->tag()));
  }
  box = nullptr;
  for (int round = 0; round < 2; ++round) {
    for (std::size_t i = steps.size(); i--;) {
      undo->AbortTransaction(steps[i]);
      ASSERT_EQ(tell(states[i].first), states[i].second) << i;
    }
    for (std::size_t i = 0; i < steps.size(); ++i) {
      undo->RedoTransaction(steps[i]);
      ASSERT_EQ(tell(states[i + 1].first), states[i + 1].second) << i;
    }
  }
}

// A step is done again long after those were forgotten that had made the other faces of its body.
TEST_F(Geometry, NumbersOfOldFacesAreNotGivenAgain) {
  QORIUndoTransaction_var undo = factory;
  auto step = [&](auto&& work) {
    int number = undo->NewTransaction();
    work();
    undo->CommitTransaction(number);
    return number;
  };
  auto drill = [&](const QORBody_var& body, double x) {
    QORBody_var tool = qor::CreateCylinder(factory, {{x, 0.5, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}}, 0.1, 1);
    QORBody_var drilled = qor::CombineBodies(factory, qor::Combination::Remove, body, tool);
    tool->remove();
    return drilled;
  };
  QORBody_var made, later;
  int making = step([&] { made = drill(box, 0.3); });
  int drilling = step([&] { later = drill(made, 0.7); });
  int tag = later->tag();
  auto remove = [&] { later->remove(), made->remove(); };
  int tried = step(remove);
  undo->AbortTransaction(tried);
  int other = step(remove);
  undo->ForgetTransaction(tried);
  undo->AbortTransaction(other);
  undo->ForgetTransaction(other);
  undo->AbortTransaction(drilling);
  undo->AbortTransaction(making);
  made = later = nullptr;
  for (int i = 0; i < 20; ++i) step([&] { factory->createPoint({0, 0, 0}); });
  undo->ForgetTransaction(making);
  undo->RedoTransaction(drilling);
  later = factory->find(tag);
  const std::string before = Describe(later);
  made = drill(box, 0.5);
  for (auto& cell : made->cells(-1)) EXPECT_TRUE(factory->find(cell->tag()) == cell);
  EXPECT_EQ(Describe(later), before);
  EXPECT_EQ(Load(qor::CreateGeoFactory(), Save(factory)), S_OK);
}

TEST_F(Geometry, ACylinderEndsWhereItDidLongAfterItsBodyWent) {
  QORIUndoTransaction_var undo = factory;
  QORBody_var body = Cylinder(3, 10);
  QORCylinder_var surface;
  for (auto& cell : body->cells(2))
    if (!surface) surface = cell->geometry();
  factory->createPointOnSurface(surface, {0, 1});
  double length = surface->end() - surface->start();
  EXPECT_NEAR(length, 10, 1e-9);
  for (int i = 0; i < 20; ++i) {
    int step = undo->NewTransaction();
    i ? (void)factory->createPoint({0, 0, 0}) : std::exchange(body, nullptr)->remove();
    undo->CommitTransaction(step);
  }
  EXPECT_EQ(surface->end() - surface->start(), length);
}

TEST_F(Geometry, LinksFindGeometryByItsIdentifier) {
  QORCell_var face = box->cells(2).Next();
  QORILinkableObject_var link = face;
  _SEQUENCE_octet identifier;
  link->GetIdentifier(identifier);
  QORINamingContext_var context = link->GetNamingContext(QORINamingContext::ClassName());
  QORBaseUnknown* found = context->ResolveConnector(identifier, 0, QORFace::ClassName());
  EXPECT_TRUE(QORFace_var(found) == face);
  if (found) found->Release();
  EXPECT_FALSE(context->ResolveConnector(identifier, 0, QORPlane::ClassName()));
}

TEST_F(Geometry, HandlesOutliveTheContainer) {
  QORFace_var face = box->cells(2).Next();
  long factories = qor::LiveGeoFactories();
  box = nullptr;
  factory = nullptr;
  EXPECT_EQ(qor::LiveGeoFactories(), factories - 1);
  EXPECT_FALSE(face);
  EXPECT_FALSE(face->factory());
}
