#pragma once
// The panel of constraint types: one button for each. Those that are possible between the selected elements can be
// checked, which makes the constraint; those that are there already can be unchecked.
#include <vector>

#include "BondDesk/panels/QORButtonListener.h"
#include "BondDesk/services/QORChangeCstData.h"
#include "panels/QORDlgDialog.h"

enum AutoCstViewStyle { AutoCstView_RadioButtons = 1, AutoCstView_CheckButtons = 2 };

enum AutoCstGenericType { AutoCst_All = 1, AutoCst_Dimensional = 2, AutoCst_Geometric = 3 };

class QORGenericAutoCstView : public QORDlgDialog {
 public:
  QORGenericAutoCstView(QORDialog* father, QORCommand* owner, const QORString& name, int style);
  ~QORGenericAutoCstView() override;

  virtual int CstTypeListToDisplay(AutoCstGenericType generic, QORListValQORUnicodeString& names) = 0;  // appends them
  virtual QORButtonListener* CreateListener(QORDlgCheckButton* button) = 0;
  virtual QORButtonListener* CreateListener(QORDlgRadioButton* button) = 0;

  void Initialize();  // makes the buttons, all insensitive
  void Build();       // places them and listens to them
  void Build(const QORListValQORUnicodeString& possible);

  // Names without a button are ignored. With notify, the change counts as the user's.
  void SetCstTypeList(const QORListValQORUnicodeString& names);  // makes them sensitive
  void UncheckCstTypeList(const QORListValQORUnicodeString& names, int notify);
  void ActivateCstType(const QORUnicodeString& name, int notify);  // sensitive and checked
  void ActivateCstTypeList(const QORListValQORUnicodeString& names, int notify);

  QORListValQORUnicodeString GetCstTypeList() const;                   // those that are checked
  QORListValQORUnicodeString GetModifiedCstTypeList(int state) const;  // that the user left in this state

  // The data of what happens when the button of that name gets checked, or unchecked. 1: taken over.
  int AddWhenCheckedData(const QORUnicodeString& name, QORChangeCstData* data);
  int AddWhenUncheckedData(const QORUnicodeString& name, QORChangeCstData* data);

  QORListValQORBaseUnknown_var ListNewConstraints() const;  // that people made with the buttons

  void OnChkBChange(QORCommand*, QORNotification*, void* button);
  void OnRadBChange(QORCommand*, QORNotification*, void* button);

 protected:
  struct Choice {
    QORUnicodeString name;
    QORDlgRadioButton* radio = nullptr;  // one of the two
    QORDlgCheckButton* check = nullptr;
    bool modified = false;
    QORButtonListener* listener = nullptr;

    QORDlgStateButton* GetButton() const { return radio ? static_cast<QORDlgStateButton*>(radio) : check; }
  };

  std::vector<Choice> choices;  // in the order shown

 private:
  Choice* FindChoice(const QORUnicodeString& name);
  QORButtonListener* ListenerFor(const QORUnicodeString& name);
  void OnChange(void* button);

  QORDlgFrame* frame;
  int style;
  QORCommand* owner;
};
