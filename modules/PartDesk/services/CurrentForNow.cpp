#include "PartDesk/services/CurrentForNow.h"

#include <utility>

#include "PartDesk/interfaces/QORIMmuShowManage.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "commands/frame/QORFrmLayout.h"
#include "features/QORIDocEvents.h"
#include "features/QORISpecEvents.h"
#include "features/documents/QORDocument.h"
#include "features/documents/as_stored.h"
#include "features/journal/Journal.h"

// Dispatched on the part, with the editor as data: in each window the last one that begins is in front, and when it
// ends, the one before it.
static constexpr char Begins[] = "CurrentForNowBegins", Ends[] = "CurrentForNowEnds";

static void Tell(const QORIPrtPart_var& part, const char* event, const QORFrmEditor_var& editor) {
  if (part) GetDefaultCallbackManager(part)->DispatchCallbacks(event, nullptr, editor.Get());
}

CurrentForNow::CurrentForNow(const QORISpecObject_var& current, const QORISpecObject_var& shown)
    : editor(QORMMUIServices::Editor()), feature(current), shown(shown) {
  const QORISpecObject_var& about = current ? current : shown;
  part = QORMMUIServices(about).Part();
  Tell(part, Begins, editor);
  PutInFront();
  visuTrace("CurrentForNow: ", savedCurrent, " waits for ", about);

  enum Whose { Anybody, OwnEditor };

  auto on = [this](const QORBaseUnknown_var& publisher, const char* event, Method work, Whose whose = Anybody) {
    auto call = [=, this](const char*, void* sent, QORNotification*, void*, long) {
      if (whose == Anybody || sent == editor.Get()) (this->*work)();
    };
    if (publisher) qor::Subscribe(this, publisher, event, call, nullptr);
  };
  QORBaseUnknown_var document = QORDocument::Of(about), layout = QORFrmLayout::GetCurrentLayout();
  on(part, Begins, &CurrentForNow::StepAside, OwnEditor);
  on(part, Ends, &CurrentForNow::Return, OwnEditor);
  on(layout, QORFrmEditor::EDITOR_DEACTIVATED, &CurrentForNow::StepAside, OwnEditor);
  on(layout, QORFrmEditor::EDITOR_ACTIVATED, &CurrentForNow::Return, OwnEditor);
  on(document, qor::BeforeStored, &CurrentForNow::StepAside);
  on(document, qor::AfterStored, &CurrentForNow::Return);
  on(part, BeforeCurrentFeatureChange, &CurrentForNow::PutCurrentBack);
  if (QORIDocEvents_var steps = document) {
    on(document, steps->GetBeforeUndoRedoEvent(), &CurrentForNow::PutBack);
    on(document, steps->GetAfterUndoRedoEvent(), &CurrentForNow::PutInFront);
  }
  if (QORISpecEvents_var events = about) on(about, events->GetDestructionEventName(), &CurrentForNow::Forget);
}

CurrentForNow::~CurrentForNow() {
  PutBack();
  Tell(std::exchange(part, nullptr), Ends, editor);
}

// It cannot say that it is left. What is current then, the deletion decides.
void CurrentForNow::Forget() { part = nullptr; }

bool CurrentForNow::IsHere() const { return part && editor == QORFrmEditor::GetCurrentEditor(); }

bool CurrentForNow::IsLeft() const { return !editor || !(feature == editor->GetUIActiveObject().GetLeafElement()); }

void CurrentForNow::PutInFront() {
  if (!part || aside) return;
  features::Journal::Pause pause;
  savedCurrent = part->GetCurrentFeature();
  QORIPrtManagement_var(part)->SetCurrentFeature(feature);
  if (QORIMmuShowManage_var visibility = shown) visibility->ForceShow(1, 1);
}

// What somebody else made current meanwhile stays so, also when it is this feature, in another window. If the former
// one is gone, people go on at the end of the body.
void CurrentForNow::PutCurrentBack() {
  if (!part || aside || !feature || !(part->GetCurrentFeature() == feature)) return;
  features::Journal::Pause pause;
  QORISpecObject_var body = QORMMUIServices(feature).Father(QORIBasicTool::ClassId());
  QORIPrtManagement_var(part)->SetCurrentFeature(savedCurrent ? savedCurrent : body);
}

// Undo and redo find the part like this, and what they make current is so when this is over.
void CurrentForNow::PutBack() {
  if (!part || aside) return;
  PutCurrentBack();
  features::Journal::Pause pause;
  if (QORIMmuShowManage_var visibility = shown) visibility->RestoreShow();
}

void CurrentForNow::StepAside() {
  if (!aside) {
    wasInFront = part && part->GetCurrentFeature() == feature;
    PutBack();
  }
  ++aside;
}

// People find everything as they left it.
void CurrentForNow::Return() {
  if (!aside || --aside) return;
  PutInFront();
  if (!wasInFront) PutCurrentBack();
}
