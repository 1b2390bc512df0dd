#pragma once
// What an editor keeps for the commands on parts: the headers that depend on the state of the part, and the workbenches
// that the user worked in.
#include <vector>

#include "PartDesk/interfaces/QORIMMUICmdHeaderManager.h"
#include "PartDesk/interfaces/QORIWorkbenchAssociate.h"
#include "PartDesk/workshop/QORMMUIModifyModel.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "commands/dialogs/QORCommand.h"
#include "features/QORISpecObject.h"

class QORFrmEditor;
class QORCommandHeader;

class QORMMUICmdHeaderManager
    : public qor::Answers<QOREventSubscriber, QORIMMUICmdHeaderManager, QORIWorkbenchAssociate> {
  QOR_CLASS(QORMMUICmdHeaderManager, QOREventSubscriber)
  ~QORMMUICmdHeaderManager() override;

  static QORMMUICmdHeaderManager* Of(QORFrmEditor* editor);  // borrowed; null without an editor
  static void Follow(const QORIPrtPart_var& part);           // the headers of the editor at work do

  int SetPart(QORIPrtPart_var given) override;
  int Register(QORMMUIModelHeader* header) override;
  int Unregister(QORMMUIModelHeader* header) override;
  int ListWorkbenches(QORListValQORString& names) override;  // the associated one

  int SetPreviousWorkbench(const QORString& name);

  const QORString& GetPreviousWorkbench() const { return previousWorkbench; }

  int SetAssociatedWorkbench(const QORString& name);
  void SetExitHeader(QORCommandHeader* header);  // available while there is a workbench to go back to

  int SetFeatureToRestore(const QORISpecObject_var& feature);
  int GetFeatureToRestore(QORISpecObject_var& feature) const;

 private:
  void OnChange(const char*, void*, QORNotification*, void*, long) { outdated = true; }

  void Analyse(void*);
  QORMMUIModifyModel::State LookAtPart(const QORISpecObject_var& current) const;

  std::vector<QORMMUIModelHeader*> headers;  // in the order registered
  bool registered = false, outdated = false;
  QORMMUIModifyModel::State state;
  std::unique_ptr<QORCommand> idle;  // key of the work when no input waits
  QORString previousWorkbench, associatedWorkbench;
  QORCommandHeader* exitHeader = nullptr;
  QORISpecObject_var featureToRestore;
  QORIPrtPart_var part;
};
