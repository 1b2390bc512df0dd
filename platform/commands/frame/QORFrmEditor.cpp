#include "commands/frame/QORFrmEditor.h"

#include <algorithm>

#include "NumKit/QORMathAxis.h"
#include "commands/clipboard/QORCCPDropTarget.h"
#include "commands/dialogs/QORCommandSelector.h"
#include "commands/dialogs/QORCommandStack.h"
#include "commands/dialogs/engine.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/QORIDocumentEdit.h"
#include "commands/frame/QORIEditor.h"
#include "commands/frame/QORInPlaceSite.h"
#include "commands/headers/QORCommandHeaderWithCSO.h"
#include "commands/history/turn.h"
#include "commands/selection/mouse.h"
#include "commands/workshops/QORIUIActivate.h"
#include "features/QORIDocRoots.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/notices/edited_object.h"
#include "features/notices/local_axis_system.h"
#include "products/QORIProduct.h"
#include "system/at_load.h"

QOR_REGISTER(QORFrmEditor, Implementation, "ApplicationFrame")
QOR_REGISTER(QORFrmObjectEditor, Implementation, "ApplicationFrame")

static QORFrmEditor* current = nullptr;
static QORFrmEditor::CompassMaker makeCompass = nullptr;

QORFrmEditor::QORFrmEditor(QORDocument* document)
    : document(document),
      hso(new QORHSO),
      cso(new QORCSO(hso)),
      pso(new QORPSO),
      iso(new QORISO),
      axis(std::make_unique<QORMathAxis>()),
      commands(std::make_unique<QORCommandStack>(this)),
      noEngine(commands->GetHistory()) {
  qor::Subscribe(
      this, cso, QORCSOChangeNotification::ClassName(),
      [this](const char*, void*, QORNotification*, void*, long) {
        if (current == this) QORCommandHeaderWithCSO::CheckAll();
      },
      nullptr);
  // A program may close the document under it.
  if (document)
    qor::Subscribe(
        this, document, QORDocument::Closing, [this](const char*, void*, QORNotification*, void*, long) { Close(); },
        nullptr);
}

QORFrmEditor::~QORFrmEditor() {
  GetHistory().Close();  // what commands changed that still waited is a step of the documents now
  if (current == this) current = nullptr;
  for (QORBaseUnknown* own : std::initializer_list<QORBaseUnknown*>{dropSource, dropTarget, cso, hso, pso, iso})
    if (own) own->Release();
}

QORFrmEditor* QORFrmEditor::GetCurrentEditor() { return current; }

QORHistory& QORFrmEditor::GetHistory() { return commands->GetHistory(); }

static void Publish(const char* event, QORFrmEditor* editor) {
  if (auto* layout = QORFrmLayout::GetCurrentLayout())
    layout->GetCallbackManager()->DispatchCallbacks(event, nullptr, qor::Unknown(editor));
}

static void EnterWorkshop(const QORString& name) {
  if (auto* frame = QORApplicationFrame::GetFrame()) frame->SetCurrentWorkshop(name);
}

// Each editor's own command may wait for something.
static void ShowPromptOf(const QORCommandStack& commands) {
  if (const qor::StateEngine* running = commands.GetRunningEngine())
    running->ShowPrompt();
  else if (auto* frame = QORApplicationFrame::GetFrame())
    frame->SetPrompt({});
}

void QORFrmEditor::Activate() {
  if (current == this) return;
  if (current) {
    current->GetHistory().Close();  // what was done until now belongs to that editor
    if (auto* frame = QORApplicationFrame::GetFrame()) current->workshop = frame->GetCurrentWorkshopName();
    Publish(EDITOR_DEACTIVATED, current);
  }
  current = this;
  EnterWorkshop(workshop);
  Publish(EDITOR_ACTIVATED, this);
  ShowPromptOf(*commands);
  QORCommandHeaderWithCSO::CheckAll();
}

QORFrmEditor* QORFrmEditor::Open(QORDocument* document) {
  QORIEditor_var own = QORBaseUnknown_var(document);
  auto* editor = own ? own->GetEditor() : new QORFrmObjectEditor(document);
  if (!editor) return nullptr;
  editor->Activate();
  QORIDocumentEdit_var edit = QORBaseUnknown_var(document);
  if (edit) {
    edit->Activate();
    edit->CreateDefaultWindow(editor);
    editor->SetActivePath(edit->GetActiveObject());
    return editor;
  }
  // A document that does not say how: its first root object in the usual window.
  QORBaseUnknown_var root;
  QORIDocRoots_var roots = QORBaseUnknown_var(document);
  if (std::unique_ptr<QORListValQORBaseUnknown_var> all{roots ? roots->GiveDocRoots() : nullptr}; all && all->Size())
    root = (*all)[1];
  if (!roots) root = document;  // it shows itself
  if (auto* layout = QORFrmLayout::GetCurrentLayout())
    layout->AddWindow(new QORFrmGraphAnd3DWindow("QORFrmWindow", root, editor));
  if (root) editor->SetActivePath(QORPathElement(root));
  return editor;
}

static void LeaveAll() {
  EnterWorkshop("");
  QORCommandHeaderWithCSO::CheckAll();
}

void QORFrmEditor::Close() {
  if (std::exchange(closed, true)) return;
  qor::LoseMouse(qor::LetGo::PutBack);  // a shortcut may close it with the button still held
  if (qor::GetContextualMenu()) qor::CloseContextualMenu();
  commands->CancelAll();
  commands->EndDefault();
  ChangeUIActive(QORPathElement());
  for (auto* window : GetWindows()) window->DeleteWindow();
  for (QORSO* set : std::initializer_list<QORSO*>{cso, hso, pso, iso}) set->Empty();
  Publish(EDITOR_CLOSE_ENDED, this);
  if (current == this) {
    current = nullptr;
    auto* layout = QORFrmLayout::GetCurrentLayout();
    if (layout && layout->GetCurrentWindow() && layout->GetCurrentWindow()->GetEditor())
      layout->GetCurrentWindow()->GetEditor()->Activate();
    else
      LeaveAll();
  }
  qor::Turn::Get().DeleteLater(this);
}

static QORPathElement CutAtUIActive(const QORPathElement& path) {
  return QORPathElement(qor::Take(path.GetSubPath(QORIUIActivate::ClassName())).Get());
}

HRESULT QORFrmEditor::SetActivePath(const QORPathElement& path) {
  if (!path.Size()) return E_INVALIDARG;
  QORPathElement next = path;  // it may be the path that changes here
  former = std::exchange(active, next);
  QORPathElement cut = CutAtUIActive(next);
  if (cut.Size() && !(cut == uiActive)) ChangeUIActive(cut);
  return S_OK;
}

bool QORFrmEditor::LeaveDeadObject() {
  QORPathElement living, walk(active);
  walk.InitToTopElement();
  for (QORBaseUnknown* object; (object = walk.NextChildElement()) && !object->IsNull();) living.AddChildElement(object);
  if (living.Size() == active.Size()) return false;
  // When the user deleted it, what follows from leaving belongs to that step. After an undo there is no step, and a new
  // one would end the redo.
  bool isUndone = !GetHistory().HasChanges();
  bool isLeft = SetActivePath(living) == S_OK;
  if (isUndone) GetHistory().TakeBack(GetHistory().Take());
  return isLeft;
}

// What has no workshop of its own, such as a sketch, is worked on in that of what holds it. Whoever was there already
// stays where he went since.
static QORString FindWorkshop(QORPathElement next, QORPathElement left) {
  QORBaseUnknown* leaf = next.GetLeafElement();
  next.InitToLeafElement();
  while (QORBaseUnknown* object = next.NextFatherElement()) {
    QORIUIActivate_var holder = QORBaseUnknown_var(object);
    QORString workshop = holder ? holder->GetWorkshop() : QORString();
    if (!workshop.IsNull()) return object == leaf || !left.FindElement(object) ? workshop : QORString();
  }
  return {};
}

// Whoever leaves still answers, and can see already who comes.
void QORFrmEditor::ChangeUIActive(const QORPathElement& next) {
  QORBaseUnknown_var old = uiActive.GetLeafElement(), now = next.GetLeafElement();
  QORString place = FindWorkshop(next, uiActive);
  uiActive = next;
  if (QORInPlaceSite_var site = old; site) site->OnUIDeactivate();
  if (QORIUIActivate_var leaving = old; leaving) leaving->UIDeactivate();
  if (QORIUIActivate_var coming = now; coming) {
    // First, as objects look for the headers of their workshop.
    if (!place.IsNull()) EnterWorkshop(place);
    coming->UIActivate(uiActive);
    if (QORInPlaceSite_var site = now; site) site->OnUIActivate();
    commands->SetDefaultCommand(coming->GetDefaultCommand());
  }
  GetDefaultCallbackManager(this)->DispatchCallbacks(UIACTIVEOBJECT_CHANGECOMPLETED, nullptr, qor::Unknown(this));
}

void QORFrmEditor::SetCurrentLocalAxisSystem(const QORMathAxis& given) { *axis = given; }

static void TellCurrentEditor(const QORMathAxis& given) {
  if (current) current->SetCurrentLocalAxisSystem(given);
}

static QORBaseUnknown_var GiveUIActiveObject() {
  return current ? QORBaseUnknown_var(current->GetUIActiveObject().GetLeafElement()) : nullptr;
}

static QORListValQORBaseUnknown_var GiveSelection() {
  QORListValQORBaseUnknown_var selected;
  if (!current) return selected;
  for (int i = 1; i <= current->GetCSO()->GetSize(); ++i) selected.Append((*current->GetCSO())[i]);
  if (!selected.Size()) selected.Append(qor::Take(new QORPathElement(current->GetUIActiveObject())));
  return selected;
}

QOR_AT_LOAD {
  qor::EnterLocalAxisSystem(TellCurrentEditor);
  qor::EnterEditedObject(GiveUIActiveObject);
  qor::EnterSelection(GiveSelection);
};

void QORFrmEditor::SetCompassMaker(CompassMaker make) { makeCompass = make; }

QORI3DCompass* QORFrmEditor::GetCompass(int) {
  if (!compass && makeCompass) compass = makeCompass(this);
  return compass;
}

template <class T>
static void Hold(T*& place, T* given) {
  if (given) given->AddRef();
  if (T* old = std::exchange(place, given)) old->Release();
}

void QORFrmEditor::SetDropSource(QORCCPDropSource* given) { Hold(dropSource, given); }

void QORFrmEditor::SetDropTarget(QORCCPDropTarget* given) { Hold(dropTarget, given); }

QORCommandSelector* QORFrmEditor::GetCommandSelector() const {
  QORCommand* own = selector;
  return own ? static_cast<QORCommandSelector*>(own) : QORCommandSelector::GetDefaultCommandSelectorInstance();
}

void QORFrmEditor::SetCommandSelector(QORCommandSelector* given) { selector = given; }

std::vector<QORFrmWindow*> QORFrmEditor::GetWindows() const {
  auto* layout = QORFrmLayout::GetCurrentLayout();
  return layout ? layout->GetWindows(this) : std::vector<QORFrmWindow*>();
}

QORBaseUnknown_var QORAsmGetUIActivePrd() {
  return current ? qor::Take(current->GetUIActiveObject().SearchObject("QORIProduct")) : nullptr;
}

int qor::IsUIComponent(QORBaseUnknown* object) {
  QORIProduct_var product = QORBaseUnknown_var(object), active = QORAsmGetUIActivePrd();
  return product && active && product->FatherOf() == active;
}

const QORPathElement* qor::FindSelectedElsewhere() {
  if (!current || current->GetCSO()->GetSize() != 1) return nullptr;
  auto* selected = dynamic_cast<const QORPathElement*>((*current->GetCSO())[1]->GetImpl());
  const QORBaseUnknown* work = current->GetUIActiveObject().GetLeafElement();
  return selected && work && !QORPathElement(*selected).FindElement(work) ? selected : nullptr;
}
