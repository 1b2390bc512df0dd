#include "PartVerbs/replace/QORMcoReplaceFrame.h"

#include "PartVerbs/relations/QORMcoImpactGraph.h"
#include "PartVerbs/replace/QORMcoCCPPushItem.h"
#include "PartVerbs/replace/texts.h"
#include "PartVerbs/services/QORMcoPathTools.h"
#include "PartVerbs/services/traces.h"
#include "features/QORIAlias.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgMultiList.h"
#include "panels/QORDlgSeparatorItem.h"

QORMcoReplaceFrame::QORMcoReplaceFrame(QORDialog* father) : QORDlgFrame(father, "ReplaceFrame_", 0x80001) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceFrame::QORMcoReplaceFrame");
}

void QORMcoReplaceFrame::Build(unsigned flags) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceFrame::Build");
  AddResourcePath("PartVerbs", "ReplaceFrame_");
  okText = TextOfPartVerbs("PartVerbs.OK");
  koText = TextOfPartVerbs("PartVerbs.KO");
  noSelectionText = TextOfPartVerbs("PartVerbs.NoSelection");
  notPossibleText = TextOfPartVerbs("Replace.NotPossible");

  unsigned long style = flags & StartsSensitive ? Sensitive : Insensitive;
  replaceLabel = new QORDlgLabel(this, "Replace_", style);
  toReplace = new QORDlgSelectorList(this, "ToReplace_", style);
  withLabel = new QORDlgLabel(this, "With_", style);
  forReplace = new QORDlgSelectorList(this, "ForReplace_", style);
  auto* selectionMenu = new QORDlgContextualMenu(forReplace, "ContextualSelection_", 0x20000);
  list = new QORDlgMultiList(this, "ReplaceList", style | 0x40000);
  auto* listMenu = new QORDlgContextualMenu(list, "ContextualMultilist_", 0x20000);
  if (flags & WithCheckDelete) checkDelete = new QORDlgCheckButton(this, "CheckDelete_");
  SetSensitivity(flags & StartsSensitive);
  list->QORDialog::SetSensitivity(int(style));

  for (QORDlgSelectorList* field : {toReplace, forReplace}) field->SetVisibleTextHeight(1);
  const char* titles[] = {"ReplaceFrame_.ReplaceColumn_.Title", "ReplaceFrame_.WithColumn_.Title"};
  for (int column : {0, 1}) {
    list->SetColumnTitle(column, TextOfPartVerbs(titles[column]));
    list->SetColumnTextWidth(column, 15);
  }
  list->SetVisibleTextHeight(6);

  QORDialog* fields[] = {replaceLabel, toReplace, withLabel, forReplace};
  for (int column = 0; column < 4; ++column) fields[column]->SetCell({1, column, 1, 1, QORDlgCell::Whole});
  list->SetCell({2, 0, 1, 4, QORDlgCell::Whole});
  if (checkDelete) checkDelete->SetCell({3, 0, 1, 4, QORDlgCell::Whole});

  for (QORNotification* chosen : {list->GetSelectNotification(), list->GetActivateNotification()})
    AddAnalyseNotificationCB(list, chosen, &QORMcoReplaceFrame::SelectCB);
  for (QORDlgSelectorList* field : {toReplace, forReplace})
    AddAnalyseNotificationCB(field, field->GetSelectNotification(), &QORMcoReplaceFrame::SelectCB);
  for (QORDlgContextualMenu* menu : {selectionMenu, listMenu})
    AddAnalyseNotificationCB(menu, menu->GetVisibilityNotification(), &QORMcoReplaceFrame::FillMenu);
  if (checkDelete)
    AddAnalyseNotificationCB(checkDelete, checkDelete->GetModifyNotification(), &QORMcoReplaceFrame::CheckDeleteCB);
}

// ---- what it shows

// The object and what holds it: enough to tell apart what has the same name in two bodies.
static QORUnicodeString ShortName(const QORBaseUnknown_var& path) {
  constexpr int levels = 2;
  QORUnicodeString text;
  if (auto* known = dynamic_cast<QORPathElement*>(path->GetImpl()))
    QORMcoPathTools::BuildPathText(*known, text, levels);
  return text;
}

static QORUnicodeString LeafName(const QORPathElement* path) {
  QORUnicodeString text;
  if (path) QORMcoPathTools::GetLeafAlias(*path, text);
  return text;
}

void QORMcoReplaceFrame::FillWith(const QORListValQORBaseUnknown_var& elementPaths,
                                  const QORListValQORBaseUnknown_var& replacingPaths) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceFrame::FillWith");
  for (const auto& path : elementPaths) list->SetColumnItem(0, path ? ShortName(path) : koText);
  for (const auto& path : replacingPaths) list->SetColumnItem(1, path ? ShortName(path) : noSelectionText);
}

void QORMcoReplaceFrame::SetReplace(QORPathElement* element, int row, QORPathElement* replacing) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceFrame::SetReplace");
  toReplace->SetLine(LeafName(element), 0, QORDlgLines::Replace);
  forReplace->SetLine(LeafName(replacing), 0, QORDlgLines::Replace);
  if (row >= 0) list->SetColumnItem(1, replacing ? ShortName(replacing) : noSelectionText, row, QORDlgLines::Replace);
}

// A replaced row goes on showing what replaces it.
void QORMcoReplaceFrame::SetStatus(const int* rows, int count, const int* statuses) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceFrame::SetStatus");
  for (int i = 0; i < count; ++i) {
    if (statuses[i] > 0) continue;
    const QORUnicodeString& text = statuses[i] == QORMcoImpactGraph::NotReplaceable ? notPossibleText
                                   : statuses[i] < 0                                ? noSelectionText
                                                                                    : okText;
    list->SetColumnItem(1, text, rows[i], QORDlgLines::Replace);
  }
}

void QORMcoReplaceFrame::SetSelect(const int* rows, int count) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceFrame::SetSelect");
  list->SetSelect(rows, count);
  currentRow = count > 0 ? rows[0] : -1;
}

void QORMcoReplaceFrame::SetSensitivity(int on) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceFrame::SetSensitivity");
  for (QORDialog* field : {static_cast<QORDialog*>(toReplace), static_cast<QORDialog*>(forReplace),
                           static_cast<QORDialog*>(replaceLabel), static_cast<QORDialog*>(withLabel)})
    field->SetSensitivity(on ? Sensitive : Insensitive);
}

void QORMcoReplaceFrame::SetCandidates(const QORListValQORBaseUnknown_var& candidates) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceFrame::SetCandidates");
  candidateNames.RemoveAll();
  for (const auto& candidate : candidates) candidateNames.Append(qor::AliasOf(candidate));
}

// ---- what the user does

void QORMcoReplaceFrame::SelectCB(QORCommand*, QORNotification*, void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceFrame::SelectCB");
  std::vector<int> rows = list->GetSelectedLines();
  currentRow = rows.empty() ? -1 : rows[0];
  SendNotification(GetFather(), new QORMcoSelectNotification(rows.data(), int(rows.size())));
}

void QORMcoReplaceFrame::FillMenu(QORCommand* opened, QORNotification*, void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceFrame::FillMenu");
  auto* menu = static_cast<QORDialog*>(opened);
  menuRow = currentRow;
  for (int i = 1; i <= candidateNames.Size(); ++i) new QORMcoCCPPushItem(menu, candidateNames[i], i);
  if (candidateNames.Size()) new QORDlgSeparatorItem(menu, "seperator");
  new QORMcoCCPPushItem(menu, "Cancel Replace", 0);
}

void QORMcoReplaceFrame::CheckDeleteCB(QORCommand*, QORNotification*, void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceFrame::CheckDeleteCB");
  SendNotification(GetFather(), new QORMcoDeleteNotification({}, !checkDelete->IsOn()));
}

// A choice is for the row on which the menu was opened: when another one has become current, it is void. Nothing else
// that the widgets tell concerns the command.
int QORMcoReplaceFrame::AnalyseNotification(QORCommand* from, QORNotification* notification) {
  if (notification->IsAKindOf(QORMcoReplaceNotification::ClassName()) && menuRow == currentRow)
    QORDlgFrame::AnalyseNotification(from, notification);
  return 0;
}
