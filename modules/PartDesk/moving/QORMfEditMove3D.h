#pragma once
// Follows the compass: moves an element of a part, or whole bodies with what depends on them, or makes a copy that
// stands where the compass was dragged.
#include "NumKit/QORMathTransformation.h"
#include "PartDesk/moving/BagForMove3D.h"
#include "commands/dialogs/QORCommand.h"
#include "features/QORISpecObject.h"
#include "scene/QORISelectMove3D.h"

class QORI3DCompass;

class QORMfEditMove3D : public qor::Answers<qor::Object, QORISelectMove3D> {
  QOR_CLASS(QORMfEditMove3D, QORBaseUnknown)

  int Init(QORBaseUnknown* configuration) override;
  int End() override;
  int BeginMove(QORMathTransformation& motion) override;
  int Move(QORMathTransformation& motion) override;
  int EndMove(QORMathTransformation& motion) override;

 private:
  // Whether to ask before elements are moved on which others from outside depend.
  enum Question { ToAsk, Declined, Settled };

  void Reset();
  int Refuse(QORMathTransformation& motion);
  bool IsHindered();
  bool AsksAboutChildren();
  void BeginElementMove();
  void FreeSketches(const QORListValQORBaseUnknown_var& sketches);
  bool MoveGroupBy(const QORMathTransformation& motion);
  QORISpecObject_var MakeMovedCopy(const QORMathTransformation& motion);
  QORISpecObject_var MakeMovedDatum(const QORMathTransformation& motion);
  void ShowResult(QORBaseUnknown* element, BagForMove3D* bag, const QORISpecObject_var& result);

  void FollowGlider(QORI3DCompass* compass);
  void LeaveGlider();
  void OnPreactivate(const char*, void*, QORNotification*, void*, long);
  void OnEndPreactivate(const char*, void*, QORNotification*, void*, long);

  BagForMove3D_var bag;  // of this element alone
  Question question = ToAsk;
  bool isRefused = false;  // this drag
  qor::Weak<QORCommand> glider;
};
