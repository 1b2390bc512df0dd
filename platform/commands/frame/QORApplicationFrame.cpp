#include "commands/frame/QORApplicationFrame.h"

#include <algorithm>

#include "commands/frame/QORApplication.h"
#include "commands/headers/QORCmdSeparator.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCmdStarterRep.h"
#include "commands/headers/QORCommandHeaderWithCSO.h"
#include "commands/headers/frame_headers.h"
#include "commands/history/turn.h"
#include "commands/workshops/QORIGenericFactory.h"
#include "commands/workshops/QORIWorkbenchTransition.h"
#include "commands/workshops/QORIWorkshop.h"
#include "commands/workshops/additions.h"
#include "features/QORISpecObject.h"
#include "system/dictionary.h"

QOR_REGISTER(QORApplicationFrame, Implementation, "ApplicationFrame")
QOR_REGISTER(QORCmdStarterRep, Implementation, "ApplicationFrame")

QORCmdStarterRep::QORCmdStarterRep(QORCmdStarter* starter, QORDialog* dialog, QORCommandHeader* header)
    : QORCommand(nullptr, "QORCmdStarterRep"), starter(starter), dialog(dialog), header(header) {}

static QORApplicationFrame* theFrame = nullptr;
static QORApplicationFrame::WindowMaker makeWindow = nullptr;
static QORApplicationFrame::ErrorShower showError = nullptr;

QORApplicationFrame::QORApplicationFrame() {
  theFrame = this;
  qor::DeclareFrameHeaders();
}

QORApplicationFrame::~QORApplicationFrame() {
  if (theFrame == this) theFrame = nullptr;
  while (workshops) {
    auto* next = workshops->GetNext();
    delete workshops;
    workshops = static_cast<QORCmdWorkshop*>(next);
  }
}

QORApplicationFrame* QORApplicationFrame::GetFrame() { return theFrame; }

void QORApplicationFrame::SetMainWindowMaker(WindowMaker make) { makeWindow = make; }

QORDialog* QORApplicationFrame::GetMainWindow() {
  if (!mainWindow && makeWindow) mainWindow = makeWindow(QORApplication::MainApplication());
  return mainWindow;
}

void QORApplicationFrame::SetMessage(const QORUnicodeString& text, int) {
  message = text;
  if (text.IsEmpty()) ShowError(text);
}

void QORApplicationFrame::SetErrorShower(ErrorShower show) { showError = show; }

void QORApplicationFrame::ShowError(const QORUnicodeString& text) {
  if (showError) showError(text);
}

void QORApplicationFrame::ShowPalette(const QORString& name, int shown) {
  palettes[name.Characters()] = shown;
  QORCmdAccess::Touch();
}

int QORApplicationFrame::IsPaletteShown(const QORString& name) const {
  if (auto found = palettes.find(name.Characters()); found != palettes.end()) return found->second;
  QORCmdWorkshop* workshop = GetWorkshop(GetCurrentWorkshopName());
  for (const QORCmdContainer* of : std::initializer_list<const QORCmdContainer*>{
           own.get(), workshop, workshop ? workshop->GetCurrentWorkbench() : nullptr})
    if (auto* container = of ? dynamic_cast<QORCmdContainer*>(of->GetChild(name)) : nullptr)
      return container->IsViewVisible();
  return 0;
}

QORCmdWorkshop* QORApplicationFrame::GetWorkshop(const QORString& name) const {
  QORCmdAccess* access = workshops;
  while (access && !(access->GetName() == name)) access = access->GetNext();
  return static_cast<QORCmdWorkshop*>(access);
}

int QORApplicationFrame::SetCurrentWorkshop(const QORString& name) {
  if (!name.IsNull() && !GetWorkshop(name) && !Open(name)) return 0;
  workshop = name;
  QORCmdAccess::Touch();
  return 1;
}

// A new workshop object as that interface, from the factory that supports the name.
static QORIWorkshop_var MakeWorkshop(const QORString& name) {
  for (const auto& extender : qor::FindExtenders("QORApplicationFrame", QORIGenericFactory::ClassId())) {
    QORIGenericFactory_var factory = qor::Take(qor::CreateByName(extender.className.c_str()));
    if (factory && factory->Support(name.Characters())) return qor::Take(factory->Create(QORIWorkshop::ClassName()));
  }
  return nullptr;
}

QORString qor::MainWorkbenchOf(const QORString& workshop) {
  return workshop == "PrtWks" ? QORString("PrtCfg") : workshop;
}

// Two entries that do the same would make people look for the difference.
static bool StartSame(const QORCommandHeader& one, const QORCommandHeader& other) {
  return !one.GetCommandClass().IsNull() && one.GetCommandClass() == other.GetCommandClass() &&
         one.GetArgument() == other.GetArgument();
}

QORCmdWorkshop* QORApplicationFrame::Open(const QORString& name) {
  QORIWorkshop_var made = MakeWorkshop(name);
  if (!made) return nullptr;
  size_t known = QORCommandHeader::GetHeaderList().size();
  QORCmdWorkshop* access = nullptr;
  if (!qor::Guarded([&] {
        made->CreateCommands();
        access = made->CreateWorkshop();
      }) ||
      !access)
    return nullptr;
  opened.push_back(made);

  auto* workbench = new QORCmdWorkbench(qor::MainWorkbenchOf(name));
  const auto& headers = QORCommandHeader::GetHeaderList();
  for (size_t i = known; i < headers.size(); ++i) {
    auto own = headers.begin() + known, here = headers.begin() + i;
    if (std::any_of(own, here, [&](auto* before) { return StartSame(*before, **here); })) continue;
    if (headers[i]->StandsApart()) workbench->AddChild(new QORCmdSeparator(""));
    auto* starter = new QORCmdStarter(headers[i]->GetIdentifier());
    starter->SetCommand(headers[i]->GetIdentifier());
    workbench->AddChild(starter);
  }
  access->AddWorkbench(workbench);
  access->SetCurrentWorkbench(workbench);
  for (const QORBaseUnknown_var& addition : qor::AddToWorkshop(*made.operator->(), *access)) opened.push_back(addition);
  access->SetNext(workshops);
  workshops = access;
  QORCommandHeaderWithCSO::CheckAll();
  return access;
}

int QORApplicationFrame::GoToWorkbench(const QORString& toWorkshop, const QORString& toWorkbench) {
  QORCmdWorkshop* from = GetWorkshop(workshop);
  QORString fromWorkbench = from && from->GetCurrentWorkbench() ? from->GetCurrentWorkbench()->GetName() : QORString();
  for (const QORString& side : {toWorkshop, workshop}) {
    QORIWorkbenchTransition_var transition = qor::ObjectOfType(side + qor::TransitionSuffix);
    if (transition && transition->DoTransition(workshop, fromWorkbench, toWorkshop, toWorkbench)) return 1;
    if (toWorkshop == workshop) break;
  }
  if (!SetCurrentWorkshop(toWorkshop)) return 0;
  QORCmdWorkshop* to = GetWorkshop(toWorkshop);
  if (QORCmdWorkbench* workbench = to->GetWorkbench(toWorkbench)) {
    to->SetCurrentWorkbench(workbench);
    return 1;
  }
  return toWorkbench.IsNull();
}

namespace qor {
namespace {
struct Typed : Object {
  explicit Typed(QORMetaClass* type) : type(type) {}

  QORMetaClass* GetMetaObject() const override { return type; }

  QORMetaClass* type;
};
}  // namespace

QORBaseUnknown_var ObjectOfType(const QORString& lateType) {
  return Take(static_cast<QORBaseUnknown*>(new Typed(TypeByName(lateType.Characters(), QORBaseUnknown::MetaObject()))));
}
}  // namespace qor
