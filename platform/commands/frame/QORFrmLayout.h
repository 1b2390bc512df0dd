#pragma once
// The windows on the desk of the frame; publishes the events of windows, viewers, editors and cameras.
#include <vector>

#include "commands/frame/QORFrmWindow.h"

class QORFrmLayout : public QOREventSubscriber {
  QOR_CLASS(QORFrmLayout, QOREventSubscriber)
  static constexpr bool CreatedByName = false;

  QORFrmLayout();  // becomes the current layout
  ~QORFrmLayout() override;
  static QORFrmLayout* GetCurrentLayout();  // null in batch use

  QORFrmWindow* GetCurrentWindow() const { return current; }

  void SetCurrentWindow(QORFrmWindow*);  // its editor becomes the current one
  // Windows of the editor, of all editors for null, in the order they were taken in.
  std::vector<QORFrmWindow*> GetWindows(const QORFrmEditor* = nullptr) const;

  const std::vector<QORFrmWindow*>& GetVisited() const { return visited; }  // first the one where people were last

  void AddWindow(QORFrmWindow*);  // a new one, which becomes current
  void RemoveWindow(QORFrmWindow*);

  QORCallbackManager* GetCallbackManager() { return GetDefaultCallbackManager(this); }

 private:
  std::vector<QORFrmWindow*> windows, visited;
  QORFrmWindow* current = nullptr;
};
