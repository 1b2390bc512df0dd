#pragma once
// The panels of constraint types in sketches and in space.
#include "BondDesk/panels/QORGenericAutoCstView.h"

class QORCom2DAutoCstView : public QORGenericAutoCstView {
 public:
  using QORGenericAutoCstView::QORGenericAutoCstView;
  int CstTypeListToDisplay(AutoCstGenericType generic, QORListValQORUnicodeString& names) override;
  QORButtonListener* CreateListener(QORDlgCheckButton* button) override;
  QORButtonListener* CreateListener(QORDlgRadioButton* button) override;
};

class QORCom3DAutoCstView : public QORGenericAutoCstView {
 public:
  using QORGenericAutoCstView::QORGenericAutoCstView;
  int CstTypeListToDisplay(AutoCstGenericType generic, QORListValQORUnicodeString& names) override;
  QORButtonListener* CreateListener(QORDlgCheckButton* button) override;
  QORButtonListener* CreateListener(QORDlgRadioButton* button) override;
};
