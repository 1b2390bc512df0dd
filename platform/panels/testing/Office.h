#pragma once
// A program with a main window and, where a test wants one, a document whose part has parameters. Scripts play the
// user.
#include <gtest/gtest.h>

#include <memory>
#include <sstream>

#include "commands/frame/QORFrmEditor.h"
#include "commands/scenarios/driver.h"
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORIParmPublisher.h"
#include "panels/QORDlgDialog.h"

struct Office : testing::Test {
  Office();
  ~Office() override;

  void Play(const std::string& script);   // a failure of the test tells the log
  int Try(const std::string& line);       // 0 when it was refused
  std::string Read(const char* subject);  // what "show" answers

  void Open();  // a new document
  QORISpecObject_var Part();
  QORICkeParm_var Publish(const QORICkeParm_var& parameter);

  QORICkeParmFactory_var Factory() { return Part()->GetFeatContainer(); }

  std::ostringstream log;
  std::unique_ptr<qor::Driver> driver;
  QORDialog* window;  // parent of panels
};

// Writes down what widgets tell, as "name:event".
struct Ear : QORCommand {
  void To(QORDialog* widget) { AddAnalyseNotificationCB(widget, nullptr, &Ear::Hear); }

  void Hear(QORCommand* from, QORNotification* notification, void*);

  std::string Read() { return std::exchange(heard, {}); }

  std::string heard;
};
