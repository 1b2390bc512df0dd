#pragma once
// A function for each kind of widget: makes the one on the screen, connects it, and tells the mirror how to paint it.
#include "window/Mirror.h"

class QFileDialog;
class QORDlgCombo;
class QORDlgDialog;
class QORDlgEditor;
class QORDlgFile;
class QORDlgFrame;
class QORDlgLabel;
class QORDlgProgress;
class QORDlgPushButton;
class QORDlgScrollBar;
class QORDlgSelectorList;
class QORDlgSeparator;
class QORDlgSpinner;
class QORDlgStateButton;
class QORDlgTabContainer;
class QORNavigBox;
class QORNavigViewer;
class QORViewer;

namespace qor {
QWidget* MakeLabel(QORDlgLabel&, Mirror&, QWidget* parent);
QWidget* MakeSeparator(QORDlgSeparator&, Mirror&, QWidget* parent);
QWidget* MakeProgress(QORDlgProgress&, Mirror&, QWidget* parent);
QWidget* MakeScrollBar(QORDlgScrollBar&, Mirror&, QWidget* parent);
QWidget* MakePushButton(QORDlgPushButton&, Mirror&, QWidget* parent);
QWidget* MakeStateButton(QORDlgStateButton&, Mirror&, QWidget* parent);
QWidget* MakeEditor(QORDlgEditor&, Mirror&, QWidget* parent);
QWidget* MakeSpinner(QORDlgSpinner&, Mirror&, QWidget* parent);
QWidget* MakeCombo(QORDlgCombo&, Mirror&, QWidget* parent);
QWidget* MakeList(QORDlgSelectorList&, Mirror&, QWidget* parent);
QWidget* MakeTabs(QORDlgTabContainer&, Mirror&, QWidget* parent);
QWidget* MakeFrame(QORDialog&, Mirror&, QWidget* parent);
QWidget* MakeDialog(QORDlgDialog&, Mirror&, QWidget* parent);
QWidget* MakeFileDialog(QORDlgFile&, Mirror&, QWidget* parent);
QWidget* MakeCanvas(QORViewer&, Mirror&, QWidget* parent);
QWidget* MakeGraph(QORNavigViewer&, Mirror&, QWidget* parent);
QWidget* MakeTree(QORNavigBox&, Mirror&, QWidget* parent);

// Fields are what people can type in now, and see.
bool IsField(const QWidget* widget);
bool IsNumberField(const QWidget* widget);
// As the Tab key reaches them, also only behind another widget; null without one.
QWidget* FindFirstField(const QWidget& window, const QWidget* behind = nullptr,
                        bool (*isMeant)(const QWidget*) = IsField);
void GoOnIn(QWidget& field);  // before a key that was pressed elsewhere

void MendFileDialog(QFileDialog& dialog);  // where the toolkit falls short
}  // namespace qor
