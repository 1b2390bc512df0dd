#pragma once
// Panel of two names: the feature that is moved or combined, and the one behind which or with which.
#include "panels/QORFrmDialog.h"

class QORDlgCheckButton;
class QORDlgEditor;

class QORPrtMergFeat : public QORFrmDialog {
 public:
  enum OpInt { Reorder, Assemble, Intersect, Remove, Add };

  explicit QORPrtMergFeat(const QORString& operation);  // "ASSEMBLE", "INTERSECT", "REMOVE", "ADD"; else Reorder

  const char* GetResourceFilename(int level) override;
  void InitPanel(const QORUnicodeString& name, int);  // fills the panel and shows it
  void SetLoc(const QORUnicodeString& name);

  OpInt Operation() const { return operation; }

  QORDlgCheckButton* GetCheckChildren() const { return checkChildren; }  // null unless children can move along

 private:
  OpInt operation;
  QORDlgEditor *feature = nullptr, *location = nullptr;
  QORDlgCheckButton* checkChildren = nullptr;
};
