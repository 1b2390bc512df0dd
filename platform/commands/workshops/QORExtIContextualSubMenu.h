#pragma once
// Base of extensions that add to the contextual menu of an object.
#include "commands/workshops/QORIContextualSubMenu.h"

class QORExtIContextualSubMenu : public qor::Answers<qor::Object, QORIContextualSubMenu> {
  QOR_CLASS(QORExtIContextualSubMenu, QORBaseUnknown)

  QORCmdAccess* GetContextualSubMenu() override { return nullptr; }

 protected:
  virtual void Init() {}  // where a derived class builds its chain
};
