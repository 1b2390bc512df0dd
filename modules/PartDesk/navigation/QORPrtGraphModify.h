#pragma once
// How a node of the specification tree looks: icon, a mask for its state, the mark of the current feature. A node is
// touched only when its look has changed.
#include "features/QORISpecObject.h"
#include "tree/QORNodeExtension.h"

class QORNotification;

class QORPrtGraphModify : public QORNodeExtension {
  QOR_CLASS(QORPrtGraphModify, QORNodeExtension)
  QORPrtGraphModify();  // the icon of the type of the node

  explicit QORPrtGraphModify(const QORUnicodeString& iconName) : icon(iconName) {}

  // Writes what it knows; the current flag is -1 before anybody said more.
  virtual void GetLook(QORNavigInstance* instance, QORUnicodeString& iconName, QORUnicodeString& maskName,
                       int& currentFlag);

  virtual void CallBack(const char*, void*, QORNotification*, void*, long) { UpdateElem(GetAssociatedInstance()); }

  void UpdateElem(QORNavigInstance* instance) override;

 protected:
  QORUnicodeString icon, mask;

 private:
  void ShowLook(QORIGraphNode& node, const QORUnicodeString& iconName, const QORUnicodeString& maskName, int current);
  bool Collapses(const QORBaseUnknown_var& object);

  int collapsedOnce = 0;
};
