#include "BondDesk/panels/constraint_views.h"

#include "BondDesk/panels/QOR2DCstBtnListener.h"
#include "BondDesk/panels/QOR3DCstBtnListener.h"
#include "BondDesk/services/constraint_services.h"
#include "BondDesk/services/sketch_constraints.h"

int QORCom2DAutoCstView::CstTypeListToDisplay(AutoCstGenericType generic, QORListValQORUnicodeString& names) {
  static const std::pair<AutoCstGenericType, int> kinds[] = {{AutoCst_All, QOR2DCstKind_All},
                                                             {AutoCst_Dimensional, QOR2DCstKind_Dimensional},
                                                             {AutoCst_Geometric, QOR2DCstKind_Geometric}};
  for (auto [asked, kind] : kinds)
    if (asked == generic)
      for (int type : List2DCstTypes(kind)) names.Append(Str2DCstType(type));
  return names.Size();
}

QORButtonListener* QORCom2DAutoCstView::CreateListener(QORDlgCheckButton* button) {
  return new QOR2DCstBtnListener(button);
}

QORButtonListener* QORCom2DAutoCstView::CreateListener(QORDlgRadioButton* button) {
  return new QOR2DCstBtnListener(button);
}

int QORCom3DAutoCstView::CstTypeListToDisplay(AutoCstGenericType, QORListValQORUnicodeString& names) {
  return CstUI_ListOfCstType(names);
}

QORButtonListener* QORCom3DAutoCstView::CreateListener(QORDlgCheckButton* button) {
  return new QOR3DCstBtnListener(button);
}

QORButtonListener* QORCom3DAutoCstView::CreateListener(QORDlgRadioButton* button) {
  return new QOR3DCstBtnListener(button);
}
