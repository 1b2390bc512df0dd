#pragma once
// A function for each kind of widget: makes the one on the screen, connects it, and tells the view how to paint it.
#include "window/View.h"

class QORDlgCombo;
class QORDlgDialog;
class QORDlgEditor;
class QORDlgFile;
class QORDlgFrame;
class QORDlgLabel;
class QORDlgProgress;
class QORDlgPushButton;
class QORDlgSelectorList;
class QORDlgSeparator;
class QORDlgSpinner;
class QORDlgStateButton;
class QORDlgTabContainer;
class QORNavigBox;
class QORViewer;

namespace qor {
QWidget* MakeLabel(QORDlgLabel&, View&, QWidget* parent);
QWidget* MakeSeparator(QORDlgSeparator&, View&, QWidget* parent);
QWidget* MakeProgress(QORDlgProgress&, View&, QWidget* parent);
QWidget* MakePushButton(QORDlgPushButton&, View&, QWidget* parent);
QWidget* MakeStateButton(QORDlgStateButton&, View&, QWidget* parent);
QWidget* MakeEditor(QORDlgEditor&, View&, QWidget* parent);
QWidget* MakeSpinner(QORDlgSpinner&, View&, QWidget* parent);
QWidget* MakeCombo(QORDlgCombo&, View&, QWidget* parent);
QWidget* MakeList(QORDlgSelectorList&, View&, QWidget* parent);
QWidget* MakeTabs(QORDlgTabContainer&, View&, QWidget* parent);
QWidget* MakeFrame(QORDialog&, View&, QWidget* parent);
QWidget* MakeDialog(QORDlgDialog&, View&, QWidget* parent);
QWidget* MakeFileDialog(QORDlgFile&, View&, QWidget* parent);
QWidget* MakeCanvas(QORViewer&, View&, QWidget* parent);
QWidget* MakeTree(QORNavigBox&, View&, QWidget* parent);
}  // namespace qor
