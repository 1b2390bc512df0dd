#pragma once
// The panel command of the part modeler: it works on the feature with that one, or the shape before it, as the current
// feature, updates on OK and Apply, and gives back the current feature and the active object when it ends.
#include "PartDesk/states/QORMMUIPanelStateCmd.h"

class QORPrtPanelStateCmd : public QORMMUIPanelStateCmd {
 public:
  using QORMMUIPanelStateCmd::QORMMUIPanelStateCmd;

  void BuildGraph() override;

  unsigned char OkAction(void* data) override;
  unsigned char ApplyAction(void* data) override;
  unsigned char CancelAction(void* data) override;
  unsigned char UpdateOKAction(void* data) override;
  unsigned char UpdateKOAction(void* data) override;
  unsigned char EnterFirstStateAction(void* data) override;
  virtual unsigned char InitAction(void* data);  // once, before anything else

  void SetActiveObject(QORBaseUnknown* object);  // and remembers the former one

 private:
  void InitOnce();
  void UpdateModel();
  void GiveBack();  // the former current feature and active object
  template <class Notice>
  void Announce();

  int initialised = 0;
  QORISpecObject_var previousCurrent;
  QORPathElement savedPath;
};
