#pragma once
// A feature that exposes its children to the knowledge language.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORISpecObject)

class QORIParmPublisher : public QORBaseUnknown {
  QOR_INTERFACE(QORIParmPublisher, QORBaseUnknown, "21072207-4703-5008-beb8-270d47c33c20", "KnowledgeItf")
  virtual void Append(const QORISpecObject_var& child) = 0;
  virtual void RemoveChild(const QORISpecObject_var& child) = 0;  // deletes it
  virtual void GetDirectChildren(const char* interfaceName, QORListValQORISpecObject_var& children) = 0;
  virtual void GetAllChildren(const char* interfaceName, QORListValQORISpecObject_var& children) = 0;  // fathers first
};
QOR_HANDLE(QORIParmPublisher)
