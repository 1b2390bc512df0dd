#pragma once
// What changed in a part, told to its displays: each notice names one kind of change to which displays react in their
// own way. Senders build one on the stack and dispatch it on the model events of an object. A part that defers its
// notices keeps clones, and drops an earlier one that is equal to a later one.
#include "features/notices/notices.h"

// About the implementation of an object, whichever of its interfaces is given.
class QORMuiModify : public QORModify {
  QOR_CLASS(QORMuiModify, QORModify)

  explicit QORMuiModify(QORBaseUnknown* object) : QORModify(object->GetImpl(), QORModify::ClassId()) {}

  QORModelNotification* Clone() const override { return new QORMuiModify(*this); }

  virtual bool operator==(const QORMuiModify& other) const;  // of the same class, about the same object
};

// Read the graphic attributes again.
class QORMuiModifyAttribute : public QORMuiModify {
  QOR_CLASS(QORMuiModifyAttribute, QORMuiModify)
  using QORMuiModify::QORMuiModify;

  QORModelNotification* Clone() const override { return new QORMuiModifyAttribute(*this); }
};

// The geometry of an element is another one.
class QORMuiModifyGeom : public QORMuiModify {
  QOR_CLASS(QORMuiModifyGeom, QORMuiModify)
  using QORMuiModify::QORMuiModify;

  QORModelNotification* Clone() const override { return new QORMuiModifyGeom(*this); }
};

// The solid of a body is to be drawn again.
class QORMuiModifySolid : public QORMuiModify {
  QOR_CLASS(QORMuiModifySolid, QORMuiModify)
  using QORMuiModify::QORMuiModify;

  QORModelNotification* Clone() const override { return new QORMuiModifySolid(*this); }
};

// To the displays of shapes that a body may draw, while it looks for the one.
class QORMuiForceGeom : public QORMuiModify {
  QOR_CLASS(QORMuiForceGeom, QORMuiModify)
  using QORMuiModify::QORMuiModify;

  QORModelNotification* Clone() const override { return new QORMuiForceGeom(*this); }
};

// Goes to a boolean operation and on to its body. The flag is 1 when it stands behind the current feature.
class QORMuiCurrentChange : public QORMuiModify {
  QOR_CLASS(QORMuiCurrentChange, QORMuiModify)

  QORMuiCurrentChange(const QORBaseUnknown_var& object, int flag) : QORMuiModify(object), flag(flag) {}

  QORModelNotification* Clone() const override { return new QORMuiCurrentChange(*this); }

  bool operator==(const QORMuiModify& other) const override;  // with the same flag

  int GetFlag() const { return flag; }

 private:
  int flag;
};

// Never deferred. It is about the very interface that is given.
class QORMuiModifyNow : public QORModify {
  QOR_CLASS(QORMuiModifyNow, QORModify)

  explicit QORMuiModifyNow(QORBaseUnknown* object) : QORModify(object, QORModify::ClassId()) {}

  QORModelNotification* Clone() const override { return new QORMuiModifyNow(*this); }
};

// A container has a member more, or less.
class QORMuiAppend : public QORModify {
  QOR_CLASS(QORMuiAppend, QORModify)

  QORMuiAppend(QORBaseUnknown* container, QORBaseUnknown* member)
      : QORModify(container->GetImpl(), QORModify::ClassId()), member(member->GetImpl()) {}

  QORModelNotification* Clone() const override { return new QORMuiAppend(*this); }

  QORBaseUnknown_var Who() const { return member; }

 private:
  QORBaseUnknown_var member;
};

class QORMuiRemove : public QORModify {
  QOR_CLASS(QORMuiRemove, QORModify)

  QORMuiRemove(QORBaseUnknown* container, QORBaseUnknown* member)
      : QORModify(container->GetImpl(), QORModify::ClassId()), member(member->GetImpl()) {}

  QORModelNotification* Clone() const override { return new QORMuiRemove(*this); }

  QORBaseUnknown_var Who() const { return member; }

 private:
  QORBaseUnknown_var member;
};

// Show the constraints of a feature while it is edited, and hide them again.
class QORMuiAppendConstraint : public QORModify {
  QOR_CLASS(QORMuiAppendConstraint, QORModify)

  explicit QORMuiAppendConstraint(QORBaseUnknown* feature) : QORModify(feature->GetImpl(), QORModify::ClassId()) {}

  QORModelNotification* Clone() const override { return new QORMuiAppendConstraint(*this); }
};

class QORMuiRemoveConstraint : public QORModify {
  QOR_CLASS(QORMuiRemoveConstraint, QORModify)

  explicit QORMuiRemoveConstraint(QORBaseUnknown* feature) : QORModify(feature->GetImpl(), QORModify::ClassId()) {}

  QORModelNotification* Clone() const override { return new QORMuiRemoveConstraint(*this); }
};

// The object has a new constraint.
class QORCreateConstraint : public QORModify {
  QOR_CLASS(QORCreateConstraint, QORModify)

  QORCreateConstraint(QORBaseUnknown* object, QORBaseUnknown* constraint)
      : QORModify(object, QORModify::ClassId()), constraint(constraint->GetImpl()) {}

  QORModelNotification* Clone() const override { return new QORCreateConstraint(*this); }

  QORBaseUnknown* GetChild() const { return constraint; }

 private:
  QORBaseUnknown_var constraint;
};

// Show the constraints of an object in the display of its part or body, or hide them again.
class QORAppendConstraint : public QORModify {
  QOR_CLASS(QORAppendConstraint, QORModify)

  enum Removal { Shown = 0, Hidden = 1 };

  QORAppendConstraint(QORBaseUnknown* shower, QORBaseUnknown* object, int removal)
      : QORModify(shower, QORModify::ClassId()), about(object->GetImpl()), removal(removal) {}

  QORModelNotification* Clone() const override { return new QORAppendConstraint(*this); }

  QORBaseUnknown* GetAbout() const { return about; }  // whose constraints

  int GetRemoval() const { return removal; }

 private:
  QORBaseUnknown_var about;
  int removal;
};

// Its class name is the event after which headers look again whether their commands are available. The event comes
// without a notification.
class QORMuiNotifierCommandAvailabilityEvt : public QORNotification {
  QOR_CLASS(QORMuiNotifierCommandAvailabilityEvt, QORNotification)
  QORMuiNotifierCommandAvailabilityEvt() = delete;
};
