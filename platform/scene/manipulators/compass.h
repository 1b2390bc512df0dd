#pragma once
// The compass of an editor, as all its viewers show it.
#include <cstdint>
#include <vector>

#include "scene/QOR3DRep.h"
#include "scene/QORI3DCompass.h"
#include "scene/QORI3DCompassPilot.h"
#include "scene/QORI3DMoveConfiguration.h"
#include "scene/QORISelectMove3D.h"
#include "scene/manipulators/QOR3DManipulator.h"

class QORCompass;
class QORFrmEditor;

// What a person drags: an arrow moves along it, a corner in its plane, an arc turns; the knob takes the compass to
// another object.
class QORCompassGlider : public QOR3DManipulator {
  QOR_CLASS(QORCompassGlider, QOR3DManipulator)
  static constexpr bool CreatedByName = false;

  enum Handle { Arrows = 1, Corners = 4, Arcs = 7, Knob = 10 };  // three of each, one for each axis

  QORCompassGlider(QORCompass& compass, QORFrmEditor* editor);
  void Enter(const qor::Picked& at) override;
  void Leave(const qor::Picked& at) override;
  void Begin(const qor::Picked& at) override;
  void Move(const QORMathTransformation& step) override;
  void End(const qor::Picked& at) override;

 private:
  QORCompass& compass;
  int handle = 0;
  QORMathTransformation whole;
};

class QORCompass : public qor::Answers<qor::Object, QORI3DCompass, QORI3DCompassPilot, QORI3DMoveConfiguration> {
  QOR_CLASS(QORCompass, QORBaseUnknown)
  QORCompass();
  ~QORCompass() override;

  int IsInDefaultState() override;
  QORMathAxis GetPosition() override;

  void SetPosition(const QORMathAxis& given) override;
  void Reset() override;

  QORPathElement* GetMovedPath() override { return path; }

  int PutOn(QORPathElement* given) override;
  int TakeAlong(QORPathElement* given);  // another component, beside the one that it stands on; 0 when it cannot
  void PutOn(const qor::Picked& at);     // without anything to move there, it stands on the surface by itself

  int GetValue() override { return value; }

  void SetValue(int given) override { value = given; }

  int IsVisible() override { return rep->GetGraphicAttributeSet().IsShown(); }

  void SetVisible(int visible) override { rep->SetShowMode(!visible); }

  QORCommand* GetGlider() override { return glider; }

  int BeginMove(const QORMathTransformation& motion) override;
  int Move(const QORMathTransformation& motion) override;
  int EndMove(const QORMathTransformation& motion) override;

  void SetDuplicateMode(int on) override { duplicating = on; }

  int GetDuplicateMode() override { return duplicating; }

  int GetState() override { return state; }

  void SetState(int given) override { state = given; }

  int GetShiftState() override { return shift; }

  void SetShiftState(int held) override { shift = held; }

  void SetAxisSystem(const QORMathAxis& axis) override { SetPosition(axis); }

  QORMathAxis GetAxisSystem() override { return GetPosition(); }

  // They move freely: constraints would take each of them elsewhere.
  bool MovesSeveral() const { return moved.size() > 1; }

  QOR3DRep* GetRep() { return rep; }

 private:
  void Follow();
  void OnWorkElsewhere(const char*, void*, QORNotification*, void*, long);
  QORBaseUnknown_var FindMovable(QORPathElement* given);
  int Ask(int (QORISelectMove3D::*step)(QORMathTransformation&), const QORMathTransformation& motion);

  QORMathAxis position, start;
  int atHome = 1, value = 0, duplicating = 0, state = 0, shift = 0;
  bool isDragged = false;
  bool isRefused = false;     // the drag under way
  std::uint64_t changes = 0;  // in the session, when the object told its place
  QORPathElement_var path;
  std::vector<QORBaseUnknown_var> moved;  // it stands on the first one
  QOR3DRep* rep;
  QORCompassGlider* glider;
};
