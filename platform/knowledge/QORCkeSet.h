#pragma once
// Sets of parameters and of relations, which publish what they hold.
#include "knowledge/QORIParmPublisher.h"

class QORCkeSet : public qor::Answers<qor::Object, QORIParmPublisher> {
  QOR_CLASS(QORCkeSet, QORBaseUnknown)
  void Append(const QORISpecObject_var& child) override;
  void RemoveChild(const QORISpecObject_var& child) override;
  void GetDirectChildren(const char* interfaceName, QORListValQORISpecObject_var& children) override;
  void GetAllChildren(const char* interfaceName, QORListValQORISpecObject_var& children) override;
};
