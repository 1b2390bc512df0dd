// What a person sees and does, on the platform that draws without a screen.
#include <gtest/gtest.h>

#include <QAction>
#include <QMainWindow>
#include <QTest>
#include <fstream>

#include "window/tests/Hands.h"

#include "commands/driver.h"
#include "panels/QORDlgDialog.h"
#include "scene/QORViewer.h"

TEST(WindowTest, Picture) {
  std::ostringstream log;
  qor::Driver driver(log);
  for (const char* line : {"new TestCrate", "start StretchCrate", "pick through 50 20 100 0 0 -1"}) driver.Do(line);
  TheDesk().GetMainWindow()->show();
  Settle();
  Settle();
  auto* dialog = QORDialog::FindAnywhere("Crate");
  QWidget& panel = OnScreen(*dialog);
  TheDesk().GetMainWindow()->grab().save("/tmp/window/main.png");
  panel.grab().save("/tmp/window/panel.png");
  std::cerr << log.str();
}
