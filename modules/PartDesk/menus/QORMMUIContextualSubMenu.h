#pragma once
// Base of what features of a part add to the contextual menu: it keeps the chain of entries and builds those that
// several features share. An entry starts the command of the header that it is named after.
#include "PartKernel/catalog/FeatureNames.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/workshops/QORExtIContextualSubMenu.h"

class QORMMUIContextualSubMenu : public QORExtIContextualSubMenu {
  QOR_CLASS(QORMMUIContextualSubMenu, QORExtIContextualSubMenu)
  ~QORMMUIContextualSubMenu() override;

  QORCmdAccess* GetContextualSubMenu() override;  // a new chain, which Init of the derived class builds

  // 1 when the object lies in the part that is being edited: only there it has these entries.
  static int IsInUIActive(QORBaseUnknown* object);

 protected:
  void RemoveOldChain();

  // Each answers the new entry, which follows the previous one if there is one; null when it does not apply.
  QORCmdStarter* AddActiveInactiveItem(QORCmdAccess* previous);
  QORCmdStarter* AddUpdateLinkItem(QORCmdAccess* previous);
  QORCmdStarter* AddEditParmItem(QORCmdAccess* previous);
  QORCmdStarter* AddRenameParmItem(QORCmdAccess* previous);
  QORCmdStarter* AddEditFormulaItem(QORCmdAccess* previous);
  QORCmdStarter* AddEditComponentItems(QORCmdAccess* previous);
  QORCmdStarter* AddReorderItem(QORCmdAccess* previous);
  QORCmdStarter* AddIsolateItem(QORCmdAccess* previous);

  static QORCmdStarter* AddStarter(const char* header, QORCmdAccess* previous);
  static QORCmdAccess* AddSeparator(const char* name, QORCmdAccess* previous);
  static void UpdateFirstAndLast(QORCmdAccess* access, QORCmdAccess*& first, QORCmdAccess*& last);

  void Add(QORCmdAccess* access) { UpdateFirstAndLast(access, chain, last); }

  QORCmdAccess *chain = nullptr, *last = nullptr;  // of the last request
};
