#pragma once
// What an editor does while the user drags something over it. Effects are bits of QORDropEffect.
#include "commands/clipboard/QORCCPDropSource.h"

class QORCommand;

class QORCCPDropTarget : public qor::Object {
  QOR_CLASS(QORCCPDropTarget, QORBaseUnknown)

  struct Point {
    int x = 0, y = 0;
  };

  explicit QORCCPDropTarget(QORFrmEditor* editor = nullptr) : editor(editor) {}

  // Over a dialog object: its plain surface.
  virtual void DragEnter(QORCommand* target, unsigned keys, const Point&, unsigned allowed, unsigned& effect);
  virtual void DragOver(QORCommand* target, unsigned keys, const Point&, unsigned allowed, unsigned& effect);
  virtual void Drop(QORCommand* target, unsigned keys, const Point&, unsigned allowed, unsigned& effect);
  virtual void DragLeave(QORCommand* target);
  // Over something shown in it; the path may be null.
  virtual void DragOverRep(QORCommand* target, unsigned keys, QORPathElement*, unsigned allowed, unsigned& effect);
  virtual void DropOverRep(QORCommand* target, unsigned keys, QORPathElement*, unsigned allowed, unsigned& effect);

  virtual void Initialize() {}

  void Serve(QORFrmEditor* one) { editor = one; }

  bool IsOf(const QORFrmEditor* one) const { return editor == one; }

 protected:
  QORFrmEditor* editor;
};
QOR_DECLARE(QORCCPDropTarget)
