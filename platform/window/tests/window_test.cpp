// What a person sees and does, on the platform that draws without a screen. The tests of panels run here too.
#include <gtest/gtest.h>
#include <unistd.h>

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QAction>
#include <QApplication>
#include <QComboBox>
#include <QCompleter>
#include <QFileDialog>
#include <QFontMetrics>
#include <QInputDialog>
#include <QLineEdit>
#include <QMainWindow>
#include <QMenu>
#include <QMessageBox>
#include <QMouseEvent>
#include <QScreen>
#include <QScrollBar>
#include <QTabBar>
#include <QTabWidget>
#include <QTest>
#include <QTimer>
#include <QToolBar>
#include <QTreeWidget>
#include <QWheelEvent>
#include <filesystem>
#include <fstream>

#include "commands/clipboard/QORCCPDropTarget.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/boxes.h"
#include "movies/vfw.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgCombo.h"
#include "panels/QORDlgFile.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgNotify.h"
#include "panels/QORDlgSelectorList.h"
#include "panels/QORDlgSpinner.h"
#include "panels/QORDlgTabContainer.h"
#include "panels/QORDlgTabPage.h"
#include "panels/testing/Office.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/images/screen.h"
#include "scene/viewers/QORViewer.h"
#include "system/watch.h"
#include "tree/QORNavigBox.h"
#include "window/kinds/kinds.h"
#include "window/testing/hands.h"

struct WindowTest : Office {
  // The main window with a crate in it.
  void OpenCrate() {
    Play("new TestCrate");
    TheDesk().GetMainWindow()->show();
    Settle();
    viewer = QORViewer::GetCurrentViewer();
    canvas = &OnScreen(*viewer);
    tree = TheDesk().GetMainWindow()->findChild<QTreeWidget*>("tree");
  }

  // Pixels of the widget, for a point of the crate.
  QPoint PlaceOf(const QORMathPointf& point) {
    float width, height;
    viewer->GetGraphicSize(&width, &height);
    qor::View view = viewer->GetMain3DViewpoint()->GetView(width, height);
    QORMathPointf at = view.ToPicture(view.ToEye(point));
    return {int(at.x), int(height - at.y)};
  }

  QORViewer* viewer;
  QWidget* canvas;
  QTreeWidget* tree;
};

TEST_F(WindowTest, TheSameScenarioGivesTheSameLog) {
  std::string logs[2];
  for (std::string& one : logs) {
    std::optional<RestingHands> inMemory;
    if (&one == logs)
      inMemory.emplace();
    else
      TheDesk();
    std::ifstream script(CRATE);
    std::ostringstream all;
    for (std::string line; std::getline(script, line);) {
      if (line.starts_with("#")) continue;
      EXPECT_TRUE(Try(line)) << line;
      for (const char* subject : {"tree", "panel", "prompt", "state", "command", "selection", "message"})
        all << line << ' ' << subject << ": " << Read(subject) << '\n';
    }
    one = all.str();
    Play("close");
  }
  EXPECT_EQ(logs[0], logs[1]);
}

TEST_F(WindowTest, TypedTextArrivesWholeBeforeWhatFollows) {
  Ear ear;
  auto* panel = new QORDlgDialog(window, "Panel");
  auto* editor = new QORDlgEditor(panel, "Editor");
  auto* spinner = new QORDlgSpinner(panel, "Spinner");
  auto* check = new QORDlgCheckButton(panel, "Check");
  for (QORDialog* one : std::initializer_list<QORDialog*>{editor, spinner, check}) ear.To(one);
  panel->Present(1);
  TheDesk();
  QWidget& line = OnScreen(*editor);
  QTest::keyClicks(&line, "length");
  editor->SetShortHelp("painted again");
  Settle();
  EXPECT_EQ(ear.Read(), "");
  QTest::keyClicks(&line, "s");
  QTest::mouseClick(&OnScreen(*check), Qt::LeftButton, {}, {8, 8});
  EXPECT_EQ(ear.Read(), "Editor:Modify Check:Modify");
  EXPECT_EQ(editor->GetText(), "lengths");

  auto* number = OnScreen(*spinner).findChild<QLineEdit*>();
  QTest::keyClicks(number, "x");
  QTest::keyClick(number, Qt::Key_Return);
  Settle();
  EXPECT_EQ(number->text(), "x") << "what cannot be read stays, to be mended";
  EXPECT_EQ(ear.Read(), "Spinner:Activate");

  number->setText("15.99mm");
  QTest::mouseDClick(number, Qt::LeftButton, {}, {number->width() - 4, 8});
  EXPECT_EQ(number->selectedText(), "15.99mm") << "a value is one word";
}

// The rest is a step of its own, for the program to take back.
TEST_F(WindowTest, AFieldTakesBackOnlyWhatIsBeingTyped) {
  auto* panel = new QORDlgDialog(window, "Panel");
  auto* editor = new QORDlgEditor(panel, "Editor");
  panel->Present(1);
  TheDesk();
  auto& line = static_cast<QLineEdit&>(OnScreen(*editor));
  QTest::keyClicks(&line, "long");
  TheDesk().EndEntry();
  TheDesk();
  QTest::keyClicks(&line, "er");
  QTest::keySequence(&line, QKeySequence("Ctrl+Z"));
  EXPECT_EQ(line.text(), "long");
}

// He may have looked into another program, or chosen something in the menu of the field.
TEST_F(WindowTest, WhoComesBackToAFieldGoesOnWhereHeWas) {
  auto* panel = new QORDlgDialog(window, "Panel");
  auto* editor = new QORDlgEditor(panel, "Editor");
  auto* spinner = new QORDlgSpinner(panel, "Spinner");
  panel->Present(1);
  TheDesk();
  auto lookElsewhere = [] {
    QWidget* panel = QApplication::activeWindow();
    for (QWidget* one : {TheDesk().GetMainWindow(), panel}) {
      one->activateWindow();
      ASSERT_TRUE(QTest::qWaitFor([&] { return one->isActiveWindow(); }));
      TheDesk();
    }
  };
  auto& line = static_cast<QLineEdit&>(OnScreen(*editor));
  QTest::keyClicks(&line, "long");
  QTest::keyClick(&line, Qt::Key_Left, Qt::ShiftModifier);
  lookElsewhere();
  QTest::keyClicks(&line, "e");
  EXPECT_EQ(line.text(), "lone") << "what was selected stays so";

  QContextMenuEvent ask(QContextMenuEvent::Mouse, {2, 2}, line.mapToGlobal(QPoint(2, 2)));
  QApplication::sendEvent(&line, &ask);
  TheDesk();
  QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_U);
  EXPECT_EQ(line.text(), "long") << "Undo in the menu takes back what is being typed";

  auto* number = OnScreen(*spinner).findChild<QLineEdit*>();
  number->setFocus();
  QTest::keyClick(number, Qt::Key_Home);
  lookElsewhere();
  QTest::keyClicks(number, "5");
  EXPECT_EQ(number->text(), "50") << "a digit is corrected";
}

TEST_F(WindowTest, ANumberTypedOnAComboIsTheValueInItsPanel) {
  auto* panel = new QORDlgDialog(window, "Panel");
  auto* name = new QORDlgEditor(panel, "Name");
  auto *kinds = new QORDlgCombo(panel, "Kinds"), *sizes = new QORDlgCombo(panel, "Sizes");
  auto* length = new QORDlgSpinner(panel, "Length");
  for (const char* kind : {"Bolt", "3 sides"}) kinds->SetLine(kind);
  for (const char* size : {"10", "20"}) sizes->SetLine(size);
  panel->Present(1);
  TheDesk();
  QTest::keyClick(&OnScreen(*sizes), '2');
  QTest::keyClick(&OnScreen(*kinds), '3');
  TheDesk().EndEntry();
  EXPECT_EQ(length->GetValue(), 3);
  EXPECT_EQ(name->GetText(), "");
  EXPECT_EQ(sizes->GetSelect(), 1) << "where all lines are numbers, it leads to one of them";
}

// Who scrolls a panel passes over its combos.
TEST_F(WindowTest, TheWheelChangesAComboOnlyAfterAClick) {
  TheDesk();
  auto* panel = new QORDlgDialog(window, "Panel");
  auto* combo = new QORDlgCombo(panel, "Combo");
  for (const char* line : {"Add", "Remove", "Intersect"}) combo->SetLine(line);
  combo->SetSelect(0);
  panel->Present(1);
  Settle();
  auto& shown = static_cast<QComboBox&>(OnScreen(*combo));
  ASSERT_TRUE(shown.hasFocus()) << "as a panel that opens gives the keyboard to its first widget";
  auto turn = [&] {
    const QPointF at = shown.rect().center();
    QWheelEvent wheel(at, shown.mapToGlobal(at), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
    QApplication::sendEvent(&shown, &wheel);
    return combo->GetSelect();
  };
  EXPECT_EQ(turn(), 0);
  QTest::mouseClick(&shown, Qt::LeftButton);
  shown.hidePopup();
  shown.activateWindow();
  EXPECT_EQ(turn(), 1);
}

struct Closer : QORCommand {
  explicit Closer(QORDlgDialog* panel) {
    AddAnalyseNotificationCB(panel, panel->GetWindowCloseNotification(), &Closer::Close);
  }

  void Close(QORCommand* panel, QORNotification*, void*) {
    static_cast<QORDlgDialog*>(panel)->SetVisibility(QORDialog::Hidden);
  }
};

// It stands beside the model, and takes what is typed after a pick.
TEST_F(WindowTest, APanelWaitsForThePick) {
  OpenCrate();
  auto* panel = new QORDlgDialog(window, "Panel");
  auto* editor = new QORDlgEditor(panel, "Editor");
  panel->Present(1);
  TheDesk();
  QRect middle(canvas->mapToGlobal(canvas->rect().center()), QSize(1, 1));
  EXPECT_FALSE(OnScreen(*panel).frameGeometry().intersects(middle));
  for (QWidget* picked : {canvas, static_cast<QWidget*>(tree->viewport())}) {
    QTest::mouseClick(picked, Qt::LeftButton, {}, {30, 10});
    QTest::keyClicks(picked == canvas ? canvas : tree, "12");
  }
  TheDesk().EndEntry();
  EXPECT_EQ(editor->GetText(), "1212");
  Ear ear;
  ear.To(panel);
  Closer closer(panel);
  QWidget* main = TheDesk().GetMainWindow();
  main->activateWindow();
  QTest::keyClick(canvas, Qt::Key_Escape);
  EXPECT_EQ(ear.Read(), "Panel:Close") << "so does the key that gives it up";
  Settle();
  EXPECT_EQ(QApplication::activeWindow(), main) << "which takes the next keys";
}

// Also for the next one of its name, as a command that starts over opens a new panel.
TEST_F(WindowTest, APanelStaysWherePeopleDragIt) {
  OpenCrate();
  auto open = [&]() -> std::pair<QORDlgDialog*, QWidget*> {
    auto* panel = new QORDlgDialog(window, "Dragged");
    panel->Present(1);
    Settle();
    return {panel, &OnScreen(*panel)};
  };
  auto [first, shown] = open();
  const QPoint place = shown->pos() - QPoint(60, 40);
  shown->move(place);
  first->RequestDelayedDestruction();
  Settle();
  EXPECT_EQ(open().second->pos(), place);
}

// What comes into it, as a field for the line that was clicked, takes nothing from under the mouse.
TEST_F(WindowTest, APanelStaysAsLargeAsPeopleMakeIt) {
  OpenCrate();
  auto* panel = new QORDlgDialog(window, "Enlarged");
  new QORDlgEditor(panel, "First");
  panel->Present(1);
  Settle();
  QWidget& shown = OnScreen(*panel);
  const QSize enlarged = shown.size() + QSize(100, 200);
  shown.resize(enlarged);
  new QORDlgEditor(panel, "Second");
  Settle();
  EXPECT_EQ(shown.size(), enlarged);
}

// The one that was called to the front takes what is typed, at once and after a pick.
TEST_F(WindowTest, APanelThatIsAskedForAgainTakesTheKeyboard) {
  OpenCrate();
  QORDlgDialog* panels[] = {new QORDlgDialog(window, "First"), new QORDlgDialog(window, "Second")};
  QORDlgEditor* editors[2];
  for (int i = 0; i < 2; ++i) {
    editors[i] = new QORDlgEditor(panels[i], "Editor");
    panels[i]->Present(1);
    Settle();
  }
  panels[0]->ComeToFront();
  Settle();
  EXPECT_EQ(QApplication::activeWindow(), &OnScreen(*panels[0]));
  EXPECT_EQ(QApplication::focusWidget(), &OnScreen(*editors[0]));
  QTest::mouseClick(canvas, Qt::LeftButton, {}, {30, 10});
  TheDesk().GetMainWindow()->activateWindow();
  Settle();
  QTest::keyClicks(canvas, "12");
  TheDesk().EndEntry();
  EXPECT_EQ(editors[0]->GetText(), "12");
  EXPECT_EQ(editors[1]->GetText(), "");

  editors[0]->SetText("2 * ");
  panels[0]->ComeToFront(true);
  Settle();
  QTest::keyClicks(QApplication::focusWidget(), "3");
  TheDesk().EndEntry();
  EXPECT_EQ(editors[0]->GetText(), "2 * 3") << "a name was put there for people who go on typing";
}

TEST_F(WindowTest, PanelsShowTheirTexts) {
  TheDesk();
  auto* panel = new QORDlgDialog(window, "Panel");
  auto* label = new QORDlgLabel(panel, "Label");
  QString text = "wide";
  int screen = QApplication::primaryScreen()->availableSize().width();
  while (QFontMetrics(QApplication::font()).horizontalAdvance(text) < screen * 3 / 4) text += " wide";
  label->SetTitle(qor::FromScreen(text));
  auto *first = new QORDlgEditor(panel, "First"), *second = new QORDlgEditor(panel, "Second");
  for (QORDlgEditor* editor : {first, second}) editor->SetText(qor::FromScreen(text + text));
  auto* tabs = new QORDlgTabContainer(panel, "Tabs");
  auto* page = new QORDlgTabPage(tabs, "Page");
  int row = 0;
  for (QORDialog* one : std::initializer_list<QORDialog*>{label, first, second, tabs}) one->SetCell({row++, 0});
  panel->Present(1);
  Settle();
  EXPECT_GE(OnScreen(*label).width(), OnScreen(*label).sizeHint().width());
  for (QORDlgEditor* editor : {first, second})
    EXPECT_EQ(static_cast<QLineEdit&>(OnScreen(*editor)).cursorPosition(), 0) << "its beginning is seen";
  page->SetTitle("Metals");
  Settle();
  EXPECT_EQ(static_cast<QTabWidget&>(OnScreen(*tabs)).tabText(0), "Metals");
}

TEST_F(WindowTest, NoLineLooksChosenUntilItIs) {
  auto* panel = new QORDlgDialog(window, "Panel");
  auto* lines = new QORDlgSelectorList(panel, "Lines");
  for (int i = 0; i < 2; ++i) lines->SetLine("the same");
  panel->Present(1);
  TheDesk();
  auto& list = static_cast<QTreeWidget&>(OnScreen(*lines));
  list.setFocus();
  Settle();
  auto picture = [&](int line) {
    return list.viewport()->grab(list.visualItemRect(list.topLevelItem(line))).toImage();
  };
  ASSERT_TRUE(list.hasFocus());
  EXPECT_EQ(picture(0), picture(1));
  QTest::keyClick(&list, Qt::Key_Down);
  EXPECT_NE(picture(0), picture(1));
}

TEST_F(WindowTest, TheMouseReachesTheModel) {
  OpenCrate();
  QPoint top = PlaceOf({30, 20, 20});
  QTest::mouseMove(canvas, top);
  QTest::mouseClick(canvas, Qt::LeftButton, {}, top);
  Settle();
  EXPECT_NE(Read("selection"), "") << "a click in the viewer";
  QTest::mouseClick(canvas, Qt::LeftButton, {}, {3, 3});
  Settle();
  EXPECT_EQ(Read("selection"), "");
  ASSERT_TRUE(tree->topLevelItem(0));
  QTest::mouseClick(tree->viewport(), Qt::LeftButton, {}, tree->visualItemRect(tree->topLevelItem(0)).center());
  Settle();
  EXPECT_EQ(Read("selection"), "Crate") << "a click in the tree";
  EXPECT_TRUE(tree->topLevelItem(0)->isSelected());
  QRect row = tree->visualItemRect(tree->topLevelItem(0));
  ASSERT_GT(tree->viewport()->width(), row.right() + 3);
  Gesticulate(*tree->viewport(), QPoint(row.right() + 3, row.center().y()), qor::Gesture::DoubleClick);
  Settle();
  EXPECT_EQ(Read("selection"), "Crate") << "beside a label lies nothing";

  QTest::mouseClick(canvas, Qt::RightButton, {}, top);
  auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
  ASSERT_TRUE(menu);
  QStringList titles;
  for (QAction* action : menu->actions()) titles << action->text();
  EXPECT_TRUE(titles.contains("Center Graph")) << titles.join(", ").toStdString();
  menu->close();
  QTest::qWait(1);

  QORMathVectorf before = viewer->GetMain3DViewpoint()->GetSightDirection();
  QTest::mousePress(canvas, Qt::RightButton, {}, top);
  QPointF aside = top + QPoint(50, 0);
  QMouseEvent move(QEvent::MouseMove, aside, canvas->mapToGlobal(aside), Qt::NoButton, Qt::RightButton, {});
  QApplication::sendEvent(canvas, &move);
  QTest::mouseRelease(canvas, Qt::RightButton, {}, aside.toPoint());
  EXPECT_FALSE(QApplication::activePopupWidget());
  EXPECT_LT(before * viewer->GetMain3DViewpoint()->GetSightDirection(), 0.95) << "the view turned";

  QTest::mousePress(canvas, Qt::LeftButton, Qt::ShiftModifier, {0, canvas->height() - 1});
  QTest::mouseMove(canvas, {9, canvas->height() - 10});
  EXPECT_EQ(viewer->GetTrap(), (std::array{0.f, 0.f, 9.f, 9.f})) << "the lowest row is the first";
  QTest::mouseRelease(canvas, Qt::LeftButton, Qt::ShiftModifier, {9, canvas->height() - 10});

  QTest::mousePress(canvas, Qt::LeftButton, Qt::ShiftModifier, {0, canvas->height() - 1});
  QTest::mouseMove(canvas, {9, canvas->height() - 10});
  QMouseEvent back(QEvent::MouseMove, aside, canvas->mapToGlobal(aside), Qt::NoButton, Qt::NoButton, {});
  QApplication::sendEvent(canvas, &back);
  EXPECT_EQ(viewer->GetTrap(), (std::array<float, 4>{})) << "the button came up over another program";
  QTest::mouseRelease(canvas, Qt::LeftButton, {}, aside.toPoint());
}

// Dragged out of the tree, over the viewer, and dropped there.
TEST_F(WindowTest, ObjectsAreDraggedFromTheTreeIntoTheViewer) {
  static std::string told;

  struct Source : QORCCPDropSource {
    int StartDrag() override {
      told += "start ";
      return 1;
    }

    void EndDrop(unsigned effect) override { told += "end " + std::to_string(effect); }
  };

  struct Target : QORCCPDropTarget {
    void DragOverRep(QORCommand*, unsigned, QORPathElement* path, unsigned, unsigned&) override {
      told += path ? "over " : "nothing ";
    }

    void DropOverRep(QORCommand* on, unsigned keys, QORPathElement*, unsigned, unsigned&) override {
      told += "drop on " + on->GetName().Characters() + " " + std::to_string(keys) + " ";
    }
  };

  OpenCrate();
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  editor->SetDropSource(qor::Take(new Source));
  editor->SetDropTarget(qor::Take(new Target));
  QPoint from = tree->visualItemRect(tree->topLevelItem(0)).center(), to = PlaceOf({30, 20, 20});
  auto move = [&](QPoint global) {
    QMouseEvent event(QEvent::MouseMove, tree->viewport()->mapFromGlobal(global), global, Qt::NoButton, Qt::LeftButton,
                      {});
    QApplication::sendEvent(tree->viewport(), &event);
  };
  QTest::mousePress(tree->viewport(), Qt::LeftButton, {}, from);
  move(tree->viewport()->mapToGlobal(from + QPoint(20, 0)));
  move(canvas->mapToGlobal(QPoint(3, 3)));
  move(canvas->mapToGlobal(to));
  QTest::mouseRelease(tree->viewport(), Qt::LeftButton, {}, tree->viewport()->mapFromGlobal(canvas->mapToGlobal(to)));
  EXPECT_EQ(told, "start over nothing over over drop on viewer 0 end 2");

  told.clear();
  QTest::mousePress(tree->viewport(), Qt::LeftButton, {}, from);
  QTest::keyClick(tree, Qt::Key_Escape);
  move(canvas->mapToGlobal(to));
  QTest::mouseRelease(tree->viewport(), Qt::LeftButton, {}, tree->viewport()->mapFromGlobal(canvas->mapToGlobal(to)));
  EXPECT_EQ(told, "") << "given up before the mouse went far enough";
}

// Between press and drag somebody turns the wheel. At the border the tree scrolls by itself.
TEST_F(WindowTest, ALongTreeScrollsUnderWhatIsDragged) {
  struct Source : QORCCPDropSource {
    int StartDrag() override { return 1; }
  };

  OpenCrate();
  QORFrmEditor::GetCurrentEditor()->SetDropSource(qor::Take(new Source));
  for (int i = 0; i < 9; ++i)  // which cannot be dragged
    QORNavigBox::GetCurrentNavigBox()->GetContainer()->AddRoot(qor::Take(new QORPathElement));
  QWidget& rows = *tree->viewport();
  tree->setFixedHeight(2 * tree->visualItemRect(tree->topLevelItem(0)).height());
  Settle();
  QScrollBar& bar = *tree->verticalScrollBar();
  ASSERT_GT(bar.maximum(), 0);
  QPoint at = tree->visualItemRect(tree->topLevelItem(0)).center(), border(at.x() + 20, rows.height() - 1);
  QTest::mousePress(&rows, Qt::LeftButton, {}, at);
  bar.setValue(1);
  QMouseEvent move(QEvent::MouseMove, border, rows.mapToGlobal(border), Qt::NoButton, Qt::LeftButton, {});
  QApplication::sendEvent(&rows, &move);
  EXPECT_EQ(Read("selection"), "Crate");
  EXPECT_TRUE(QTest::qWaitFor([&] { return bar.value() == bar.maximum(); }));
  QTest::mouseRelease(&rows, Qt::LeftButton, {}, border);
  bar.setValue(0);
  QTest::qWait(100);
  EXPECT_EQ(bar.value(), 0) << "it stops with the drag";
}

TEST_F(WindowTest, TheTreeScrollsOnlyWhenItIsAskedTo) {
  OpenCrate();
  QORNavigBox& box = *QORNavigBox::GetCurrentNavigBox();
  for (int i = 0; i < 9; ++i) box.GetContainer()->AddRoot(qor::Take(new QORPathElement));
  tree->setFixedHeight(2 * tree->visualItemRect(tree->topLevelItem(0)).height());
  Settle();
  QScrollBar& bar = *tree->verticalScrollBar();
  bar.setValue(bar.maximum());
  Play("start CenterGraph");
  Settle();
  EXPECT_EQ(bar.value(), 0);
  bar.setValue(bar.maximum());
  box.Repaint();
  Settle();
  EXPECT_EQ(bar.value(), bar.maximum()) << "people look elsewhere by now";
}

TEST_F(WindowTest, EachWindowHasItsPage) {
  OpenCrate();
  auto* layout = QORFrmLayout::GetCurrentLayout();
  QORFrmWindow* first = layout->GetCurrentWindow();
  Play("new TestCrate");
  QCoreApplication::processEvents();
  auto* pages = TheDesk().GetMainWindow()->findChild<QTabWidget*>();
  ASSERT_EQ(pages->count(), 2);
  EXPECT_EQ(pages->currentIndex(), 1);
  QORApplicationFrame::GetFrame()->SetMessage("Told in the second window");
  QTest::mouseClick(pages->tabBar(), Qt::LeftButton, {}, pages->tabBar()->tabRect(0).center());
  EXPECT_EQ(layout->GetCurrentWindow(), first);
  EXPECT_EQ(QORApplicationFrame::GetFrame()->GetMessage(), "");
  Play("close");
  QTest::qWait(1);
  EXPECT_EQ(pages->count(), 1);
  EXPECT_NE(layout->GetCurrentWindow(), first);
}

// One that the mouse merely passes stays behind. Escape leads back to where the drag began, as does a drop on nothing.
TEST_F(WindowTest, WhatIsDraggedRestsOnATabToRaiseItsPage) {
  struct Source : QORCCPDropSource {
    int StartDrag() override { return 1; }
  };

  OpenCrate();
  Play("new TestCrate");
  Settle();
  auto* pages = TheDesk().GetMainWindow()->findChild<QTabWidget*>();
  pages->setCurrentIndex(0);
  QORFrmEditor::GetCurrentEditor()->SetDropSource(qor::Take(new Source));
  QWidget& rows = *tree->viewport();
  auto move = [&](QPoint at) {
    QMouseEvent event(QEvent::MouseMove, at, rows.mapToGlobal(at), Qt::NoButton, Qt::LeftButton, {});
    QApplication::sendEvent(&rows, &event);
  };
  QPoint from = tree->visualItemRect(tree->topLevelItem(0)).center(), aside = from + QPoint(20, 0);
  QPoint tab = rows.mapFromGlobal(pages->tabBar()->mapToGlobal(pages->tabBar()->tabRect(1).center()));
  QTest::mousePress(&rows, Qt::LeftButton, {}, from);
  for (QPoint at : {aside, tab, aside}) move(at);
  QTest::qWait(700);
  EXPECT_EQ(pages->currentIndex(), 0);
  move(tab);
  EXPECT_TRUE(QTest::qWaitFor([&] { return pages->currentIndex() == 1; }));
  QTest::keyClick(TheDesk().GetMainWindow(), Qt::Key_Escape);
  EXPECT_EQ(pages->currentIndex(), 0);
  QTest::mouseRelease(&rows, Qt::LeftButton, {}, aside);

  QTest::mousePress(&rows, Qt::LeftButton, {}, from);
  for (QPoint at : {aside, tab}) move(at);
  EXPECT_TRUE(QTest::qWaitFor([&] { return pages->currentIndex() == 1; }));
  QTest::mouseRelease(&rows, Qt::LeftButton, {}, tab);
  EXPECT_EQ(pages->currentIndex(), 0);
}

TEST_F(WindowTest, PicturesOfTheScreenStandUpright) {
  OpenCrate();
  Play("start StretchCrate\nview top\nclick 50 20 20");
  Settle();
  qor::Screen* screen = qor::GetScreen();
  QPoint corner = canvas->mapToGlobal(QPoint());
  qor::ScreenRectangle area{corner.x(), corner.y(), corner.x() + canvas->width(), corner.y() + canvas->height()};
  std::unique_ptr<QORPixelImage> grabbed(screen->Grab(area));
  const QORPixelImage& drawn = viewer->GetImage();
  ASSERT_EQ(grabbed->GetWidth(), drawn.GetWidth());
  QPoint top = PlaceOf({30, 20, 20});
  for (int y : {5, drawn.GetHeight() - 1 - top.y()})
    for (int i = 0; i < 3; ++i) EXPECT_EQ(grabbed->GetPixel(top.x(), y)[i], drawn.GetPixel(top.x(), y)[i]) << y;
  auto rectangle = screen->GetRectangle(screen->GetWindowAt(corner.x(), corner.y()));
  int x, y;
  std::unique_ptr<QORPixelImage> cursor(screen->GrabCursor(x, y));
  ASSERT_TRUE(cursor);
  EXPECT_EQ(cursor->GetPixel(1, cursor->GetHeight() - 5)[3], 255) << "the arrow points up";
  screen->CaptureMouse();
  QTimer::singleShot(1, [] { QTest::mouseClick(QWidget::mouseGrabber(), Qt::RightButton, {}, {7, 9}); });
  for (auto kind : {qor::ScreenMouse::RightDown, qor::ScreenMouse::RightUp}) {  // both come before the second wait
    qor::ScreenMouse mouse = screen->WaitForMouse();
    EXPECT_EQ(mouse.kind, kind);
    EXPECT_EQ(std::pair(mouse.x, mouse.y), std::pair(7, 9));
  }
  screen->ReleaseMouse();
  EXPECT_FALSE(QWidget::mouseGrabber());
  EXPECT_EQ(rectangle.right - rectangle.left, TheDesk().GetMainWindow()->frameGeometry().width());
}

TEST_F(WindowTest, FilesAreChosen) {
  Ear ear;
  auto* file = new QORDlgFile(window, "Files");
  ear.To(file);
  file->SetDirectory(testing::TempDir().c_str());
  file->AddFilter("Movies", "*.avi");
  file->AddFilter("All Files (*.*)", "*.*");
  file->SetFilterPattern("*.*");
  file->Present(1);
  auto& dialog = static_cast<QFileDialog&>(OnScreen(*file));
  EXPECT_EQ(dialog.nameFilters(), QStringList({"Movies (*.avi)", "All Files (*)"}));
  EXPECT_EQ(dialog.selectedNameFilter(), "All Files (*)") << "whose names may have no dot";
  auto* name = dialog.findChild<QLineEdit*>("fileNameEdit");
  std::ofstream(testing::TempDir() + "take1.avi.txt") << "x";
  QWidget* fitting = name->completer()->popup();
  for (int i = 0; i < 200 && !fitting->isVisible(); ++i) {  // until the folder was read
    name->clear();
    QTest::keyClicks(name, "take1.avi");
    QTest::qWait(10);
  }
  EXPECT_TRUE(fitting->isVisible());
  QTest::keyClick(fitting, Qt::Key_Return);
  EXPECT_FALSE(fitting->isVisible());
  EXPECT_EQ(file->GetSelection(), (testing::TempDir() + "take1.avi").c_str());
  EXPECT_EQ(ear.Read(), "Files:OK");
  EXPECT_TRUE(dialog.isVisible()) << "its command hides it";
  dialog.close();
  EXPECT_EQ(ear.Read(), "Files:Cancel");
}

// A person types it for a file in the folder that is shown. The toolkit selects that too, for some names such as this.
TEST_F(WindowTest, AWholePathMeansTheFileAlone) {
  TheDesk();
  const std::string folder = testing::TempDir() + "t";
  std::filesystem::create_directory(folder);
  for (const char* name : {"/1", "/2", "/3"}) std::ofstream(folder + name) << "x";
  QFileDialog dialog;
  dialog.setOption(QFileDialog::DontUseNativeDialog);
  qor::MendFileDialog(dialog);
  dialog.setDirectory(folder.c_str());
  dialog.show();
  auto* files = dialog.findChild<QAbstractItemView*>("treeView");
  for (int i = 0; i < 200 && files->model()->rowCount(files->rootIndex()) < 3; ++i) QTest::qWait(10);
  QTest::keyClicks(dialog.findChild<QLineEdit*>("fileNameEdit"), (folder + "/2").c_str());
  EXPECT_EQ(dialog.selectedFiles().join(" ").toStdString(), folder + "/2");
}

TEST_F(WindowTest, FilesAreLookedForWherePeopleWork) {
  TheDesk();
  const std::string folder = testing::TempDir() + "work", parts = folder + "/parts";
  std::filesystem::create_directories(parts);
  std::ofstream(parts + "/Bolt") << "x";
  Play("new TestCrate " + folder + "/Crate");
  QFileDialog().setDirectory("/");  // somebody else's, which the toolkit remembers for all
  std::string shown;
  QTimer person;
  QObject::connect(&person, &QTimer::timeout, [&] {
    auto* box = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
    if (!box) return;
    shown = box->directory().path().toStdString();
    box->setDirectory(parts.c_str());
    box->findChild<QLineEdit*>("fileNameEdit")->setText("Bolt");  // selectFile leaves it when it has the keyboard
    static_cast<QDialog*>(box)->accept();
  });
  person.start(5);
  const std::pair<qor::BoxChoice::Kind, std::string> asked[] = {
      {qor::BoxChoice::FileToOpen, folder},
      {qor::BoxChoice::FileToOpen, parts},  // the next one of several
      {qor::BoxChoice::FileToSave, folder}};
  for (auto& [kind, expected] : asked) {
    qor::BoxChoice files{{"*"}, 0, kind};
    TheDesk().Ask(nullptr, "", "Files", &files);
    EXPECT_EQ(shown, expected);
  }
}

TEST_F(WindowTest, APersonChoosesTheCompressor) {
  Ear key;
  TheDesk();
  QTimer person;
  std::vector<std::uint32_t> handlers;
  QObject::connect(&person, &QTimer::timeout, [&] {
    auto* box = qobject_cast<QInputDialog*>(QApplication::activeModalWidget());
    if (!box) return;
    EXPECT_EQ(box->windowTitle(), "Which?");
    box->setTextValue("Motion JPEG");
    handlers.empty() ? box->reject() : box->accept();
  });
  person.start(5);
  QORApplication::MainApplication()->AddTimeOut(30, &key, nullptr, [&](QORCommand*, int, void*) {
    for (int result : {qor::MovieCancelled, qor::MovieDone}) {
      qor::CompressorVariables variables;
      EXPECT_EQ(ICCompressorChoose(window, 0, nullptr, nullptr, &variables, "Which?"), result);
      handlers.push_back(variables.handler);
    }
    QORApplication::MainApplication()->Quit();
  });
  TheDesk().Run();
  EXPECT_EQ(handlers, std::vector({0u, qor::FourCC("MJPG")}));
}

// Who asks something in a box may have switched off the panel below for that time.
TEST_F(WindowTest, ABoxAboveAnInsensitivePanelCanBeAnswered) {
  Ear key;
  TheDesk();
  auto* panel = new QORDlgDialog(window, "Panel");
  panel->Present(1);
  Settle();
  QTimer person;
  int looks = 0;
  QObject::connect(&person, &QTimer::timeout, [&] {
    auto* box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget());
    if (!box) return;
    TheDesk().Refresh();
    ++looks;
    EXPECT_TRUE(box->isEnabled());
    box->accept();
  });
  person.start(5);
  QORApplication::MainApplication()->AddTimeOut(30, &key, nullptr, [&](QORCommand*, int, void*) {
    panel->SetSensitivity(QORDialog::Insensitive);
    QORDlgNotify(panel, "Box", QORDlgNotify::Warning).DisplayBlocked("Nothing there", "Warning");
    QORApplication::MainApplication()->Quit();
  });
  TheDesk().Run();
  EXPECT_EQ(looks, 1);
}

// Time-outs, boxes and watched descriptors, until the main window closes.
TEST_F(WindowTest, TheLoopServesAllWhoWait) {
  int ends[2];
  ASSERT_EQ(pipe(ends), 0);
  std::string told;
  Ear key;
  TheDesk();
  QTimer person;
  QObject::connect(&person, &QTimer::timeout, [&] {
    if (auto* box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget())) {
      told += box->text().toStdString() + " ";
      QTest::mouseClick(box->button(QMessageBox::No), Qt::LeftButton);
    }
  });
  person.start(5);
  QORApplication::MainApplication()->AddTimeOut(30, &key, nullptr, [&](QORCommand*, int, void*) {
    QORDlgNotify box(window, "Box", QORDlgNotify::Question | QORDlgNotify::YesNo);
    told += std::to_string(box.DisplayBlocked("Go on?", "Question")) + " ";
    EXPECT_EQ(write(ends[1], "x", 1), 1);
  });
  qor::Watch(ends[0], [&] {
    told += "data";
    qor::Unwatch(ends[0]);
    QORApplication::MainApplication()->Quit();
  });
  EXPECT_EQ(TheDesk().Run(), 0);
  // A program may show its windows again.
  QORApplication::MainApplication()->AddTimeOut(30, &key, nullptr, [&](QORCommand*, int, void*) {
    told += " again";
    QORApplication::MainApplication()->Quit();
  });
  EXPECT_EQ(TheDesk().Run(), 0);
  EXPECT_EQ(told, "Go on? 2 data again");
  for (int end : ends) close(end);
}
