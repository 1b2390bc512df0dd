#pragma once
// Deletes what is selected. When others use it, or when parents would be left that only it used, a dialog asks what
// goes along; there the user can also give children something else to use. All that is then agreed on is selected and
// cut.
#include "PartVerbs/relations/QORMcoImpactGraph.h"
#include "PartVerbs/replace/QORMcoCCPCmd.h"
#include "PartVerbs/services/QORMcoHighlightList.h"

class QORMcoDeleteConfirmDlg;
class QORMcoDeleteDlg;

class QORMcoDeleteCmd : public QORMcoCCPCmd {
 public:
  // The header gives these flags. Those of the frames in the dialog are among them.
  enum Flag : unsigned { NoDialog = 0x20, Advanced = 0x1000 };

  explicit QORMcoDeleteCmd(const unsigned* flags);
  ~QORMcoDeleteCmd() override;

  int Activate(QORCommand* from, QORNotification*) override;
  int Cancel(QORCommand* from, QORNotification*) override;
  void BuildGraph() override;
  const char* GetResourceFilename(int level) override;
  const char* GetResourceClass(int level) override;
  int IsOtherResourceFile(int level) override;

  QORMcoCCPDlg* GetDialog() override;
  bool ComputeReplaceLists() override;
  bool ReplaceListAction(void*) override;
  bool ReplaceWith(int row, QORPathElement* path) override;
  bool ReplaceDlgAction(void*) override;

  bool Delete();  // cuts what is selected

 private:
  using Objects = QORListValQORBaseUnknown_var;
  using Rows = std::vector<int>;

  // Objects that may go with the selection, all or none of them.
  struct Branch {
    enum State { NotComputed = -1, Kept = 0, Deleted = 1 };

    bool Goes() const { return state > Kept; }

    void Show(bool on) { highlight.Set(on ? paths : Objects()); }

    Objects paths, objects;
    int state = NotComputed;
    QORMcoHighlightList highlight;
  };

  bool SelectListAtion(void*);
  bool ImpactListAction(void*);
  bool DeleteAction(void*);
  bool DeleteBranchAction(void*);
  bool MoreLessAction(void*);
  bool OkToConfirmAction(void*);
  bool OkAction(void*);
  bool CancelAction(void*);
  bool YesAction(void*);
  bool NoAction(void*);
  bool ConfirmListAction(void*);
  bool DirectDeleteAction(void*);
  bool ConfirmCondition(void*);

  static int GetDeleteMode();
  void ReadCSO();
  void FindRelatives();
  Objects PathsOf(const Objects& objects) const;
  void Take(const Objects& found, Branch& branch) const;
  void BuildDialogs();
  void BuildStates();
  void FillSelectionList();
  void FillImpactList();
  QORDialogAgent* NewAgent(const char* name, QORCommand* sender, const qor::Kind&);

  void ComputeParents();
  void SeparateShared();
  void SetBranch(Branch& branch, bool deleted);
  void DeleteOperation();
  void AddToCSO();
  void ShowHighlights(bool on);
  void ForgetCurrentRow();
  Rows GetSelectedRows();  // that the last notification tells

  // Each of the three lists shows what belongs to the first of these rows in another one.
  void SelectSelectionRows(const Rows&);
  void SelectImpactRows(const Rows&);
  void SelectReplaceRows(const Rows&);
  void ShowChildren(const Rows& children);  // with what becomes of them
  void ShowRows(const Rows& rows);

  qor::Weak<QORMcoDeleteDlg> deleteDlg;
  qor::Weak<QORMcoDeleteConfirmDlg> confirmDlg;
  QORDialogAgent *okAgent = nullptr, *cancelAgent = nullptr, *selecListAgent = nullptr, *deleteBranchAgent = nullptr,
                 *impacListAgent = nullptr, *deleteAgent = nullptr, *yesAgent = nullptr, *noAgent = nullptr,
                 *confirmListAgent = nullptr, *moreLessAgent = nullptr;
  QORMcoImpactGraph graph;

  Objects selectionPaths, selection;  // what may be deleted, as selected, and the features behind
  Objects childPaths, children;       // that use the selection directly, as the advanced part lists them
  int moreInitialised = 0;
  Branch parents, allChildren;  // on all levels
  Branch shared;                // those that are both
  Objects toDelete;
  QORMcoHighlightList selectionHighlight;
  int dialogShown = 0;
  unsigned dialogFlags = 0;  // of QORMcoDeleteFrame; 0: there is nothing to ask
};
