#pragma once
// What changed in the model, told to displays and trees. Senders build a notice on the stack and dispatch it through
// QORIModelEvents; who wants to keep one keeps a clone.
#include "features/paths/QORPathElement.h"
#include "system/events.h"

class QORModelNotification : public QORNotification {
  QOR_CLASS(QORModelNotification, QORNotification)
  static constexpr bool CreatedByName = false;

  virtual QORModelNotification* Clone() const = 0;  // new, for the caller

  // One notice can arrive by several roads; whoever serves all displays marks it and serves it once. A clone is fresh.
  bool IsServed() const { return served; }

  void SetServed() { served = true; }

 protected:
  QORModelNotification() = default;

  QORModelNotification(const QORModelNotification&) : QORNotification() {}

 private:
  bool served = false;
};

// About one object. The pointer stays as it was given (an interface or the implementation), with one reference on it.
class QORModelEntityNotification : public QORModelNotification {
  QOR_CLASS(QORModelEntityNotification, QORModelNotification)

  explicit QORModelEntityNotification(QORBaseUnknown* object) : object(object) {}

  QORModelNotification* Clone() const override { return new QORModelEntityNotification(*this); }

  QORBaseUnknown* GetObject() const { return object; }

 private:
  QORBaseUnknown_var object;
};

class QORCreate : public QORModelEntityNotification {
  QOR_CLASS(QORCreate, QORModelEntityNotification)

  QORCreate(QORBaseUnknown* object, QORBaseUnknown* father) : QORModelEntityNotification(object), father(father) {}

  QORModelNotification* Clone() const override { return new QORCreate(*this); }

  QORBaseUnknown* GetFather() const { return father; }

 private:
  QORBaseUnknown_var father;
};

class QORDelete : public QORModelEntityNotification {
  QOR_CLASS(QORDelete, QORModelEntityNotification)
  using QORModelEntityNotification::QORModelEntityNotification;

  QORModelNotification* Clone() const override { return new QORDelete(*this); }
};

// Brackets around a removal.
class QORBeginTransaction : public QORModelNotification {
  QOR_CLASS(QORBeginTransaction, QORModelNotification)
  QORBeginTransaction() = default;

  QORModelNotification* Clone() const override { return new QORBeginTransaction(*this); }
};

class QOREndTransaction : public QORModelNotification {
  QOR_CLASS(QOREndTransaction, QORModelNotification)
  QOREndTransaction() = default;

  QORModelNotification* Clone() const override { return new QOREndTransaction(*this); }
};

class QORModify : public QORModelEntityNotification {
  QOR_CLASS(QORModify, QORModelEntityNotification)

  QORModify(QORBaseUnknown* object, const GUID& interfaceId, int value = 1)
      : QORModelEntityNotification(object), interfaceId(interfaceId), value(value) {}

  QORModelNotification* Clone() const override { return new QORModify(*this); }

  const GUID& GetInterfaceIID() const { return interfaceId; }

  int GetValue() const { return value; }

 private:
  GUID interfaceId;
  int value;
};

// After an undo: displays wait for their next commit, which renews them anyway.
class QORModifyUpdate : public QORModify {
  QOR_CLASS(QORModifyUpdate, QORModify)

  QORModifyUpdate(QORBaseUnknown* object, const GUID& interfaceId) : QORModify(object, interfaceId) {}

  QORModelNotification* Clone() const override { return new QORModifyUpdate(*this); }
};

// Graphic attributes changed: read them from the source through the interface. A path names the sub-elements they are
// for; an empty one stands for the whole object.
class QORModifyAttribut : public QORModify {
  QOR_CLASS(QORModifyAttribut, QORModify)

  QORModifyAttribut(QORBaseUnknown* object, QORBaseUnknown* source, const GUID& interfaceId, int attributeKind = 0,
                    const QORPathElement& path = {})
      : QORModify(object, interfaceId), source(source), path(path), attributeKind(attributeKind) {}

  QORModelNotification* Clone() const override { return new QORModifyAttribut(*this); }

  QORBaseUnknown* GetAttributeSource() const { return source; }

  int GetAttributeKind() const { return attributeKind; }

  QORPathElement* GetPathElement() const { return &path; }  // borrowed, perhaps empty

 private:
  QORBaseUnknown_var source;
  mutable QORPathElement path;  // reading it moves its cursor
  int attributeKind;
};

class QORModifyShowAttribut : public QORModify {
  QOR_CLASS(QORModifyShowAttribut, QORModify)

  QORModifyShowAttribut(QORBaseUnknown* object, int shown)
      : QORModify(object, ClassId(), shown) {}  // 1 shown, 0 hidden

  QORModelNotification* Clone() const override { return new QORModifyShowAttribut(*this); }
};

namespace qor {
// A manipulator appears on the object, or leaves it, in the displays of the interface.
class ManipulatorNotice : public QORModelEntityNotification {
 public:
  ManipulatorNotice(QORBaseUnknown* object, QORCommand* manipulator, const GUID& interfaceId)
      : QORModelEntityNotification(object), manipulator(manipulator), interfaceId(interfaceId) {}

  QORCommand* GetManipulator() const { return manipulator; }

  const GUID& GetInterfaceIID() const { return interfaceId; }

 private:
  QORCommand* manipulator;
  GUID interfaceId;
};
}  // namespace qor

class QORAddManipulator : public qor::ManipulatorNotice {
  QOR_CLASS(QORAddManipulator, QORModelEntityNotification)
  using ManipulatorNotice::ManipulatorNotice;

  QORModelNotification* Clone() const override { return new QORAddManipulator(*this); }
};

class QORRemoveManipulator : public qor::ManipulatorNotice {
  QOR_CLASS(QORRemoveManipulator, QORModelEntityNotification)
  using ManipulatorNotice::ManipulatorNotice;

  QORModelNotification* Clone() const override { return new QORRemoveManipulator(*this); }
};
