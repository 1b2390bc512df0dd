// Windows of panels. None closes by itself: its command hides it.
#include <QApplication>
#include <QCloseEvent>
#include <QDialog>
#include <QFileDialog>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QStyle>
#include <QTreeView>
#include <QVBoxLayout>

#include "panels/QORDlgFile.h"
#include "panels/QORDlgNotify.h"
#include "panels/QORDlgToolBar.h"
#include "system/files.h"
#include "window/Desk.h"
#include "window/kinds/kinds.h"

namespace qor {
namespace {
struct Dialog : QDialog {
  Dialog(QORDlgDialog& shown, Mirror& mirror, QWidget* parent) : QDialog(parent), shown(shown), mirror(mirror) {}

  void reject() override {  // Escape
    Desk::Get()->DropEntry();
    Close();
  }

  void closeEvent(QCloseEvent* event) override {
    event->ignore();
    Close();
  }

  void Close() {
    mirror.Act([this] { shown.GetCloseButton()->UserPress(); });
  }

  QORDlgDialog& shown;
  Mirror& mirror;
};

struct FileDialog : QFileDialog {
  FileDialog(QORDlgFile& shown, Mirror& mirror, QWidget* parent) : QFileDialog(parent), shown(shown), mirror(mirror) {}

  void done(int accepted) override {
    QString file = accepted ? selectedFiles().value(0) : QString();
    // The list of names that fit what was typed only follows a window that closes by itself.
    if (QWidget* names = QApplication::activePopupWidget()) names->close();
    mirror.Act([&] {
      if (accepted) shown.UserType(FromScreen(file));
      if (mirror.shown) (accepted ? shown.GetOKButton() : shown.GetCancelButton())->UserPress();
    });
  }

  void closeEvent(QCloseEvent* event) override {
    event->ignore();
    done(0);
  }

  QORDlgFile& shown;
  Mirror& mirror;
};
}  // namespace

static void PaintWindow(QWidget& window, const QORDlgDialog& shown) {
  window.setWindowTitle(ToScreen(shown.GetTitle()));
  window.setMinimumWidth(WidthForTitle(window));
  shown.GetBusyCursor() ? window.setCursor(Qt::WaitCursor) : window.unsetCursor();
  if (window.isVisible()) return;
  if (auto [width, height] = shown.GetRectDimensions(); width && height) window.resize(width, height);
}

static void PaintButtons(QORDlgDialog& shown, QWidget* row) {
  bool any = false;
  for (QORDialog* widget : shown.GetWidgets()) {
    auto* button = dynamic_cast<QORDlgWindowButton*>(widget);
    if (!button || button == shown.GetCloseButton()) continue;
    auto* mirror = static_cast<QPushButton*>(Desk::Get()->Show(*button, row).widget);
    if (row->layout()->indexOf(mirror) < 0) row->layout()->addWidget(mirror);
    mirror->setDefault(button == shown.GetOKButton() && shown.GetDefaultButton());
    any |= button->GetVisibility() == QORDialog::Shown;
  }
  row->setVisible(any);
}

static QPixmap IconOf(const QORDlgNotify& box) {
  static const std::pair<unsigned long, QStyle::StandardPixmap> icons[] = {
      {QORDlgNotify::Question, QStyle::SP_MessageBoxQuestion},
      {QORDlgNotify::Warning, QStyle::SP_MessageBoxWarning},
      {QORDlgNotify::Error, QStyle::SP_MessageBoxCritical}};
  auto name = QStyle::SP_MessageBoxInformation;
  for (auto [style, icon] : icons)
    if (box.GetStyle() & style) name = icon;
  return QApplication::style()->standardIcon(name).pixmap(32);
}

// Long lines are broken; the text can be copied.
static void PaintText(QLabel& label, const QString& text) {
  constexpr int widest = 600;
  label.setTextInteractionFlags(Qt::TextSelectableByMouse);
  label.setText(text);
  if (label.fontMetrics().size(0, text).width() <= widest) return;
  label.setWordWrap(true);
  label.setMinimumWidth(widest);
}

// The buttons of a toolbar stand in a row.
static void ArrangeRow(const QORDlgDialog& bar, QWidget* mirror) {
  if (!mirror->layout()) new QHBoxLayout(mirror);
  for (const auto& [widget, cell] : bar.GetLayout())
    mirror->layout()->addWidget(Desk::Get()->Show(*widget, mirror).widget);
}

// From above: the text of a box, the widgets, the buttons.
QWidget* MakeDialog(QORDlgDialog& shown, Mirror& mirror, QWidget* parent) {
  auto* dialog = new Dialog(shown, mirror, parent);
  auto *icon = new QLabel, *text = new QLabel;
  auto *content = new QWidget, *buttons = new QWidget;
  auto* head = new QHBoxLayout;
  head->addWidget(icon);
  head->addWidget(text, 1);
  auto* all = new QVBoxLayout(dialog);
  all->addLayout(head);
  all->addWidget(content, 1);
  all->addWidget(buttons);
  (new QHBoxLayout(buttons))->addStretch();
  bool bar = dynamic_cast<QORDlgToolBar*>(&shown);
  if (bar) dialog->setWindowFlag(Qt::Tool);

  auto* box = dynamic_cast<QORDlgNotify*>(&shown);
  icon->setVisible(box);
  text->setVisible(box);
  text->setTextFormat(Qt::PlainText);
  if (box) icon->setPixmap(IconOf(*box));
  mirror.paint = [=, &shown] {
    if (box) PaintText(*text, ToScreen(box->GetText()));
    bar ? ArrangeRow(shown, content) : Arrange(shown, content);
    content->setHidden(shown.GetLayout().empty());
    PaintButtons(shown, buttons);
    PaintWindow(*dialog, shown);
  };
  return dialog;
}

// Sizes and dates of files would be cut off. A folder is among what is selected in it once somebody types the path of a
// file there, and would be taken in place of that.
void MendFileDialog(QFileDialog& dialog) {
  auto* files = dialog.findChild<QTreeView*>("treeView");
  files->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
  QObject::connect(dialog.findChild<QLineEdit*>("fileNameEdit"), &QLineEdit::textChanged, files, [files] {
    files->selectionModel()->select(files->rootIndex(), QItemSelectionModel::Deselect | QItemSelectionModel::Rows);
  });
}

// Some texts tell their pattern already. Files whose names have no dot are among all, too.
static QString FilterOf(const QORDlgFile::Filter& filter) {
  QString text = ToScreen(filter.text);
  const QString pattern = ToScreen(filter.pattern), told = " (" + pattern + ")";
  if (text.endsWith(told)) text.chop(told.size());
  return text + " (" + (pattern == "*.*" ? "*" : pattern) + ")";
}

QWidget* MakeFileDialog(QORDlgFile& shown, Mirror& mirror, QWidget* parent) {
  auto* dialog = new FileDialog(shown, mirror, parent);
  dialog->setOption(QFileDialog::DontUseNativeDialog);
  dialog->setOption(QFileDialog::DontConfirmOverwrite);
  MendFileDialog(*dialog);
  mirror.paint = [dialog, &shown] {
    dialog->setFileMode(shown.IsDirectoryOnly() ? QFileDialog::Directory : QFileDialog::AnyFile);
    QStringList filters;
    QString chosen;
    for (const auto& filter : shown.GetFilters()) {
      filters << FilterOf(filter);
      if (filter.pattern == shown.GetFilterPattern()) chosen = filters.back();
    }
    dialog->setNameFilters(filters);
    if (!chosen.isEmpty()) dialog->selectNameFilter(chosen);
    if (!shown.GetDirectory().IsEmpty())
      dialog->setDirectory(QString::fromStdString(NativePath(shown.GetDirectory().ToUtf8().c_str())));
    if (!shown.GetFileName().IsEmpty()) dialog->selectFile(ToScreen(shown.GetFileName()));
    PaintWindow(*dialog, shown);
  };
  return dialog;
}
}  // namespace qor
