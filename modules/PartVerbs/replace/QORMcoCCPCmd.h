#pragma once
// Base of the commands that put other elements in the place of those that go. A table has a row for each element; the
// user chooses what takes its place, in the viewer, in the tree or from a menu. At the end every feature that points
// at a replaced element is led to the new one. Derived commands fill the table and decide when that is.
#include "PartVerbs/replace/QORMcoCCPDlg.h"
#include "PartVerbs/services/QORMcoHighlight.h"
#include "commands/agents/QORPathElementAgent.h"
#include "commands/dialogs/QORStateCommand.h"

class QORMcoCCPCmd : public QORStateCommand {
 public:
  QORMcoCCPCmd(const QORString& name, unsigned long long behavior, QORCommandMode mode);
  ~QORMcoCCPCmd() override;

  int Cancel(QORCommand* from, QORNotification*) override;

  int IsUndoneByCancel() const override { return 1; }

  const char* GetResourceFilename(int level) override;
  void BuildGraph() override;  // adds "ReplaceState"; the dialog must exist

  // Rows count from 0, and all answer true unless they say otherwise.
  virtual QORMcoCCPDlg* GetDialog() = 0;   // null while there is none
  virtual bool ComputeReplaceLists();      // after the elements were filled
  virtual bool ApplyReplace();             // false after a failure: nothing was replaced, and the command undoes all
  virtual bool ReplaceListAction(void*);   // something was picked
  virtual bool ReplaceNotifAction(void*);  // something was chosen in the menu
  virtual bool ReplaceWith(int row, QORPathElement* path);  // null: the row keeps its element
  virtual bool SetCurrentRow(int row);                      // -1: none
  virtual bool ReplaceDlgAction(void*);                     // rows were selected
  virtual bool ReplaceFilter(QORDialogAgent*, void*);       // whether the current row accepts what is pointed at
  virtual bool ClearReplace();

 protected:
  QORMcoReplaceFrame* GetReplaceFrame();

  bool HasRow(int row) const { return row >= 0 && row < elements.Size(); }

  bool IsReplaced(int row) const { return !!replacingElements[row + 1]; }  // an accepted choice

  // Borrowed; null for an entry that is empty or missing.
  static QORPathElement* PathAt(const QORListValQORBaseUnknown_var& paths, int row);

  QORPathElementAgent* replaceAgent = nullptr;
  QORDialogAgent *replaceNotif = nullptr, *replaceAgentDlg = nullptr;
  QORDialogState* replaceState = nullptr;

  // The table: position r + 1 of each list belongs to row r.
  QORListValQORBaseUnknown_var elementPaths, elements;
  QORListValQORBaseUnknown_var replacingPaths, replacingElements;  // as they were chosen
  QORListValQORBaseUnknown_var replacingObjects;                   // what the first that points at the row made of it
  QORListValQORBaseUnknown_var subResults;                         // what a sub-command made of it

  QORListValQORBaseUnknown_var onReplaceObjects;  // told of the replacement, to be told of its end
  QORListValQORBaseUnknown_var candidates;        // for the current row, as its menu offers them
  int currentRow = -1;
  int replaced = 0;   // something was replaced
  int undoAtEnd = 0;  // all that the command did is taken back
  QORMcoHighlight elementHighlight, replacingHighlight;
  unsigned headerFlags = 0;
  const GUID* interfaceId = nullptr;  // through which elements tell who points at them; mostly none
  qor::Weak<QORCommand> subCommand;

 private:
  void EndSubCommand();
  void TellReplacing(int row);
  void FindCandidates();
  void ReplaceRow(int row);
};
