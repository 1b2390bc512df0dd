// Where widgets stand in their parent. Windows on a screen know grids only, so attachments become cells.
#include <algorithm>

#include "panels/QORDialog.h"

void QORDialog::SetRowResizable(int row, int on) {
  on ? (void)resizableRows.insert(row) : (void)resizableRows.erase(row);
  Touch();
}

void QORDialog::SetColumnResizable(int column, int on) {
  on ? (void)resizableColumns.insert(column) : (void)resizableColumns.erase(column);
  Touch();
}

void QORDialog::Attach(bool horizontal, int tab, int side, const Widgets& which) {
  for (QORDialog* widget : which) attachments.push_back({horizontal, tab, side, widget});
  Touch();
}

void QORDialog::Detach(bool horizontal, int tab, const Widgets& which) {
  std::erase_if(attachments, [&](const Attachment& one) {
    return one.horizontal == horizontal && one.tab == tab &&
           std::find(which.begin(), which.end(), one.widget) != which.end();
  });
  Touch();
}

void QORDialog::AttachFourSides(QORDialog* widget) { widget->Change(widget->fourSides, true); }

// Tabs, in their order, are the lines between the cells. Who hangs on one tab alone stands behind it.
std::optional<QORDlgCell> QORDialog::PlaceByTabs(const QORDialog* widget) const {
  QORDlgCell place{.justification = 0};
  bool attached = false;
  auto measure = [&](bool horizontal, int& start, int& span, int nearSide, int farSide) {
    std::set<int> tabs;
    for (const Attachment& one : attachments)
      if (one.horizontal == horizontal) tabs.insert(one.tab);
    int from = -1, to = -1;
    for (const Attachment& one : attachments)
      if (one.widget == widget && one.horizontal == horizontal)
        (one.side == FarSide || one.side == FarSideToo ? to : from) =
            int(std::distance(tabs.begin(), tabs.find(one.tab)));
    attached |= from >= 0 || to >= 0;
    bool between = from >= 0 && to > from;
    start = between ? from : std::max({from, to, 0});
    span = between ? to - from : 1;
    place.justification |= between ? nearSide | farSide : nearSide;
  };
  measure(true, place.row, place.rowSpan, QORDlgCell::Top, QORDlgCell::Bottom);
  measure(false, place.column, place.columnSpan, QORDlgCell::Left, QORDlgCell::Right);
  return attached ? std::optional(place) : std::nullopt;
}

std::vector<std::pair<QORDialog*, QORDlgCell>> QORDialog::GetLayout() const {
  std::vector<std::pair<QORDialog*, QORDlgCell>> layout;
  std::set<std::pair<int, int>> taken;
  int below = 0;
  auto put = [&](QORDialog* widget, QORDlgCell place) {
    while (taken.count({place.row, place.column})) ++place.column;  // side by side, as they came
    for (int row = place.row; row < place.row + place.rowSpan; ++row)
      for (int column = place.column; column < place.column + place.columnSpan; ++column) taken.insert({row, column});
    below = std::max(below, place.row + place.rowSpan);
    layout.emplace_back(widget, place);
  };

  Widgets waiting;
  for (QORDialog* widget : widgets)
    if (widget->HasPlace()) widget->cell ? put(widget, *widget->cell) : waiting.push_back(widget);
  for (const Attachment& one : attachments) {
    auto found = std::find(waiting.begin(), waiting.end(), one.widget);
    if (found == waiting.end()) continue;
    put(one.widget, *PlaceByTabs(one.widget));
    waiting.erase(found);
  }
  for (QORDialog* widget : waiting)  // one below the other
    put(widget, {.row = below, .justification = widget->fourSides ? 30 : QORDlgCell::Left | QORDlgCell::Top});
  return layout;
}
