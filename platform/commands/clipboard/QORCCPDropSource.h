#pragma once
// What an editor does while the user drags something out of it.
#include "commands/clipboard/QORCCP_Actor.h"

// Effects of a drop, as bits.
enum QORDropEffect : unsigned { QORDropNone = 0, QORDropCopy = 1, QORDropMove = 2, QORDropLink = 4 };

// Keys held meanwhile, as bits.
enum QORDropKey : unsigned { QORDropShiftKey = 4, QORDropControlKey = 8 };

class QORCCPDropSource : public qor::Object {
  QOR_CLASS(QORCCPDropSource, QORBaseUnknown)

  explicit QORCCPDropSource(QORFrmEditor* editor = nullptr) : editor(editor) {}

  ~QORCCPDropSource() override;

  // For the user, when it is no use to begin; empty otherwise.
  virtual QORUnicodeString WhyNotDragged() const { return {}; }

  virtual int StartDrag();                // copies the selection into the drag; 0 when nothing can be dragged
  virtual void EndDrop(unsigned effect);  // a move cuts what was dragged
  virtual void CancelDrag();

  virtual int IsDragged() { return actor != nullptr; }

  // Where a drop on what people point at belongs, if that is elsewhere; else null. Only the drop itself makes that
  // place.
  virtual QORPathElement_var FindHome(const QORPathElement& /*pointed*/, bool /*isDropped*/) const { return nullptr; }

  int Holds(const QORPathElement& path) const;      // the path leads to something dragged, or into it
  int Holds(const GUID& interfaceId) const;         // something dragged answers it
  int MayMove(const QORPathElement& target) const;  // else the user was told why it has to stay
  QORUnicodeString ListNames() const;               // of what is dragged

  bool IsOf(const QORFrmEditor* one) const { return editor == one; }

 protected:
  QORFrmEditor* editor;
  QORCCP_Actor* actor = nullptr;  // while a drag is under way

 private:
  std::unique_ptr<qor::CopyTrail> trail;  // from then on
};
QOR_DECLARE(QORCCPDropSource)
