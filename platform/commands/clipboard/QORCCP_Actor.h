#pragma once
// Cuts, copies and pastes what is selected. Each step answers success; they are called in this order.
#include "features/clipboard/QORFormat.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/paths/QORPathElement.h"
#include "system/lists.h"

class QORFrmEditor;

class QORCCP_Actor : public qor::Object {
  QOR_CLASS(QORCCP_Actor, QORBaseUnknown)

  enum { StandardClipboard = 0, DragClipboard = 1 };

  explicit QORCCP_Actor(int clipboard = StandardClipboard, QORFrmEditor* editor = nullptr);  // null: the current one

  int Initialization();
  int ReadCSO(int flag);  // 1 leaves out what lies below another selected object, 0 takes all
  int CanCut();
  int Cut();  // errors of the model leave it
  int CanCopy();
  int Copy();
  // Other objects than those read, in these formats alone.
  int Copy(const QORListValQORBaseUnknown_var& chosen, const QORListPtrQORFormat& formats);
  int CanPaste();

  // A shape can also be pasted as the component that its part is, but only by people who choose the format.
  enum class Choice { None, People };
  // Whether there is something for the place that was read; if not, the user was told.
  bool MayPaste(Choice choice = Choice::None) const;
  // Below the object read from the selection, or in the part of a component. Without selection, the container of the
  // object worked in finds a place. Without a format in the first of those that the clipboard has and the target takes.
  int Paste(QORFormat* format = nullptr);
  QORListPtrQORFormat ListPasteFormats(Choice choice = Choice::People) const;
  int UpgradeCSO();  // takes dead objects out of the selection, also after a failed Cut

  // Below the object that a path leads to. How the content came is told as QORSpecNotification::Transfer.
  int PasteOn(const QORPathElement& target, int transfer, QORFormat* format = nullptr);
  bool CanPasteOn(const QORPathElement& target) const;  // something there takes what was copied

  // Takes the objects away, but only when the trail leads to a copy of each. Who stands on them within their container
  // follows there, or that is an error.
  int FinishMove(const qor::CopyTrail& trail);

  // Whether all that was read can be pasted again where it comes from; if not, the user was told. What is copied alone,
  // and not cut, may still be of use elsewhere.
  bool MayCopy(bool cuts = false);

  // Whether the user may take the objects read away; if not, he was told why. The command "Cut" asks before it acts,
  // and so does a move, with the place that it leads to.
  bool MayCut(const QORPathElement* destination = nullptr) const;
  using CutCheck = bool (*)(const QORListValQORBaseUnknown_var& objects, const QORPathElement* destination);
  static void AddCutCheck(CutCheck);  // entered at load by libraries that know such rights

  const QORListValQORBaseUnknown_var& GetObjects() const { return objects; }  // as selected, mostly paths

  // The first content under that format, one reference for the caller; or null.
  QORBaseUnknown* GetClipboard(QORFormat*);
  void EndServerDrag(unsigned effect);  // the drag is over; its content goes

 private:
  QORPathElement GetTarget() const;
  int PasteInto(const QORPathElement& place, QORListValQORBaseUnknown_var* targets, int transfer, QORFormat* chosen);
  QORPathElement LeadIntoPart(const QORPathElement& target) const;
  QORListPtrQORFormat ListFormatsFor(const QORPathElement& target, Choice choice) const;

  int clipboard;
  QORFrmEditor* editor;
  QORListValQORBaseUnknown_var objects;
};
