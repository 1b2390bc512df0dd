#include "commands/selection/mouse.h"

#include <optional>

#include "commands/clipboard/QORCCPDropTarget.h"
#include "commands/dialogs/QORCommandStack.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmWindow.h"
#include "commands/headers/QORCmdContainer.h"
#include "commands/headers/frame_headers.h"
#include "commands/history/all_or_nothing.h"
#include "commands/history/turn.h"
#include "commands/selection/Collecting.h"
#include "commands/workshops/QORExtIUIActivate.h"
#include "commands/workshops/QORIContextualSubMenu.h"
#include "commands/workshops/QORIUIActivate.h"
#include "features/QORISpecObject.h"
#include "products/QORIUIComponent.h"
#include "system/catalogs.h"
#include "system/errors.h"

namespace qor {
static QORCommand& Mouse() {
  static auto* mouse = new QORCommand(nullptr, "Mouse");
  return *mouse;
}

static Weak<QORCommand> menu;
static std::optional<ContextualMenu> opened;
static MenuMaker makeMenu = nullptr;
static Teller owner;  // of the opened menu; none when the running command was told
static Var<QORCCPDropSource> dragged;
static Pointed taken;  // by the mouse, which began to drag there

template <class N>
static void Tell(const Pointed& at, QORCommand* withMenu = nullptr) {
  Turn::Get().Input([&] {
    auto* notification = new N(at.path, -1);
    notification->SetModifier(at.modifier);
    if (at.placed) notification->SetPoint(at.point, at.sight);
    if constexpr (std::is_same_v<N, QORContext>) notification->SetContextualMenu(withMenu);
    Mouse().SendNotification(nullptr, notification);
  });
}

void MoveMouse(const Pointed& at) { Tell<QORMove>(at); }

void EnterObject(const Pointed& at) { Tell<QORPreactivate>(at); }

// Another window than the current one may belong to another editor.
static QORFrmEditor* EditorOf(QORCommand* widget) {
  for (; widget; widget = widget->GetFather())
    if (auto* window = dynamic_cast<QORFrmWindow*>(widget)) return window->GetEditor();
  return QORFrmEditor::GetCurrentEditor();
}

// A command that waits for no further object does not hear it, and would leave the object lit. Nor does one of another
// document, when a drag has led there.
void LeaveObject(const Pointed& at, QORCommand* widget) {
  Tell<QOREndPreactivate>(at);
  QORFrmEditor* editor = EditorOf(widget);
  if (editor && at.path) editor->GetPSO()->RemoveElement(at.path);
}

static void ForgetMessage() {  // what was told of earlier actions
  if (auto* frame = QORApplicationFrame::GetFrame()) frame->SetMessage("");
}

static long picks = 0;

long CountPicks() { return picks; }

static const QORCommand* clicked;  // that took the last click; compared, never followed

void Click(const Pointed& at) {
  if (at.path) ++picks;
  clicked = CurrentCommands().GetRunning();
  ForgetMessage();
  if (at.path) EnterObject(at);
  Tell<QORActivate>(at);
  if (at.path) LeaveObject(at);
}

// The first click may have been the last that a command waited for. Then the second one means no more than that.
void DoubleClick(const Pointed& at) {
  if (clicked != CurrentCommands().GetRunning()) return;
  Tell<QOREdition>(at);
  Tell<QOREndEdition>(at);
}

void Trap(const std::vector<QORPathElement_var>& paths, int modifier) {
  ++picks;
  Turn::Get().Input([&] {
    auto* several = new QORMultiSel(paths);
    several->SetModifier(modifier);
    Mouse().SendNotification(nullptr, several);
  });
}

void SetContextualMenuMaker(MenuMaker make) { makeMenu = make; }

// A feature speaks for itself, also when it has nothing to add. For a face or an edge the feature speaks that it is of.
static QORIContextualSubMenu_var SubMenuOf(const QORPathElement_var& path) {
  if (!path) return nullptr;
  if (QORISpecObject_var feature = path->GetLeafElement()) return feature;
  return Take(path->SearchObject(QORIContextualSubMenu::ClassName()));
}

std::vector<QORCmdAccess*> OpenContextualMenu(const Pointed& at) {
  ++picks;
  std::vector<QORCmdAccess*> entries;
  auto add = [&](QORCmdAccess* first) {
    for (; first; first = first->GetNext()) entries.push_back(first);
  };
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return entries;
  if (makeMenu) menu = makeMenu();
  Tell<QORContext>(at, menu);
  opened = {entries, menu};
  // Its entries work on what is selected. While a command or panel waits, that may be something else.
  if (at.path &&
      !FindSelected(*editor->GetCSO(), at.path, {QORISpecObject::ClassName(), QORIUIComponent::ClassName()})) {
    TellUser(QORMsgCatalog::BuildMessage("QORCCPEditHeader", "NoMenuNow"));
    return entries;
  }
  // What is only looked at, such as a mesh, offers what every object does.
  static auto& plain = *new QORExtIUIActivate;
  QORIUIActivate_var active = QORBaseUnknown_var(editor->GetUIActiveObject().GetLeafElement());
  if (auto* container = active ? active->GetContextualMenu() : plain.GetContextualMenu()) add(container->GetChild());
  QORIContextualSubMenu_var own = SubMenuOf(at.path);
  if (own) add(own->GetContextualSubMenu());
  opened = {entries, menu};
  return entries;
}

const ContextualMenu* GetContextualMenu() { return opened ? &*opened : nullptr; }

void OpenContextualMenuOf(Teller tell) {
  ++picks;
  if (makeMenu) menu = makeMenu();
  auto* context = new QORContext(nullptr, -1);
  context->SetContextualMenu(menu);
  Turn::Get().Input([&] { tell(context); });
  opened = {{}, menu};
  owner = std::move(tell);
}

void CloseContextualMenu() {
  opened.reset();
  if (menu) menu->RequestDelayedDestruction();  // at the end of this turn
  if (Teller own = std::exchange(owner, nullptr))
    Turn::Get().Input([&] { own(new QOREndContext(nullptr, -1)); });
  else
    Tell<QOREndContext>({});
}

// ---- from press to release

static std::function<void(LetGo)> holder;
static int dragDistance = 10;

static void SetHolder(std::function<void(LetGo)> now) {
  holder = std::move(now);
  CheckHistoryHeaders();
}

void HoldMouse(std::function<void(LetGo)> letGo) {
  LoseMouse(LetGo::PutBack);  // a release never came
  SetHolder(std::move(letGo));
}

void FreeMouse() { SetHolder(nullptr); }

bool IsMouseHeld() { return holder || IsDragging(); }

void LoseMouse(LetGo how) {
  if (IsDragging()) EndDrag(nullptr);
  if (!holder) return;
  std::exchange(holder, nullptr)(how);
  CheckHistoryHeaders();
}

int GetDragDistance() { return dragDistance; }

void SetDragDistance(int pixels) { dragDistance = pixels; }

// ---- drag and drop

// The object that is worked in may have its own, or what holds it: a part that was entered in an assembly lets its
// shapes be dragged, and has frames drawn in its open sketch. It may be worked in elsewhere too, and that window may be
// closed.
template <class End>
static End* FindEnd(QORFrmEditor* editor, End* (QORIUIActivate::*ofObject)(), End* (QORFrmEditor::*ofEditor)() const) {
  if (!editor) return nullptr;
  QORPathElement active = editor->GetUIActiveObject();
  active.InitToLeafElement();
  while (QORBaseUnknown* step = active.NextFatherElement()) {
    QORIUIActivate_var holder = QORBaseUnknown_var(step);
    End* own = holder ? (holder.operator->()->*ofObject)() : nullptr;
    if (own && own->IsOf(editor)) return own;
  }
  return (editor->*ofEditor)();
}

QORPathElement_var FindSelected(const QORCSO& selected, const QORPathElement_var& path,
                                std::initializer_list<const char*> kinds) {
  if (!path || selected.IsMember(path)) return path;
  for (const char* kind : kinds) {
    QORPathElement_var object = Take(path->GetSubPath(kind));
    if (object && selected.IsMember(object)) return object;
  }
  return nullptr;
}

// There dimensions move what is drawn.
static bool IsInOpenSketch(QORFrmEditor& editor, const QORPathElement& path) {
  static constexpr const char* sketch = "QORISketch";
  return Take(editor.GetUIActiveObject().SearchObject(sketch)) && Take(path.GetSubPath(sketch));
}

// Where nothing can be dragged, and nobody tells why, a frame may begin.
bool StartDrag(QORCommand* widget, const Pointed& at) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORCCPDropSource* source = FindEnd(editor, &QORIUIActivate::GetDropSource, &QORFrmEditor::GetDropSource);
  if (!source || !at.path) return false;
  const bool isPicked = Collecting::Lacks(*editor->GetCSO(), at.path);  // by a mouse that slipped
  if (!isPicked && Collecting::In(*editor->GetCSO())) return false;     // people draw a frame around what they gather
  const FormerSelection former;
  auto isSelected = [&] {  // a selected sketch can be taken by one of its lines
    return FindSelected(*editor->GetCSO(), at.path, {QORISpecObject::ClassName(), "QORISketch"}) != nullptr;
  };
  if (isPicked || !isSelected()) {  // then it is dragged alone: the keys tell what a drop does
    Pointed alone = at;
    alone.modifier = 0;
    Click(alone);
    if (isPicked) return true;
    if (!isSelected()) return false;  // a command or panel took the click, or has no use for it
  }
  bool mayDrag = true;
  Turn::Get().Input([&] {
    QORCCP_Actor actor(QORCCP_Actor::DragClipboard, editor);
    mayDrag = !actor.Initialization() || !actor.ReadCSO(1) || actor.MayCopy();
  });
  if (!mayDrag) return true;
  const QORUnicodeString refusal = IsInOpenSketch(*editor, *at.path.Get())
                                       ? QORMsgCatalog::BuildMessage("QORCCPEditHeader", "NotDragged")
                                       : source->WhyNotDragged();
  if (!refusal.IsEmpty()) TellUser(refusal);
  DragTo(widget, 0, 0, at.modifier);
  const bool starts = refusal.IsEmpty() && StartDrag(widget, source);
  if (starts) taken = at;
  if (!starts) Turn::Get().Input([&] { former.PutBack(); });
  // With a key people may as well have meant a frame, which adds to what is selected.
  return starts || (!refusal.IsEmpty() && !at.modifier);
}

bool StartDrag(QORCommand* widget, QORCCPDropSource* source) {
  ForgetMessage();
  QORApplication::MainApplication()->DragState().source = widget;
  Turn::Get().Input([&] { dragged = source->StartDrag() ? source : nullptr; });
  if (!dragged) QORApplication::MainApplication()->DragState() = {};
  return IsDragging();
}

bool IsDragging() { return dragged != nullptr; }

QORPathElement_var GetDragStart() { return taken.path; }

bool IsDragging(const GUID& interfaceId) { return dragged && dragged->Holds(interfaceId); }

static unsigned WithDragKeys(unsigned keys) {
  return IsDragging() ? keys | QORApplication::MainApplication()->DragState().keys : keys;
}

// A copy may lie on a face of its original. On the line of that in a tree it would have no place of its own.
bool FallsOnItself(const QORPathElement& path, unsigned keys) {
  if (!dragged || !dragged->Holds(path)) return false;
  bool isCopied = WithDragKeys(keys) & QORDropControlKey;
  return !isCopied || QORISpecObject_var(QORPathElement(path).GetLeafElement());
}

void DragTo(QORCommand* widget, int x, int y, int modifier) {
  QORDragState& state = QORApplication::MainApplication()->DragState();
  state.target = widget;
  state.x = x;
  state.y = y;
  state.keys = 0;
  if (modifier == QORInteractiveNotification::Toggle) state.keys = QORDropControlKey;
  if (modifier == QORInteractiveNotification::Add) state.keys = QORDropShiftKey;
}

bool IsDraggedFromElsewhere(QORCommand* widget) { return dragged && !dragged->IsOf(EditorOf(widget)); }

unsigned AskDropTarget(QORCommand* widget, QORPathElement* path, DragStep step, unsigned allowed, unsigned keys) {
  QORCCPDropTarget* target = FindEnd(EditorOf(widget), &QORIUIActivate::GetDropTarget, &QORFrmEditor::GetDropTarget);
  if (!target) return QORDropNone;
  keys = WithDragKeys(keys);
  unsigned effect = !IsDragging() ? QORDropNone : keys & QORDropControlKey ? QORDropCopy : QORDropMove;
  const bool isOnItself = path && FallsOnItself(*path, keys);
  if (isOnItself) path = nullptr;
  const QORPathElement_var home = path && dragged ? dragged->FindHome(*path, step == DragStep::Drop) : nullptr;
  if (home) path = home;
  if (step == DragStep::Drop) {  // within the action that ends the drag: an error ends that
    if (isOnItself) TellUser(QORMsgCatalog::BuildMessage("QORCCPEditHeader", "OnItself"));
    if (path && effect == QORDropMove && !dragged->MayMove(*path)) path = nullptr;
    target->DropOverRep(widget, keys, path, allowed, effect);
    return effect;
  }
  Turn::Get().Input([&] {
    if (step == DragStep::Over) target->DragOverRep(widget, keys, path, allowed, effect);
    if (step == DragStep::Leave) target->DragLeave(widget);
  });
  return effect;
}

void EndDrag(const std::function<unsigned()>& drop) {
  Var<QORCCPDropSource> source = dragged;
  if (!source) return;
  Turn::Get().Input([&] {
    const QORUnicodeString names = source->ListNames();
    unsigned effect = QORDropNone;
    QORError* error = DoneOrNothing([&] {
      if (drop) effect = drop();
      if (effect) source->EndDrop(effect);
      return effect != QORDropNone;
    });
    if (error || !effect) source->CancelDrag();
    if (error) Raise(error);
    // In a picture people may only have wanted to turn the view.
    if (effect == QORDropMove && taken.placed)
      TellTogether([names] { return QORMsgCatalog::BuildMessage("QORCCPEditHeader", "Moved", &names, 1); });
  });
  dragged = nullptr;
  taken = {};
  QORApplication::MainApplication()->DragState() = {};
}
}  // namespace qor
