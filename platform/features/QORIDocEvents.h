#pragma once
// The names of a document's events; the document publishes them.
#include "system/events.h"
#include "system/lists.h"

class QORIDocEvents : public QORBaseUnknown {
  QOR_INTERFACE(QORIDocEvents, QORBaseUnknown, "e9ff215d-3674-5804-9a77-9ea8699387e6", "QORObjectModelerBase")
  virtual const char* GetCutDeleteEvent() = 0;
  virtual const char* GetPasteEvent() = 0;
  virtual const char* GetEditLinksEvent() = 0;
  virtual const char* GetStateChangeEvent() = 0;
  virtual const char* GetAfterUndoRedoEvent() = 0;
  virtual const char* GetBeforeUndoRedoEvent() = 0;
};
QOR_HANDLE(QORIDocEvents)

// Comes with the events of undo, redo, cut, delete and paste: the features touched, each once.
class QORSpecNotification : public QORNotification {
  QOR_CLASS(QORSpecNotification, QORNotification)
  static constexpr bool CreatedByName = false;

  // How pasted objects came here.
  enum Transfer { Moved, Copied, Linked, CutCopyPaste };

  explicit QORSpecNotification(QORListValQORBaseUnknown_var path, Transfer transfer = CutCopyPaste)
      : path(std::move(path)), transfer(transfer) {}

  const QORListValQORBaseUnknown_var& GivePath() const { return path; }

  Transfer GetTransfer() const { return transfer; }

 private:
  QORListValQORBaseUnknown_var path;
  Transfer transfer;
};

namespace qor {
inline QORListValQORBaseUnknown_var TouchedBy(const QORNotification* notification) {
  auto* event = dynamic_cast<const QORSpecNotification*>(notification);
  return event ? event->GivePath() : QORListValQORBaseUnknown_var();
}
}  // namespace qor
