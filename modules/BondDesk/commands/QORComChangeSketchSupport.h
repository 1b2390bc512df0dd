#pragma once
// Moves a sketch to another plane: the user picks the sketch, then a plane or a flat face, also of another part.
#include "BondDesk/agents/QORFeatureImportAgent.h"
#include "PartDesk/states/QORMMUIStateCommand.h"

class QORComChangeSketchSupport : public QORMMUIStateCommand {
 public:
  QORComChangeSketchSupport();

  void BuildGraph() override;
  int Activate(QORCommand*, QORNotification*) override;
  int Desactivate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;
  const char* GetResourceFilename(int level) override;
  const char* GetResourceClass(int level) override;
  int IsOtherResourceFile(int level) override;

  virtual void Initialize();
  virtual void ConfigureBehavior();
  virtual unsigned char IsAValidSketchSupport(QORDialogAgent*, void*);  // 0 for a plane that is built from the sketch
  virtual unsigned char ChangeSketchSupport(void*);
  virtual unsigned char WhenEnterSupportState(void*);  // highlights the present support
  virtual unsigned char WhenLeaveSupportState(void*);

 private:
  QORFeatureImportAgent* _SupportAg = nullptr;
  QORPathElementAgent* _SketchAg = nullptr;
  unsigned char deactivated = 0;
  QORPathElement_var supportPath;
};
