#include "commands/headers/QORCommandHeader.h"

#include <algorithm>

#include "commands/clipboard/QORCCPEditHeader.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/dialogs/QORCommandStack.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCmdAccess.h"
#include "commands/headers/QOREditTranslateHeader.h"
#include "commands/headers/QORICmdAvailabilityMng.h"
#include "commands/history/turn.h"
#include "commands/selection/Collecting.h"
#include "commands/selection/mouse.h"
#include "commands/workshops/QORIUIActivate.h"
#include "commands/workshops/factory.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "system/catalogs.h"
#include "system/dictionary.h"
#include "system/processes.h"

QOR_REGISTER(QORCommandHeader, Implementation, "ApplicationFrame")
QOR_REGISTER(QORCommandHeaderWithCSO, Implementation, "ApplicationFrame")
QOR_REGISTER(QORCCPEditHeader, Implementation, "ApplicationFrame")
QOR_REGISTER(QOREditTranslateHeader, Implementation, "ApplicationFrame")

static std::vector<QORCommandHeader*>& Headers() {
  static auto* headers = new std::vector<QORCommandHeader*>;
  return *headers;
}

QORCommandHeader::QORCommandHeader(const QORString& identifier, const QORString& deliverable,
                                   const QORString& commandClass, void* argument, int state)
    : identifier(identifier),
      deliverable(deliverable),
      commandClass(commandClass),
      argument(argument),
      available(state),
      missing(!commandClass.IsNull() && !qor::HasCommandFactory(commandClass)) {
  Headers().push_back(this);
  QORCmdAccess::Touch();  // its entries may have waited for it
}

QORCommandHeader::QORCommandHeader(const QORString& identifier, int state)
    : QORCommandHeader(identifier, "", "", nullptr, state) {}

QORCommandHeader::QORCommandHeader(const QORCommandHeader& other)
    : QORCommandHeader(other.identifier, other.deliverable, other.commandClass, other.argument, other.available) {
  repeatable = other.repeatable;
}

QORCommandHeader::~QORCommandHeader() {
  std::erase(Headers(), this);
  QORCmdAccess::Touch();
}

const std::vector<QORCommandHeader*>& QORCommandHeader::GetHeaderList() { return Headers(); }

QORCommandHeader* QORCommandHeader::GetHeaderFromList(const char* identifier) {
  auto found = std::find_if(Headers().begin(), Headers().end(), [&](auto* h) { return h->identifier == identifier; });
  return found == Headers().end() ? nullptr : *found;
}

QORCommandHeader* QORCommandHeader::FindHeaderOf(const QORCommand* command) {
  auto found = std::find_if(Headers().begin(), Headers().end(), [&](auto* h) { return h->command.Get() == command; });
  return found == Headers().end() ? nullptr : *found;
}

QORCommand* QORCommandHeader::StartCommand() {
  if (!IsAvailable()) return nullptr;
  QORCommand* started = qor::Turn::Get().Build([&] { return NewCommand(); });
  command = started;
  return started;
}

int QORCommandHeader::UserStart() {
  bool started = false;
  if (IsAvailable()) qor::LoseMouse(qor::LetGo::PutBack);  // a key was pressed in the middle of a drag
  if (auto* frame = QORApplicationFrame::GetFrame()) frame->SetMessage("");  // that of the last command
  qor::Turn::Get().Input([&] { started = StartCommand() != nullptr; });
  return started;
}

QORCommand* QORCommandHeader::NewCommand() {
  if (qor::CommandFactory make = qor::FindCommandFactory(commandClass)) return make(argument);
  missing = true;  // its library cannot be loaded
  qor::TellUser("The command " + identifier.Characters() + " cannot be started: " + commandClass.Characters() + " of " +
                deliverable.Characters() + " is missing.");
  return nullptr;
}

bool QORCommandHeader::TakesText() {
  qor::FindCommandFactory(commandClass);  // loads its library
  return qor::ArgumentKind::IsText(commandClass.Characters());
}

void QORCommandHeader::StopCommand() {
  if (command) qor::Turn::Get().Stop(command);
}

void QORCommandHeader::HoldCommand() {
  if (command) qor::CurrentCommands().Hold(command);
}

void QORCommandHeader::SetAvailable(int on) { available = on; }

QORString QORCommandHeader::GetResourceFile(int level) {
  auto* type = GetMetaObject();
  while (level-- > 0 && type->base && type != QORCommandHeader::MetaObject()) type = type->base;
  return type->name;
}

QORString QORCommandHeader::GetFW() { return GetMetaObject()->framework; }

// "Class.identifier.Title" in the file of the class, or of one of its bases.
const QORUnicodeString* QORCommandHeader::FindText(const char* key) {
  QORString above;
  for (int level = 0;; ++level) {
    QORString file = GetResourceFile(level);
    if (file == above) return nullptr;
    std::string full = file.Characters() + "." + identifier.Characters() + "." + key;
    if (auto* text = qor::FindMessage(file, full.c_str())) return text;
    above = file;
  }
}

std::string QORCommandHeader::WhereTitleBelongs() {
  int level = 0;  // of the first class that has a file
  while (!QORMsgCatalog().LoadMsgCatalog(GetResourceFile(level)) &&
         !(GetResourceFile(level) == GetResourceFile(level + 1)))
    ++level;
  const std::string file = GetResourceFile(level).Characters();
  return file + ".txt lacks " + file + "." + identifier.Characters() + ".Title";
}

QORUnicodeString QORCommandHeader::GetText(const char* key) {
  if (auto* text = FindText(key)) return *text;
  return std::string_view(key) == "Title" ? QORUnicodeString(identifier.Characters()) : QORUnicodeString();
}

void QORCommandHeaderWithCSO::CheckAll() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  auto headers = Headers();
  for (auto* header : headers)
    if (auto* checking = dynamic_cast<QORCommandHeaderWithCSO*>(header))
      qor::Guarded([&] { checking->CheckCSO(editor ? editor->GetCSO() : nullptr); });
}

void QORCommandHeaderWithCSO::OfferWhereDocumentIs(const char* interfaceName) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORDocument* document = editor ? editor->GetDocument() : nullptr;
  QORBaseUnknown_var needed = document ? qor::Take(document->QueryInterface(interfaceName)) : nullptr;
  needed ? BecomeAvailable() : BecomeUnavailable();
}

QORCCPEditHeader::QORCCPEditHeader(const QORString& identifier, const QORString& deliverable,
                                   const QORString& commandClass, void* argument, int mode)
    : QORCommandHeaderWithCSO(identifier, deliverable, commandClass, argument, 0), mode(mode) {}

void QORCCPEditHeader::DeclareDelete() {
  static int options = 0x1C40;
  if (!QORCommandHeader::GetHeaderFromList("Delete"))
    new QORCCPEditHeader("Delete", "PartVerbs", "QORMcoDeleteCmd", &options, Delete);
}

// Whoever has an opinion must agree: the object worked in, each selected object, and what people would enter to work on
// that. Nobody takes away what all else lies in, and a set, such as that of the cameras, stays in its document. One
// that is only looked at, such as a mesh, has nothing to work in. What is selected for a panel stays with that: a click
// on something else chooses nothing then, and its shape would go in place of what people mean.
void QORCCPEditHeader::CheckCSO(QORCSO* cso) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  bool pastes = mode == Paste || mode == PasteSpecial;
  bool allowed = editor && cso &&
                 (pastes ? QORCCP_Actor(QORCCP_Actor::StandardClipboard, editor).CanPaste() != 0
                         : cso->GetSize() && editor->GetUIActiveObject().GetLeafElement());
  auto ask = [&](QORBaseUnknown* whom, QORBaseUnknown* object) {
    QORICmdAvailabilityMng_var manager = QORBaseUnknown_var(whom);
    if (manager && !manager->IsAvailable(GetIdentifier(), object)) allowed = false;
  };
  if (allowed && (mode == Cut || mode == Delete) && qor::Collecting::Holds(*cso)) allowed = false;
  QORPathElement active = editor ? editor->GetUIActiveObject() : QORPathElement();
  for (int i = 1; allowed && i <= cso->GetSize(); ++i) {
    auto* selected = dynamic_cast<QORPathElement*>((*cso)[i]->GetImpl());
    QORPathElement path = selected ? QORPathElement(*selected) : QORPathElement((*cso)[i]);
    QORBaseUnknown* object = path.GetLeafElement();
    if ((mode == Cut || mode == Delete) && object == active.GetTopElement()) allowed = false;
    if (!pastes && QORIContainer_var(QORBaseUnknown_var(object))) allowed = false;
    if (!pastes && !qor::Take(path.Search(QORISpecObject::ClassId()))) allowed = false;  // it only gathers others
    ask(active.GetLeafElement(), object);
    path.InitToLeafElement();
    while (QORBaseUnknown* holder = path.NextFatherElement())
      if (holder == object || QORIUIActivate_var(QORBaseUnknown_var(holder))) ask(holder, object);
  }
  if (allowed)
    BecomeAvailable();
  else
    BecomeUnavailable();
}
