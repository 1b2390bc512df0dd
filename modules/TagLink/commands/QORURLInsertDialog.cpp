#include "TagLink/commands/QORURLInsertDialog.h"

#include <algorithm>

#include "panels/QORDlgFrame.h"
#include "panels/QORDlgLabel.h"
#include "panels/main_window.h"

template <class Widget>
static Widget* Place(Widget* widget, int column, int row, int justification, int rows = 1) {
  widget->SetCell({row, column, rows, 1, justification});
  return widget;
}

QORURLInsertDialog::QORURLInsertDialog() : QORFrmDialog(qor::MainWindow(), "URLLinks", 0x1041C00) {
  AddResourcePath("QORURLInsertDialog", "QORURLInsertDialog");
  SetDefaultOrientation(0);
  SetDefaultButton(0);

  auto *names = new QORDlgFrame(this, "URLDef", 1), *addresses = new QORDlgFrame(this, "URLFile", 1);
  names->SetCell({0, 0, 1, 1, QORDlgCell::Whole});
  addresses->SetCell({1, 0, 1, 1, QORDlgCell::Whole});
  names->SetColumnResizable(1);
  for (int row : {0, 1}) addresses->SetRowResizable(row);
  addresses->SetColumnResizable(0);

  Place(new QORDlgLabel(names, "URLLabelAlias"), 0, 0, QORDlgCell::Whole);
  alias = Place(new QORDlgEditor(names, "URLEditorAlias", 0), 1, 0, QORDlgCell::Whole);
  Place(new QORDlgLabel(names, "URLLabel"), 0, 1, QORDlgCell::Whole);
  url = Place(new QORDlgEditor(names, "URLEditor", 256), 1, 1, QORDlgCell::Whole);
  browse = Place(new QORDlgPushButton(names, "BrowseURL"), 2, 1, QORDlgCell::Whole);
  for (QORDlgEditor* editor : {alias, url}) editor->SetVisibleTextWidth(30);
  url->SetVisibleTextHeight(3);

  list = Place(new AddressList(addresses, "URLList", 0), 0, 0, QORDlgCell::Whole, 2);
  list->SetVisibleTextWidth(25);
  list->SetVisibleTextHeight(3);
  test = Place(new QORDlgPushButton(addresses, "TestURL"), 1, 0, QORDlgCell::Whole);
  remove = Place(new QORDlgPushButton(addresses, "RemoveURL"), 1, 1, QORDlgCell::Whole);
  SetButtonSensitivity(0);
}

// From the end, so that the others keep their numbers.
void QORURLInsertDialog::DeleteSelectedLines() {
  std::vector<int> lines = list->GetSelectedLines();
  std::ranges::sort(lines, std::greater());
  for (int line : lines) list->DeleteLine(line);
}

void QORURLInsertDialog::SetButtonSensitivity(int on) {
  for (QORDlgPushButton* button : {test, remove})
    button->SetSensitivity(on ? QORDialog::Sensitive : QORDialog::Insensitive);
}
