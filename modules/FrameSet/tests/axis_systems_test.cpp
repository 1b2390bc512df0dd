// Axis systems in a part: how what the user gives becomes an orthonormal frame, and what other parts of the program do
// with it.
#include <gtest/gtest.h>

#include <cmath>
#include <optional>
#include <sstream>

#include "FrameSet/interfaces/QORIMf3DAxisSystemFactory.h"
#include "FrameSet/interfaces/QORIMf3DAxisSystemManager.h"
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIIsolate.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/testing/models.h"
#include "features/LifeCycleObject.h"
#include "features/QORICutAndPastable.h"
#include "features/journal/Journal.h"
#include "features/notices/local_axis_system.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORPrimitives.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/QORIParmAsStored.h"
#include "products/QORIMove.h"

using System = QORIMf3DAxisSystem_var;
using Feature = QORISpecObject_var;
using Type = QORAxisSystemDirectionType;
constexpr Type Along = QORAxisSystemElementDirection, ByCoordinates = QORAxisSystemCoordinatesDirection,
               Opposite = QORAxisSystemOppositeDirection;

enum { X = 1, Y, Z };

static std::optional<QORMathAxis> told;  // what the editor shows

struct AxisSystems : testing::Test {
  AxisSystems() {
    told.reset();
    qor::EnterLocalAxisSystem([](const QORMathAxis& axis) { told = axis; });
  }

  Feature Point(double x, double y, double z) {
    return model.MakeElement("Point", model.Geometry()->createPoint(QORMathPoint(x, y, z)));
  }

  Feature Line(const QORMathPoint& origin, const QORMathVector& direction) {
    return model.MakeElement("Line", model.Geometry()->createLine(origin, QORMathDirection(direction)));
  }

  Feature Plane(const QORMathPoint& origin, const QORMathVector& normal) {
    return model.MakeElement("Plane", model.Geometry()->createPlane(QORMathPlane(origin, normal)));
  }

  System Make(const QORMathAxis& axis = {}) {
    System made;
    EXPECT_EQ(QORIMf3DAxisSystemFactory_var(model.container)->CreateAxisSystem(axis, made), S_OK);
    return made;
  }

  QORIMf3DAxisSystemManager_var Manager() { return model.container; }

  // "origin | x | y | z", as stored.
  static std::string Rows(const System& system) {
    QORICkeParm_var parameters[4][3];
    system->GetParm(parameters);
    std::ostringstream text;
    for (auto& row : parameters) {
      if (&row != parameters) text << " |";
      for (auto& parameter : row) {
        double value = std::round(QORIParmAsStored_var(parameter)->Get() * 1000) / 1000;
        text << (&parameter == row && &row == parameters ? "" : " ") << value + 0;
      }
    }
    return text.str();
  }

  static int Mode(const System& system) { return At(system)->GetInteger(At(system)->GetKey("_Mode")); }

  static std::string Elements(const System& system) {
    std::string names;
    auto key = At(system)->GetKey("_Elts");
    for (int i = 1; i <= At(system)->Size(key); ++i)
      names += (i > 1 ? " " : "") + At(system)->GetSpecObject(key, i)->GetName().ToUtf8();
    return names;
  }

  static std::string Update(const Feature& feature) {
    return TextOfError<QORMfErrUpdate>([&] { feature->Update(nullptr); });
  }

  PartModel model;
  Feature part = model.MakePart();
};

static const char* const NotOrthogonal = "The axes of the axis system are not orthogonal.";

TEST_F(AxisSystems, NewOnesAreGivenByCoordinates) {
  System system = Make({{10, 20, 30}, {0, 1, 0}, {-1, 0, 0}, {0, 0, 1}});
  EXPECT_EQ(Rows(system), "10 20 30 | 0 1 0 | -1 0 0 | 0 0 1");
  EXPECT_EQ(Mode(system), 3586);
  EXPECT_TRUE(Feature(system)->GetFather() == part);
  EXPECT_EQ(Children(system), "OriginX OriginY OriginZ XAxisX XAxisY XAxisZ YAxisX YAxisY YAxisZ ZAxisX ZAxisY ZAxisZ");
  bool isolated = false;
  int direct = 2;
  system->IsIsolated(isolated);
  system->IsDirect(direct);
  EXPECT_TRUE(isolated);
  EXPECT_EQ(direct, 1);
  EXPECT_EQ(Update(part), "no error");
  EXPECT_TRUE(part->IsUpToDate(nullptr));

  System turned, canonical;
  QORIMf3DAxisSystemFactory_var factory = model.container;
  factory->CreateAxisSystem(QORMathPoint(1, 0, 0), QORMathVector(2, 0, 0), QORMathVector(1, 1, 0), turned);
  factory->CreateAxisSystem(QORMathPoint(1, 0, 0), QORMathVector(0, 2, 0), QORMathVector(0, 1, 0), canonical);
  for (auto& made : {turned, canonical}) EXPECT_EQ(Rows(made), "1 0 0 | 1 0 0 | 0 1 0 | 0 0 1");
}

// Axes that nobody gives, have no element and are not given by coordinates.
TEST_F(AxisSystems, BecomeOrthogonal) {
  using Vector = std::optional<QORMathVector>;
  constexpr std::nullopt_t None = std::nullopt;

  const struct {
    Vector x, y, z;
    const char* rows;  // empty: refused
    int direct;
  } cases[] = {
      {None, None, None, "1 0 0 | 0 1 0 | 0 0 1", 1},
      {{{3, 0, 0}}, None, None, "3 0 0 | 0 1 0 | 0 0 1", 1},
      {{{0, 0, 2}}, None, None, "0 0 2 | 0 1 0 | -1 0 0", 1},
      {None, {{2, 0, 0}}, None, "0 -1 0 | 2 0 0 | 0 0 1", 1},
      {None, None, {{0, 3, 0}}, "1 0 0 | 0 0 -1 | 0 3 0", 1},
      {{{1, 1e-10, 0}}, None, None, "1 0 0 | 0 1 0 | 0 0 1", 1},  // almost the reference
      {{{1, 0, 0}}, {{1, 1, 0}}, None, "1 0 0 | 0 1 0 | 0 0 1", 1},
      {{{2, 0, 0}}, None, {{0, 0, 5}}, "2 0 0 | 0 1 0 | 0 0 5", 1},
      {{{1, 0, 0}}, None, {{1, 0, 3}}, "1 0 0 | 0 1 0 | 0 0 1", 1},
      {None, {{0, 1, 0}}, {{0, 7, 3}}, "1 0 0 | 0 1 0 | 0 0 1", 1},
      {{{1, 0, 0}}, {{1e-9, 1, 0}}, None, "1 0 0 | 0 1 0 | 0 0 1", 1},  // as good as orthogonal
      {{{0, 1, 0}}, {{1, 0, 0}}, {{0, 0, 1}}, "0 1 0 | 1 0 0 | 0 0 1", 0},
      {{{1, 0, 0}}, {{1, 1, 0}}, {{0, 0, 1}}, "", 2},
      {{{1, 2, 3}}, {{2, 4, 6}}, None, "", 2},
      {{{0, 0, 0}}, {{0, 1, 0}}, None, "", 2},
  };

  System system = Make();
  QORICkeParm_var parameters[4][3];
  system->GetParm(parameters);
  for (auto& [x, y, z, rows, direct] : cases) {
    const Vector* given[] = {&x, &y, &z};
    std::ostringstream name;
    for (int axis = 1; axis <= 3; ++axis) {
      const Vector& vector = *given[axis - 1];
      system->SetAxisType(axis, vector ? ByCoordinates : Along);
      if (!vector) continue;
      name << "XYZ"[axis - 1] << " " << *vector;
      double values[3];
      vector->GetCoord(values);
      for (int i = 0; i < 3; ++i) QORIParmAsStored_var(parameters[axis][i])->Set(values[i]);
    }
    SCOPED_TRACE(name.str());
    std::string before = Rows(system);
    EXPECT_EQ(Update(system), *rows ? "no error" : NotOrthogonal);
    EXPECT_EQ(Rows(system), *rows ? std::string("0 0 0 | ") + rows : before);  // what the user typed is still there
    EXPECT_EQ(Feature(system)->IsUpToDate(nullptr), *rows != 0);
    int found = 2;
    system->IsDirect(found);
    EXPECT_EQ(found, direct);
  }
}

TEST_F(AxisSystems, FollowTheirElements) {
  Feature point = Point(1, 0, 0), far = Point(4, 0, 0), line = Line({0, 0, 7}, {0, 1, 0}),
          crossing = Line({9, 2, 0}, {1, 0, 0}), level = Plane({0, 0, 5}, {0, 0, 1}),
          wall = Plane({2, 0, 0}, {1, 0, 0}), front = Plane({0, 3, 0}, {0, 1, 0});

  const struct {
    const char* what;
    Feature origin, x, y, z;
    Type typeOfX;
    const char* rows;
  } cases[] = {
      {"point", point, nullptr, nullptr, nullptr, Along, "1 0 0 | 1 0 0 | 0 1 0 | 0 0 1"},
      {"points", point, far, nullptr, nullptr, Along, "1 0 0 | 3 0 0 | 0 1 0 | 0 0 1"},
      {"away from a point", point, far, nullptr, nullptr, Opposite, "1 0 0 | -3 0 0 | 0 1 0 | 0 0 -1"},
      {"plane", nullptr, nullptr, nullptr, level, Along, "0 0 5 | 1 0 0 | 0 1 0 | 0 0 1"},
      {"line", nullptr, nullptr, line, nullptr, Along, "0 0 7 | 1 0 0 | 0 1 0 | 0 0 1"},
      {"lines", nullptr, crossing, line, nullptr, Along, "0 2 7 | 1 0 0 | 0 1 0 | 0 0 1"},
      {"line and plane", nullptr, wall, line, nullptr, Along, "2 0 7 | 1 0 0 | 0 1 0 | 0 0 1"},
      {"planes", nullptr, wall, nullptr, level, Along, "2 0 5 | 1 0 0 | 0 1 0 | 0 0 1"},
      {"three planes", nullptr, wall, front, level, Opposite, "2 3 5 | -1 0 0 | 0 1 0 | 0 0 1"},
  };

  for (auto& [what, origin, x, y, z, typeOfX, rows] : cases) {
    SCOPED_TRACE(what);
    System system = Make();
    system->SetOriginType(QORAxisSystemElementPoint);
    system->SetOriginPoint(origin);
    const Feature* elements[] = {&x, &y, &z};
    for (int axis : {Z, X, Y}) {
      system->SetAxisType(axis, Along);
      EXPECT_EQ(system->SetAxisDirection(axis, *elements[axis - 1]), S_OK);
    }
    system->SetAxisType(X, typeOfX);
    EXPECT_EQ(Update(part), "no error");
    EXPECT_EQ(Rows(system), rows);
    EXPECT_TRUE(part->IsUpToDate(nullptr));
  }
}

// The other axes are given by coordinates that suited the former direction.
TEST_F(AxisSystems, TurnAlongWithAnElement) {
  System system = Make();
  for (const QORMathVector& direction :
       std::initializer_list<QORMathVector>{{0, 0, 1}, {0, 5e-6, 1}, {0, 1, 0}, {1, 1, 1}, {0, -1, -1}}) {
    system->SetAxisDirection(Z, Line({0, 0, 0}, direction));
    EXPECT_EQ(Update(part), "no error") << direction;
    int direct = 2;
    system->IsDirect(direct);
    EXPECT_EQ(direct, 1) << direction;
  }
  system->HoldTypedAxes(true);
  system->SetAxisDirection(Z, Line({0, 0, 0}, {1, 0, 0}));
  EXPECT_EQ(Update(part), NotOrthogonal);
}

TEST_F(AxisSystems, KeepTheirElementsInOrder) {
  Feature point = Point(1, 0, 0), line = Line({0, 0, 0}, {1, 0, 0}), plane = Plane({0, 0, 0}, {0, 1, 0}),
          other = Plane({0, 0, 0}, {0, 0, 1});
  auto names = [](std::initializer_list<Feature> elements) { return Names(elements); };
  System system = Make();
  EXPECT_EQ(system->SetOriginPoint(line), E_INVALIDARG);
  EXPECT_EQ(system->SetOriginPoint(point), S_OK);
  EXPECT_EQ(Mode(system), 3616);
  EXPECT_EQ(system->SetAxisDirection(Y, plane), S_OK);
  EXPECT_EQ(system->SetAxisDirection(X, line), S_OK);
  EXPECT_EQ(Elements(system), names({line, plane, point}));

  // An element has one role only, and must be a point, a line or a plane.
  for (int axis : {0, 4}) EXPECT_EQ(system->SetAxisDirection(axis, other), E_INVALIDARG);
  EXPECT_EQ(system->SetAxisDirection(X, part), E_INVALIDARG);
  EXPECT_EQ(system->SetAxisDirection(Z, plane), E_INVALIDARG);
  EXPECT_EQ(system->SetAxisDirection(Y, plane), S_OK);
  EXPECT_EQ(system->SetAxisDirection(X, nullptr), S_OK);
  EXPECT_EQ(system->SetAxisDirection(X, plane), E_INVALIDARG);  // though it stands where that of X would
  EXPECT_EQ(Elements(system), names({plane, point}));

  Update(system);
  EXPECT_EQ(system->SetAxisDirection(Y, other), S_OK);
  EXPECT_FALSE(Feature(system)->IsUpToDate(nullptr));
  system->SetAxisType(Y, Opposite);
  EXPECT_EQ(Elements(system), names({other, point}));
  system->SetAxisType(Y, ByCoordinates);
  EXPECT_EQ(Elements(system), names({point}));
  system->SetOrigin({1, 1, 1});
  EXPECT_EQ(Elements(system), "");
  EXPECT_EQ(system->SetVectors({1, 0, 0}, {1, 1, 0}), E_INVALIDARG);
  EXPECT_EQ(system->SetVectors({2, 0, 0}, {0, 3, 0}), S_OK);
  EXPECT_EQ(Rows(system), "1 1 1 | 2 0 0 | 0 3 0 | 0 0 1");
  EXPECT_EQ(Mode(system), 3586);
}

TEST_F(AxisSystems, OwnTheirSelections) {
  QORIGeometricalElement_var block = model.MakeDatum(qor::CreateBox(model.Geometry(), {0, 0, 0}, {20, 40, 60}));
  QORBody_var body = block->GetBodyResult();
  auto selectFace = [&]() -> Feature {
    QORCell_var cell = body->cells(2).Next();
    int type = QORMfTopoServices::GetBRepAccessElementType(cell, body);
    return QORIFeaturize_var(QORMfBRepUtils::GetBRepAccess(cell, block->GetScope(), type))->FeaturizeR();
  };
  Feature face = selectFace(), other = selectFace();
  System system = Make(), copy;
  int parameters = QORIDescendants_var(system)->GetNumberOfChildren();
  EXPECT_EQ(system->SetAxisDirection(Z, face), S_OK);
  EXPECT_TRUE(face->GetFather() == system);
  system->SetAxisType(Z, Opposite);
  for (int axis : {X, Y}) system->SetAxisType(axis, Along);
  EXPECT_EQ(Update(part), "no error");

  EXPECT_EQ(QORIMf3DAxisSystemFactory_var(model.container)->CreateAxisSystem(system, copy), S_OK);
  QORBaseUnknown_var copied;
  copy->GetAxisDirection(Z, copied);
  ASSERT_TRUE(copied);
  EXPECT_FALSE(copied == face);
  EXPECT_EQ(Feature(copied)->GetType(), face->GetType());
  EXPECT_EQ(Mode(copy), Mode(system));
  EXPECT_EQ(Update(part), "no error");
  EXPECT_EQ(Rows(copy), Rows(system));

  EXPECT_EQ(system->SetAxisDirection(Z, other), S_OK);
  EXPECT_FALSE(face);
  QORIIsolate_var(system)->Isolate();
  EXPECT_FALSE(other);
  EXPECT_TRUE(copied);
  EXPECT_EQ(QORIDescendants_var(system)->GetNumberOfChildren(), parameters);
}

TEST_F(AxisSystems, OneIsCurrent) {
  System first = Make({{1, 2, 3}, {0, 1, 0}, {-1, 0, 0}, {0, 0, 1}}), second = Make(), current;
  QORListValQORIMf3DAxisSystem_var all{first};
  Manager()->GetAxisSystems(all);
  EXPECT_EQ(all.Size(), 3);
  auto expectCurrent = [&](const System& expected) {
    Manager()->GetCurrentAxisSystem(current);
    EXPECT_TRUE(current == expected);
    for (auto& system : {first, second}) EXPECT_EQ(Mode(system) & 1, system == expected);
  };
  expectCurrent(nullptr);
  for (const System& system : {second, first}) {
    Manager()->SetCurrentAxisSystem(system);
    expectCurrent(system);
  }

  // The others follow it in what nobody gave.
  for (int axis : {X, Y, Z}) second->SetAxisType(axis, Along);
  second->SetOriginType(QORAxisSystemElementPoint);
  EXPECT_EQ(Update(part), "no error");
  EXPECT_EQ(Rows(second), "1 2 3 | 0 1 0 | -1 0 0 | 0 0 1");
  ASSERT_TRUE(told);
  EXPECT_EQ(told->GetOrigin().GetZ(), 3);

  QORIMove_var(first)->Move(QORMathTransformation(QORMathVector(5, 0, 0)));
  EXPECT_EQ(told->GetOrigin().GetX(), 6);
  QORIMove_var(second)->Move(QORMathTransformation(QORMathVector(7, 0, 0)));
  EXPECT_EQ(told->GetOrigin().GetX(), 6);
  LifeCycleObject_var(first)->remove(0);
  EXPECT_EQ(told->GetOrigin().GetX(), 0);
  Manager()->SetCurrentAxisSystem(nullptr);
  Manager()->GetCurrentAxisSystem(current);
  EXPECT_FALSE(current);
}

TEST_F(AxisSystems, ConvertCoordinates) {
  QORMathAxis frame({1, 2, 3}, {0, 1, 0}, {-1, 0, 0}, {0, 0, 1});
  QORMathPoint point;
  QORMathVector vector;
  Manager()->ConvertPointCoordinates(frame, true, {1, 4, 3}, point);
  EXPECT_LT(point.DistanceTo({2, 0, 0}), 1e-12);
  Manager()->ConvertPointCoordinates(frame, false, {2, 0, 0}, point);
  EXPECT_LT(point.DistanceTo({1, 4, 3}), 1e-12);
  Manager()->ConvertVectorCoordinates(frame, true, {0, 1, 0}, vector);
  EXPECT_LT((vector - QORMathVector(1, 0, 0)).Norm(), 1e-12);
}

TEST_F(AxisSystems, Move) {
  System system = Make();
  system->SetOriginPoint(Point(1, 2, 3));
  Update(part);
  QORIMove_var move = system;
  EXPECT_TRUE(move->GetMovable()[1] == system);
  move->Move({QORMathPoint(0, 0, 0), 2.0});  // not a motion
  EXPECT_EQ(Mode(system), 3616);
  move->Move(QORMathTransformation(QORMathVector(5, 0, 0)));
  EXPECT_EQ(Mode(system), 3586);
  EXPECT_EQ(Rows(system), "6 2 3 | 1 0 0 | 0 1 0 | 0 0 1");
  EXPECT_EQ(Update(part), "no error");
  EXPECT_EQ(Rows(system), "6 2 3 | 1 0 0 | 0 1 0 | 0 0 1");
}

TEST_F(AxisSystems, StandOnTheirOwnWhenIsolated) {
  Feature point = Point(1, 2, 3), plane = Plane({0, 0, 0}, {0, 1, 0});
  System system = Make();
  QORIAncestry_var ancestry = system;
  EXPECT_EQ(ancestry->GetAncestry().Size(), 0);
  system->SetAxisDirection(X, plane);
  system->SetOriginPoint(point);
  EXPECT_EQ(Names({ancestry->GetAncestry()[1], ancestry->GetAncestry()[2]}), Names({point, plane}));
  system->SetAxisType(Y, Along);
  system->SetAxisType(Z, Along);
  EXPECT_EQ(Update(part), "no error");

  QORICkeParm_var parameters[4][3];
  system->GetParm(parameters);
  QORICkeParmFactory_var factory = model.container;
  QORICkeParm_var height = factory->MakeLength("Height", 0.004);
  QORListValQORBaseUnknown_var inputs{height};
  QORIIsolate_var isolate = system;
  isolate->Isolate();
  EXPECT_EQ(Rows(system), "1 2 3 | 0 1 0 | 0 0 -1 | -1 0 0");

  Feature formula = factory->MakeFormula("", "", parameters[0][2], inputs, "a1 * 2", nullptr);
  Append(part, height);
  Append(part, formula);
  EXPECT_EQ(Update(part), "no error");
  bool isolated = true;
  system->IsIsolated(isolated);
  EXPECT_FALSE(isolated);
  EXPECT_EQ(isolate->Isolate(), S_OK);
  system->IsIsolated(isolated);
  EXPECT_TRUE(isolated);
  EXPECT_EQ(Rows(system), "1 2 8 | 0 1 0 | 0 0 -1 | -1 0 0");
}

TEST_F(AxisSystems, ErrorsLeaveThePartUsable) {
  System system = Make();
  Feature line = Line({0, 0, 0}, {1, 1, 0}), same = Line({0, 0, 5}, {1, 1, 0});
  system->SetAxisType(Z, Along);
  system->SetAxisDirection(X, line);
  system->SetAxisDirection(Y, same);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(Update(part), NotOrthogonal);
  QORIUpdateError_var errors = system;
  ASSERT_TRUE(errors->TestExistingUpdateError());  // also after whoever caught it ended it
  EXPECT_EQ(errors->GetUpdateError()->GetDiagnostic(), NotOrthogonal);

  system->SetAxisDirection(Y, Line({0, 0, 0}, {0, 1, 0}));
  EXPECT_EQ(Update(part), "no error");
  EXPECT_FALSE(errors->TestExistingUpdateError());
  EXPECT_TRUE(part->IsUpToDate(nullptr));
  EXPECT_EQ(Rows(system), "0 0 0 | 0.707 0.707 0 | -0.707 0.707 0 | 0 0 1");

  LifeCycleObject_var(line)->remove(0);
  EXPECT_EQ(Update(part), "no error");
  EXPECT_EQ(Rows(system), "0 0 0 | 1 0 0 | 0 1 0 | 0 0 1");
}

TEST_F(AxisSystems, UndoSaveAndLoad) {
  auto& journal = features::Journal::Get();
  Feature plane = Plane({0, 0, 0}, {0, 1, 0});
  int made = journal.Begin();
  System system = Make();
  int changed = journal.Begin();
  system->SetAxisDirection(Z, plane);
  system->SetAxisType(Y, Along);
  Manager()->SetCurrentAxisSystem(system);
  Update(part);
  journal.Commit();
  std::string rows = Rows(system), name = Feature(system)->GetName().ToUtf8();
  EXPECT_EQ(rows, "0 0 0 | 1 0 0 | 0 0 -1 | 0 1 0");
  int mode = Mode(system);

  journal.Undo(changed, changed);
  EXPECT_EQ(Rows(system), "0 0 0 | 1 0 0 | 0 1 0 | 0 0 1");
  EXPECT_EQ(Mode(system), 3586);
  journal.Undo(made, made);
  EXPECT_FALSE(system);
  journal.Redo(made, changed);
  EXPECT_EQ(Rows(system), rows);

  // An element that is gone leaves the others in their roles.
  Feature line = Line({0, 0, 0}, {1, 0, 0});
  system->SetAxisDirection(X, line);
  LifeCycleObject_var(line)->remove(0);
  EXPECT_EQ(Update(part), "no error");
  mode = Mode(system);

  part = nullptr;
  std::string planeName = plane->GetName().ToUtf8();
  model.SaveAndLoad();
  system = model.Find(name.c_str());
  ASSERT_TRUE(system);
  EXPECT_EQ(Rows(system), rows);
  EXPECT_EQ(Mode(system), mode);
  QORBaseUnknown_var element;
  system->GetAxisDirection(Z, element);
  EXPECT_EQ(Feature(element)->GetName(), planeName.c_str());
  System current;
  Manager()->GetCurrentAxisSystem(current);
  EXPECT_TRUE(current == system);
  EXPECT_TRUE(Feature(system)->IsUpToDate(nullptr));
  EXPECT_EQ(Update(system), "no error");
}

// In the clipboard first, then in the part.
static void CopyAndPaste(const Feature& system, const Feature& target = nullptr) {
  QORICutAndPastable_var container = system->GetFeatContainer();
  QORListValQORBaseUnknown_var boundary{system}, targets;
  QORIContainer_var clipboard = container->Extract(boundary, nullptr);
  if (target) targets.Append(qor::Take(new QORPathElement(target)));
  container->Paste(clipboard->ListMembers(QORIMf3DAxisSystem::ClassName()), &targets, nullptr);
}

TEST_F(AxisSystems, ArePastedOntoElements) {
  System first =
      Make(QORMathAxis(QORMathPoint(1, 2, 3), QORMathVector(0, 1, 0), QORMathVector(0, 0, 1), QORMathVector(1, 0, 0)));
  Manager()->SetCurrentAxisSystem(first);
  told.reset();

  struct {
    Feature target;
    const char* rows;
  } cases[] = {{nullptr, "1 2 3 | 0 1 0 | 0 0 1 | 1 0 0"},
               {Point(7, 8, 9), "7 8 9 | 0 1 0 | 0 0 1 | 1 0 0"},
               {Line({0, 0, 0}, {0, 0, 1}), "1 2 3 | 0 0 1 | -1 0 0 | 0 -1 0"}};

  for (auto& [target, rows] : cases) {
    CopyAndPaste(first, target);
    System pasted;
    Manager()->GetCurrentAxisSystem(pasted);
    ASSERT_TRUE(pasted);
    EXPECT_FALSE(pasted == first);
    EXPECT_TRUE(told);
    EXPECT_EQ(Feature(pasted)->GetFather(), part);
    Feature(pasted)->Update(nullptr);
    EXPECT_EQ(Rows(pasted), rows);
    Manager()->SetCurrentAxisSystem(first);
    told.reset();
  }
}
