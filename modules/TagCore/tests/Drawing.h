#pragma once
// A product that is being edited, with a camera to draw on and a controller over its viewer.
#include <gtest/gtest.h>

#include <sstream>

#include "TagCore/interfaces/QORIPersistent2DMarker.h"
#include "TagCore/interfaces/QORIPersistent3DMarker.h"
#include "TagCore/plane/QORMarkerController.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "features/QORISpecObject.h"
#include "scene/QORIPersistentCamera.h"

struct Drawing : testing::Test {
  Drawing();
  ~Drawing() override;

  void Play(const std::string& lines);

  static QORDocument_var Document() { return QORFrmEditor::GetCurrentEditor()->GetDocument(); }

  static QORViewer& Viewer() { return *QORViewer::GetCurrentViewer(); }

  static std::vector<unsigned char> Picture();

  static void Input(const std::function<void()>& work) { qor::Turn::Get().Input(work); }

  QORICamera_var AddCamera(const char* name);      // as the view is now
  static void Look(const QORICamera_var& camera);  // activates it
  void Draw(QOR2DMarkerType type, const QORRawColldouble& positions, const char* text = "");

  std::string Read(const QORICamera_var& camera);  // what was drawn on it

  std::ostringstream log;
  qor::Driver driver{log};
  qor::Var<QORMarkerController> controller;
};
