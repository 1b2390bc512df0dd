#pragma once
// The window in which a library of materials is edited.
#include <array>

#include "commands/frame/QORFrmWindow.h"
#include "commands/selection/QORCSO.h"
#include "knowledge/outside/QORILibraryFeature.h"

class QORMatLibraryFrame;

class QORMatLibraryWindow : public QORFrmWindow {
  QOR_CLASS(QORMatLibraryWindow, QORFrmWindow)
  static constexpr bool CreatedByName = false;

  QORMatLibraryWindow(const QORUnicodeString& name, QORFrmEditor* editor);
  ~QORMatLibraryWindow() override;

  QORFrmWindow* DuplicateWindow() override;
  void DeleteWindow() override;
  void AddCommand() override;
  void RemoveCommand() override;
  void CleanUp() override;

 private:
  void ModelModifiedCB(const char*, void*, QORNotification*, void*, long);

  std::array<QORFrmWindowCommand, 2> commands;  // of the menu "Insert"
  QORCSO_var cso;
  QORMatLibraryFrame* frame = nullptr;
  QORILibraryFeature_var root;
};
