#include "commands/frame/QORFrmWindow.h"

#include <algorithm>
#include <filesystem>

#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/documents.h"
#include "commands/headers/QORCommandHeader.h"
#include "features/documents/QORDocument.h"

QOR_REGISTER(QORFrmWindow, Implementation, "ApplicationFrame")
QOR_REGISTER(QORFrmGraphAnd3DWindow, Implementation, "ApplicationFrame")
QOR_REGISTER(QORFrmLayout, Implementation, "ApplicationFrame")

QORFrmWindow::Makers& QORFrmWindow::GetMakers() {
  static Makers makers;
  return makers;
}

QORFrmWindow::QORFrmWindow(const QORString& name, QORFrmEditor* editor) : QORCommand(nullptr, name), editor(editor) {}

QORFrmWindow::~QORFrmWindow() {
  if (auto* layout = QORFrmLayout::GetCurrentLayout()) layout->RemoveWindow(this);
}

QORUnicodeString QORFrmWindow::GetTitle() const {
  QORDocument* document = editor ? editor->GetDocument() : nullptr;
  QORUnicodeString name = baseName.IsEmpty() && document ? document->GetDisplayName() : baseName;
  std::filesystem::path file = name.IsEmpty() ? GetName().Characters() : name.ToUtf8();
  bool own = file.extension().string().starts_with(".QOR");  // which the user knows without being told
  std::string title = (own ? file.stem() : file.filename()).string();
  auto windows = editor ? editor->GetWindows() : std::vector<QORFrmWindow*>();
  if (windows.size() > 1)
    title += ":" + std::to_string(std::find(windows.begin(), windows.end(), this) - windows.begin() + 1);
  return title + (document && document->HasChanges() ? " *" : "");
}

template <class T>
static T* Made(T*& part, T* (*make)(QORFrmWindow*), QORFrmWindow* window) {
  if (!part && make) part = make(window);
  return part;
}

QORDialog* QORFrmWindow::GetViewerFrame() { return Made(frame, GetMakers().frame, this); }

QORViewer* QORFrmWindow::GetViewer() { return ShowsModel() ? Made(viewer, GetMakers().viewer, this) : viewer; }

QORNavigBox* QORFrmWindow::GetNavigBox() { return ShowsModel() ? Made(tree, GetMakers().tree, this) : nullptr; }

void QORFrmWindow::SetViewer(QORViewer* given) {
  if (std::exchange(viewer, given) == given) return;
  auto* layout = QORFrmLayout::GetCurrentLayout();
  if (given && layout) layout->GetCallbackManager()->DispatchCallbacks(VIEWER_ACTIVATED, nullptr, qor::Unknown(this));
}

void QORFrmWindow::SetViewerSelectable(QORViewer* given) {
  if (std::find(selectable.begin(), selectable.end(), given) == selectable.end()) selectable.push_back(given);
  SetViewer(given);
}

void QORFrmWindow::UnsetViewerSelectable(QORViewer* given) { std::erase(selectable, given); }

QORFrmWindow* QORFrmWindow::DuplicateWindow() {
  auto* copy = new QORFrmWindow(GetName(), editor);
  copy->SetBaseName(baseName);
  return copy;
}

void QORFrmWindow::DeleteWindow() {
  if (auto* layout = QORFrmLayout::GetCurrentLayout()) layout->RemoveWindow(this);
  RequestDelayedDestruction();
}

int QORFrmWindow::ExecuteCommand(const QORString& identifier) {
  auto* header = QORCommandHeader::GetHeaderFromList(identifier);
  return header && header->StartCommand() != nullptr;
}

QORFrmGraphAnd3DWindow::QORFrmGraphAnd3DWindow(const QORString& name, QORBaseUnknown* shown, QORFrmEditor* editor, int,
                                               int, int)
    : QORFrmWindow(name, editor), shown(shown) {}

QORFrmWindow* QORFrmGraphAnd3DWindow::DuplicateWindow() {
  auto* copy = new QORFrmGraphAnd3DWindow(GetName(), shown, GetEditor());
  copy->SetBaseName(GetBaseName());
  return copy;
}

static QORFrmLayout* currentLayout = nullptr;

QORFrmLayout::QORFrmLayout() { currentLayout = this; }

QORFrmLayout::~QORFrmLayout() {
  if (currentLayout == this) currentLayout = nullptr;
}

QORFrmLayout* QORFrmLayout::GetCurrentLayout() { return currentLayout; }

std::vector<QORFrmWindow*> QORFrmLayout::GetWindows(const QORFrmEditor* editor) const {
  std::vector<QORFrmWindow*> found;
  std::copy_if(windows.begin(), windows.end(), std::back_inserter(found),
               [&](auto* window) { return !editor || window->GetEditor() == editor; });
  return found;
}

void QORFrmLayout::AddWindow(QORFrmWindow* window) {
  if (!window || std::find(windows.begin(), windows.end(), window) != windows.end()) return;
  windows.push_back(window);
  SetCurrentWindow(window);
}

void QORFrmLayout::RemoveWindow(QORFrmWindow* window) {
  if (!std::erase(windows, window)) return;
  std::erase(visited, window);
  GetCallbackManager()->DispatchCallbacks(QORFrmWindow::WINDOW_CLOSED, nullptr, qor::Unknown(window));
  if (current == window) SetCurrentWindow(windows.empty() ? nullptr : windows.back());
}

void QORFrmLayout::SetCurrentWindow(QORFrmWindow* window) {
  if (window == current) return;
  if (current) {
    current->RemoveCommand();
    GetCallbackManager()->DispatchCallbacks(QORFrmWindow::WINDOW_DEACTIVATED, nullptr, qor::Unknown(current));
  }
  current = window;
  if (!current) return;
  std::erase(visited, current);
  visited.insert(visited.begin(), current);
  current->AddCommand();
  if (current->GetEditor()) current->GetEditor()->Activate();
  GetCallbackManager()->DispatchCallbacks(QORFrmWindow::WINDOW_ACTIVATED, nullptr, qor::Unknown(current));
  GetCallbackManager()->DispatchCallbacks(QORFrmWindow::VIEWER_ACTIVATED, nullptr, qor::Unknown(current));
}
