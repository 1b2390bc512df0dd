#pragma once
// A library as a row of tabs, one page for each family. What is selected and what is shown follow each other: a
// selected path begins with the library and the family whose page is shown.
#include "commands/selection/QORCSO.h"
#include "commands/selection/QORPSO.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "panels/QORDlgTabContainer.h"

class QORFrmWindow;
class QORMatFamilyTabPage;

class QORMatLibraryFrame : public QORDlgFrame {
  QOR_CLASS(QORMatLibraryFrame, QORCommand)
  static constexpr bool CreatedByName = false;

  // A library without root has no tabs. The icon interface and the window are those of QORIDialogView.
  QORMatLibraryFrame(QORDialog* parent, const QORString& name, const QORILibraryFeature_var& root, QORCSO* set,
                     const QORUnicodeString& iconInterface, QORFrmWindow* window, unsigned long style);
  ~QORMatLibraryFrame() override;

  virtual void CleanUp();  // detaches the frame and all pages from the library and the sets
  virtual void AttachToPSO(QORPSO* set);
  virtual void AttachToHSO(QORHSO* set);

  void InsertFamily(const QORIFamilyFeature_var& family);
  void RemoveFamily(const QORIFamilyFeature_var& family);
  void UpdateView();  // waits for the end of a removal

 private:
  using Pages = std::vector<QORMatFamilyTabPage*>;
  Pages::iterator FindPage(const QORIFamilyFeature_var& family);
  QORMatFamilyTabPage* BuildPage(const QORIFamilyFeature_var& family);
  QORMatFamilyTabPage* GetSelectedPage() const;
  void MakeTabs();
  void Rebuild();
  void BuildPages();
  void DropPages();
  void Connect();     // the viewer of the current page is that of the window
  void Disconnect();  // and no longer
  void Show(QORMatFamilyTabPage* page);
  void TabSelectedCB(QORCommand*, QORNotification*, void*);
  void CSOModifiedCB(const char*, void*, QORNotification*, void*, long);
  void ModelModifiedCB(const char*, void*, QORNotification*, void*, long);

  QORUnicodeString iconInterface;
  QORFrmWindow* window;
  QORDlgTabContainer* tabs = nullptr;
  Pages pages;
  QORMatFamilyTabPage* current = nullptr;
  QORIFamilyFeature_var away;  // its page was the current one when it went, perhaps to come back
  int transactions = 0;
  bool updatePending = false;
  QORCSO_var cso;
  QORPSO_var pso;
  QORHSO_var hso;
  QORILibraryFeature_var root;
};
