#pragma once
// The window on a product. Beside the model it shows what was added to the view, and has a controller for the markers
// that are drawn over its cameras.
#include "TagCore/plane/QORMarkerController.h"
#include "commands/frame/QORFrmWindow.h"
#include "scene/QORIVMKElemWindow.h"

class QORVMKWindow : public qor::Answers<QORFrmGraphAnd3DWindow, QORIVMKElemWindow> {
  QOR_CLASS(QORVMKWindow, QORFrmGraphAnd3DWindow)
  static constexpr bool CreatedByName = false;
  QORVMKWindow(QORBaseUnknown* shown, QORFrmEditor* editor);
  ~QORVMKWindow() override;

  QORFrmWindow* DuplicateWindow() override;
  void DeleteWindow() override;
  void AddCommand() override;

  QORBaseUnknown_var GiveRootElement() override;  // of all windows on the document: the view model

 private:
  void ShowView(const QORBaseUnknown_var& viewModel);
  void OnUndo(const char*, void*, QORNotification*, void*, long);
  void OnSelection(const char*, void*, QORNotification*, void*, long);

  qor::Var<QORMarkerController> controller;  // from the moment the window is seen
};
