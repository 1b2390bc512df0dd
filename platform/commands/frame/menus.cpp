#include "commands/frame/menus.h"

#include <algorithm>
#include <cstring>
#include <set>

#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmWindow.h"
#include "commands/headers/QORCmdSeparator.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCommandHeaderWithCSO.h"
#include "commands/workshops/QORIWorkbenchTransition.h"
#include "system/catalogs.h"
#include "system/dictionary.h"

namespace qor {
static constexpr char FrameTexts[] = "QORApplicationFrame";

static QORUnicodeString TitleOf(const QORCmdAccess& access, const QORString& catalog) {
  if (!access.GetTitle().IsEmpty()) return access.GetTitle();
  const std::string& name = access.GetName().Characters();
  for (const char* file : {catalog.Characters().c_str(), FrameTexts})  // the frame has the usual menus
    if (const QORUnicodeString* title = FindMessage(file, (name + ".Title").c_str())) return *title;
  return name;
}

static QORUnicodeString FrameText(const char* name) {
  return QORMsgCatalog::BuildMessage(FrameTexts, (std::string(name) + ".Title").c_str(), nullptr, 0, name);
}

static MenuEntry EntryOf(const QORCmdStarter& starter, QORCommandHeader& header) {
  MenuEntry entry{starter.GetName().Characters(), starter.GetTitle(), starter.GetMnemonic(), &header};
  if (entry.title.IsEmpty()) entry.title = header.GetTitle();
  entry.icon = header.GetIconName();
  if (!starter.GetIconName().IsNull()) entry.icon = starter.GetIconName().Characters();
  if (entry.icon.IsEmpty()) entry.icon = "I_" + header.GetIdentifier().Characters();
  return entry;
}

// Never a line at an end, nor two in a row.
static void DropNeedlessLines(std::vector<MenuEntry>& entries) {
  auto last = std::ranges::unique(entries, [](auto& a, auto& b) { return a.IsLine() && b.IsLine(); });
  entries.erase(last.begin(), last.end());
  if (!entries.empty() && entries.front().IsLine()) entries.erase(entries.begin());
  if (!entries.empty() && entries.back().IsLine()) entries.pop_back();
}

std::vector<MenuEntry> ListEntry(const QORCmdAccess& one, const QORString& catalog) {
  if (auto* starter = dynamic_cast<const QORCmdStarter*>(&one)) {
    QORCommandHeader* header = starter->GetHeader();
    // The frame keeps its menus also where the libraries of their commands are missing.
    bool offered = header && (!header->IsMissing() || catalog == FrameTexts);
    return offered ? std::vector{EntryOf(*starter, *header)} : std::vector<MenuEntry>();
  }
  auto* container = dynamic_cast<const QORCmdContainer*>(&one);
  if (!container) return {{"", ""}};
  if (container->HasView()) return {};  // a toolbar of its own
  auto below = ListEntries(container->GetChild(), catalog);
  if (below.empty()) return {};
  return {{one.GetName().Characters(), TitleOf(one, catalog), one.GetMnemonic(), nullptr, "", below}};
}

std::vector<MenuEntry> ListEntries(const QORCmdAccess* first, const QORString& catalog) {
  std::vector<MenuEntry> entries;
  for (const QORCmdAccess* access = first; access; access = access->GetNext())
    for (MenuEntry& entry : ListEntry(*access, catalog)) entries.push_back(std::move(entry));
  DropNeedlessLines(entries);
  return entries;
}

// ---- where they come from

namespace {
struct Source {
  const QORCmdContainer* container;
  QORString catalog;  // of its titles
};
}  // namespace

// The frame first, then the workshop that the user works in, and its workbench.
static std::vector<Source> ListSources() {
  QORApplicationFrame* frame = QORApplicationFrame::GetFrame();
  std::vector<Source> sources{{frame->GetOwnAccesses(), FrameTexts}};
  QORCmdWorkshop* workshop = frame->GetWorkshop(frame->GetCurrentWorkshopName());
  if (!workshop) return sources;
  sources.push_back({workshop, workshop->GetName()});
  if (workshop->GetCurrentWorkbench()) sources.push_back({workshop->GetCurrentWorkbench(), workshop->GetName()});
  return sources;
}

// What is new stands before the last two menus, which are about the program and not about the document.
static void AddMenus(std::vector<MenuEntry>& bar, const std::vector<MenuEntry>& menus) {
  for (const MenuEntry& menu : menus) {
    auto known = std::ranges::find(bar, menu.name, &MenuEntry::name);
    if (known == bar.end()) {
      bar.insert(std::max(bar.begin(), bar.end() - 2), menu);
    } else {
      known->below.push_back({"", ""});
      known->below.insert(known->below.end(), menu.below.begin(), menu.below.end());
    }
  }
}

namespace {
// Goes to a workbench of the workshop; there is one for each that a menu has offered. Who is there already can go on to
// something else that he selected.
class WorkbenchHeader : public QORCommandHeaderWithCSO {
 public:
  WorkbenchHeader(const QORString& identifier, const QORString& workshop, const QORString& workbench)
      : QORCommandHeaderWithCSO(identifier), workshop(workshop), workbench(workbench) {}

  void CheckCSO(QORCSO*) override {
    auto* frame = QORApplicationFrame::GetFrame();
    const QORCmdWorkshop* here = frame->GetWorkshop(frame->GetCurrentWorkshopName());
    const bool isHere = here && here->GetName() == workshop && here->GetCurrentWorkbench() &&
                        here->GetCurrentWorkbench()->GetName() == workbench;
    isHere && !FindSelectedElsewhere() ? BecomeUnavailable() : BecomeAvailable();
  }

  QORCommand* NewCommand() override {
    QORApplicationFrame::GetFrame()->GoToWorkbench(workshop, workbench);
    return nullptr;
  }

 private:
  QORString workshop, workbench;
};
}  // namespace

static MenuEntry EntryOf(const QORString& workshop, const QORCmdAccess& workbench) {
  QORString identifier = workshop + " " + workbench.GetName();
  QORCommandHeader* header = QORCommandHeader::GetHeaderFromList(identifier);
  if (!header) header = new WorkbenchHeader(identifier, workshop, workbench.GetName());
  return {workbench.GetName().Characters(), TitleOf(workbench, workshop), 0, header};
}

// Those that the user was in, and those that have a say in how he gets there.
static std::set<std::string> ListWorkshops() {
  std::set<std::string> names;
  for (QORCmdAccess* one = QORApplicationFrame::GetFrame()->GetWorkshopAccesses(); one; one = one->GetNext())
    names.insert(one->GetName().Characters());
  for (const std::string& type : FindExtendedTypes(QORIWorkbenchTransition::ClassId()))
    if (type.ends_with(TransitionSuffix)) names.insert(type.substr(0, type.size() - std::strlen(TransitionSuffix)));
  return names;
}

// Those of this workshop, and the way to the others. A choice only when there are several.
static std::vector<MenuEntry> ListWorkbenches(const QORCmdWorkshop& workshop) {
  std::vector<MenuEntry> entries;
  for (auto* one = workshop.GetFirstWorkbench(); one; one = one->GetNextWorkbench())
    entries.push_back(EntryOf(workshop.GetName(), *one));
  for (const std::string& other : ListWorkshops())
    if (!(workshop.GetName() == other.c_str())) entries.push_back(EntryOf(other, QORCmdAccess(MainWorkbenchOf(other))));
  if (entries.size() < 2) return {};
  QORCommandHeaderWithCSO::CheckAll();
  return {{"VIEW", "", 0, nullptr, "", {{"WORKBENCHES", FrameText("Workbenches"), 0, nullptr, "", entries}}}};
}

bool Offers(const std::vector<MenuEntry>& menus, const QORCommandHeader* header) {
  return std::ranges::any_of(menus,
                             [&](const MenuEntry& one) { return one.header == header || Offers(one.below, header); });
}

// What no menu offers yet stands in one that is named after the workshop or workbench.
std::vector<MenuEntry> ListMenus() {
  std::vector<MenuEntry> bar;
  for (const auto& [container, catalog] : ListSources()) {
    auto* workshop = dynamic_cast<const QORCmdWorkshop*>(container);
    if (workshop) AddMenus(bar, ListWorkbenches(*workshop));
    if (workshop && workshop->GetMenu()) AddMenus(bar, ListEntries(workshop->GetMenu()->GetChild(), catalog));
    auto entries = ListEntries(container->GetChild(), catalog);
    if (bar.empty()) {
      bar = entries;
      continue;
    }
    std::erase_if(entries, [&](const MenuEntry& entry) { return entry.header && Offers(bar, entry.header); });
    DropNeedlessLines(entries);
    if (!entries.empty())
      AddMenus(bar, {{container->GetName().Characters(), TitleOf(*container, catalog), 0, nullptr, "", entries}});
  }
  return bar;
}

std::vector<Toolbar> ListToolbars() {
  std::vector<Toolbar> bars;
  for (const auto& [source, catalog] : ListSources())
    for (const QORCmdAccess* access = source->GetChild(); access; access = access->GetNext()) {
      auto* container = dynamic_cast<const QORCmdContainer*>(access);
      if (!container || !container->HasView()) continue;
      auto entries = ListEntries(container->GetChild(), catalog);
      if (entries.empty()) continue;
      int shown = QORApplicationFrame::GetFrame()->IsPaletteShown(container->GetName());
      bars.push_back({container->GetName().Characters(), TitleOf(*container, catalog), shown,
                      container->GetViewPosition(), entries});
    }
  return bars;
}

// ---- those of the frame itself

namespace {
struct OwnMenu {
  const char* name;
  std::vector<const char*> entries;  // headers; an empty name is a line
};
}  // namespace

static const std::vector<OwnMenu>& ListOwnMenus() {
  static const std::vector<OwnMenu> menus{
      {"FILE", {"New", "Open", "Close", "", "Save", "SaveAs", "", "Quit"}},
      {"EDIT", {"Undo", "Redo", "", "Cut", "Copy", "Paste", "PasteSpecial", "Delete", "", "OpenProperty"}},
      {"VIEW", {"ReframeOnHSO", "CenterGraph"}},
      {"INSERT", {}},
      {"TOOLS", {"EditTranslation", "", "MovieToolbar", "MovieRecorder", "TurnTable", "", "Options"}},
      {"WINDOW", {"NewWindow"}},
  };
  return menus;
}

static void Fill(QORCmdContainer& container, const std::vector<const char*>& entries) {
  for (const char* header : entries)
    container.AddChild(*header ? new QORCmdStarter(header) : static_cast<QORCmdAccess*>(new QORCmdSeparator("")));
}
}  // namespace qor

QORCmdContainer* QORApplicationFrame::GetOwnAccesses() {
  if (own) return own.get();
  own = std::make_unique<QORCmdContainer>("QORApplicationFrame");
  for (const auto& [name, entries] : qor::ListOwnMenus()) {
    auto* menu = new QORCmdContainer(name);
    qor::Fill(*menu, entries);
    own->AddChild(menu);
  }
  auto* toolbar = new QORCmdContainer("Standard");
  toolbar->AddView(1, 3);
  qor::Fill(*toolbar, {"New", "Open", "Save", "", "Cut", "Copy", "Paste", "", "Undo", "Redo", "", "ReframeOnHSO"});
  own->AddChild(toolbar);
  return own.get();
}

// ---- those of a window

void QORFrmWindowCommand::AddToMenu() const {
  QORCmdContainer* menus = QORApplicationFrame::GetFrame()->GetOwnAccesses();
  auto* into = dynamic_cast<QORCmdContainer*>(menus->GetChild(menu));
  if (!into) menus->AddChild(into = new QORCmdContainer(menu));
  if (into->GetChild(header)) return;
  auto* starter = new QORCmdStarter(header);
  starter->SetTitle(title);
  into->AddChild(starter, position);
}

void QORFrmWindowCommand::RemoveFromMenu() const {
  QORCmdContainer* menus = QORApplicationFrame::GetFrame()->GetOwnAccesses();
  if (auto* from = dynamic_cast<QORCmdContainer*>(menus->GetChild(menu))) from->RemoveChild(header);
}
