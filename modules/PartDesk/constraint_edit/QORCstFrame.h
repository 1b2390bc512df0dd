#pragma once
// A part of the panel in which people edit a constraint; each kind of frame edits one attribute. When the user has
// changed something, the frame asks the command of the panel, and the command calls AcceptConstraintModification, which
// writes the change at once. A frame without a command writes by itself.
#include <optional>

#include "PartKernel/interfaces/QORICst.h"
#include "features/QORISpecObject.h"
#include "panels/QORDlgFrame.h"

class QORDlgPushButton;

// The user has changed something in the frame.
class QORCstFrmNotification : public QORNotification {
  QOR_CLASS(QORCstFrmNotification, QORNotification)
  static constexpr bool CreatedByName = false;

  explicit QORCstFrmNotification(QORDlgFrame* frame) : frame(frame) {}

  virtual QORDlgFrame* GetCstFrame() { return frame; }

 private:
  QORDlgFrame* frame;
};

class QORCstFrame : public QORDlgFrame {
 public:
  // Classes of the kinds call their own Build at the end of their constructors.
  QORCstFrame(const QORICst_var& constraint, QORDialog* parent, const QORString& name, unsigned long style,
              QORCommand* command);

  virtual void AcceptConstraintModification() {}

  virtual QORDlgPushButton* GiveMoreButton() { return moreButton; }  // null when the frame has none

  QORCstFrmNotification* GetCstFrmNotification() { return notification ? &*notification : nullptr; }

  // Writes the change into the log, when one is recorded, as the call that a script would make.
  void JournalizeAction(const QORUnicodeString& attribute, const QORUnicodeString& value);

 protected:
  virtual void Build() {}

  void AskForChange();
  QORISpecObject_var GetTypeFeature() const;  // its name is that of the type: "CstType_Angle"
  bool IsAngle() const;

  QORICst_var constraint;
  QORDlgPushButton* moreButton = nullptr;

 private:
  std::optional<QORCstFrmNotification> notification;
  QORCommand* command;  // may be null
};
