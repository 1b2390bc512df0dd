#include "panels/QORDialog.h"

#include <algorithm>

#include "commands/dialogs/QORCommandStack.h"
#include "commands/dialogs/engine.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/QORFrmWindow.h"
#include "commands/history/turn.h"
#include "panels/DialogCommand.h"
#include "panels/QORDlgNotify.h"
#include "panels/QORFrmDialog.h"
#include "panels/entries.h"
#include "system/catalogs.h"

long QORDialog::lastRevision = 0;

QORDialog::Widgets& QORDialog::TopWidgets() {
  static auto* widgets = new Widgets;
  return *widgets;
}

QORDialog::QORDialog(QORDialog* parent, const QORString& name, unsigned long style)
    : QORCommand(parent, name), parent(parent), style(style) {
  (parent ? parent->widgets : TopWidgets()).push_back(this);
  if (parent) parent->Touch();
  Touch();
}

QORDialog::QORDialog(const QORDialog& other) : QORDialog(other.parent, other.GetName(), other.style) {
  title = other.title;
  iconName = other.iconName;
  shortHelp = other.shortHelp;
  paths = other.paths;
  sensitivity = other.sensitivity;
  visibility = other.visibility;
  cell = other.cell;
}

QORDialog::~QORDialog() {
  while (!widgets.empty()) {
    QORDialog* widget = widgets.back();
    widgets.pop_back();
    widget->parent = nullptr;
    widget->SetFather(nullptr);
    widget->Release();
  }
  std::erase(parent ? parent->widgets : TopWidgets(), this);
  if (!parent) return;
  std::erase_if(parent->attachments, [this](const Attachment& one) { return one.widget == this; });
  parent->Touch();
}

// ---- search

QORDialog::Widgets QORDialog::WithAllBelow(const Widgets& widgets) {
  Widgets all = widgets;
  for (size_t i = 0; i < all.size(); ++i) all.insert(all.end(), all[i]->widgets.begin(), all[i]->widgets.end());
  std::sort(all.begin(), all.end(), [](auto* a, auto* b) { return a->built < b->built; });
  return all;
}

QORDialog::Widgets QORDialog::FindAmong(const Widgets& widgets, const std::string& path) {
  size_t slash = path.find('/');
  std::string name = path.substr(0, slash);
  size_t number = 0, sign = name.rfind('#');
  if (sign != name.npos && sign + 1 < name.size() && name.find_first_not_of("0123456789", sign + 1) == name.npos) {
    number = std::stoul(name.substr(sign + 1));
    name.resize(sign);
  }
  Widgets found = WithAllBelow(widgets);
  std::erase_if(found, [&](auto* widget) { return !(widget->GetName() == name.c_str()); });
  if (number) found = number <= found.size() ? Widgets{found[number - 1]} : Widgets();
  if (slash == path.npos) return found;

  Widgets deeper;
  for (QORDialog* widget : found)
    for (QORDialog* below : FindAmong(widget->widgets, path.substr(slash + 1))) deeper.push_back(below);
  return deeper;
}

QORDialog* QORDialog::Find(const QORString& path) const {
  Widgets found = FindAmong(widgets, path.Characters());
  return found.empty() ? nullptr : found[0];
}

// All windows on documents have trees and viewers of the same names.
static bool IsInWindowBehind(const QORDialog& widget) {
  const QORDialog* top = &widget;
  while (top->GetParent()) top = top->GetParent();
  auto* window = dynamic_cast<QORFrmWindow*>(top->GetFather());
  return window && window != QORFrmLayout::GetCurrentLayout()->GetCurrentWindow();
}

QORDialog* QORDialog::FindAnywhere(const QORString& path) {
  Widgets found = FindAmong(TopWidgets(), path.Characters());
  auto rank = [](const QORDialog* widget) { return 2 * widget->IsShown() + !IsInWindowBehind(*widget); };
  return found.empty() ? nullptr : *std::ranges::max_element(found, {}, rank);
}

// ---- texts

void QORDialog::AddResourcePath(const QORString& catalog, const QORString& prefix) {
  paths.push_back({catalog, prefix});
  Touch();
}

std::optional<QORDialog::Message> QORDialog::FindMessage(const std::string& key) const {
  for (const QORDialog* around = this; around; around = around->parent) {
    std::vector<std::string> keys{GetName().Characters() + "." + key};
    if (around == this) keys.push_back(key);
    auto look = [&](const std::string& catalog, const std::string& prefix) -> std::optional<Message> {
      for (const std::string& one : keys)
        if (std::string whole = prefix + one; qor::FindMessage(catalog.c_str(), whole.c_str()))
          return Message{catalog, whole};
      return std::nullopt;
    };
    for (const ResourcePath& path : around->paths)
      if (auto found = look(path.catalog.Characters(), path.prefix.IsNull() ? "" : path.prefix.Characters() + "."))
        return found;
    // Classes without a name of their own count as plain commands, which have no texts.
    for (int level = 0; level < 10; ++level) {
      const char* file = const_cast<QORDialog*>(around)->GetResourceFilename(level);
      if (!file || std::string_view(file) == QORCommand::ClassName()) break;
      if (auto found = look(file, "")) return found;
    }
  }
  return std::nullopt;
}

std::string QORDialog::WhereTitleBelongs() const {
  const std::string key = GetName().Characters() + ".Title";
  for (const QORDialog* around = this; around; around = around->parent) {
    if (!around->paths.empty()) {
      const auto& [catalog, prefix] = around->paths.front();
      return catalog.Characters() + ".txt lacks " + (prefix.IsNull() ? "" : prefix.Characters() + ".") + key;
    }
    const char* file = const_cast<QORDialog*>(around)->GetResourceFilename(0);
    if (file && QORMsgCatalog().LoadMsgCatalog(file)) return std::string(file) + ".txt lacks " + key;
  }
  return "no file of texts belongs to its dialog";
}

QORUnicodeString QORDialog::GetResourceValueFromKey(const QORString& key, const QORUnicodeString& defaultText,
                                                    const QORUnicodeString* parameters, int count) const {
  auto message = FindMessage(key.Characters());
  if (!message) return defaultText;
  return QORMsgCatalog::BuildMessage(message->catalog.c_str(), message->key.c_str(), parameters, count);
}

QORUnicodeString QORDialog::GetText(const std::optional<QORUnicodeString>& own, const char* key) const {
  return own ? *own : GetResourceValueFromKey(key);
}

QORUnicodeString QORDialog::GetTitle() const {
  return title ? *title : GetResourceValueFromKey("Title", GetName().Characters());
}

bool QORDialog::HasTitle() const { return title || FindMessage("Title") || !GetIconName().IsEmpty(); }

QORUnicodeString QORDialog::GetIconName() const { return GetText(iconName, "Icon"); }

QORUnicodeString QORDialog::GetShortHelp() const { return GetText(shortHelp, "ShortHelp"); }

// ---- what users do

bool QORDialog::IsShown() const { return visibility == Shown && (IsWindow() || !parent || parent->IsShown()); }

bool QORDialog::IsSensitive() const {
  return GetSensitivity() == Sensitive && (IsWindow() || !parent || parent->IsSensitive());
}

// The command around a dialog knows best; one without command has been opened for a document.
static const QORCommandStack* HomeOf(const QORCommand* panel) {
  const QORCommandStack* home = nullptr;
  for (; panel; panel = panel->GetFather()) {
    if (auto* command = dynamic_cast<const QORStateCommand*>(panel)) return command->GetEngine().GetHome();
    if (auto* command = dynamic_cast<const qor::DialogCommand*>(panel)) return command->GetHome();
    if (auto* dialog = dynamic_cast<const QORFrmDialog*>(panel)) home = dialog->GetHome();
  }
  return home;
}

bool QORDialog::IsOwnDocumentShown() const {
  const QORCommandStack* home = HomeOf(this);
  return !home || home == &qor::CurrentCommands();
}

// A command looks for its document in the current window. Another one may have come to the front since it began.
void QORDialog::ShowOwnDocument() const {
  const QORCommandStack* home = HomeOf(this);
  auto* layout = QORFrmLayout::GetCurrentLayout();
  if (!layout || IsOwnDocumentShown()) return;
  for (QORFrmWindow* window : layout->GetVisited())
    if (window->GetEditor() && home == &window->GetEditor()->GetCommands()) {
      layout->SetCurrentWindow(window);
      return;
    }
}

// What was told of earlier actions has been read. A box that tells the same only says so.
static void ForgetMessage(const QORDialog* acted) {
  for (; acted; acted = acted->GetParent())
    if (dynamic_cast<const QORDlgNotify*>(acted)) return;
  if (auto* frame = QORApplicationFrame::GetFrame()) frame->SetMessage("");
}

int QORDialog::Act(const std::function<int()>& take) {
  if (!IsShown() || !IsSensitive()) return 0;
  ForgetMessage(this);
  int taken = 0;
  qor::Turn::Get().Input([&] {
    ShowOwnDocument();
    taken = take();
  });
  return taken;
}

int QORDialog::UserPress() {
  return Act([this] {
    qor::ConfirmEntries(*this);
    return TakePress();
  });
}

int QORDialog::UserType(const QORUnicodeString& text) {
  return Act([&] { return TakeText(text); });
}

int QORDialog::UserCheck(int on) {
  return Act([&] { return TakeCheck(on); });
}

int QORDialog::UserChoose(const std::vector<int>& lines) {
  return Act([&] { return TakeLines(lines); });
}
