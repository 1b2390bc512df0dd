#pragma once
// All editors of properties, whatever object they are for, numbered from 1.
#include <vector>

#include "commands/frame/QORIEditProperties.h"

class QOREditorManager {
 public:
  static QOREditorManager* GetEditorManager();

  int GetEditorNbr() const { return int(editors.size()); }

  QORIEditProperties_var GetEditor(int number) const;  // empty when there is none
  // Makes the editors anew: those kept may still hold pages of a panel that is gone.
  void SetNormalMode();

 private:
  std::vector<QORIEditProperties_var> editors;
};
