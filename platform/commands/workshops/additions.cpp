#include "commands/workshops/additions.h"

#include "commands/headers/QORCmdWorkshop.h"
#include "commands/history/turn.h"
#include "commands/workshops/QORIWorkbench.h"
#include "commands/workshops/QORIWorkbenchAddin.h"
#include "commands/workshops/QORIWorkshop.h"
#include "features/QORISpecObject.h"
#include "system/dictionary.h"

namespace qor {
static std::vector<QORBaseUnknown_var> AllThatAnswer(const char* interfaceName) {
  std::vector<QORBaseUnknown_var> all;
  const GUID* id = FindInterface(interfaceName);
  if (!id) return all;
  for (const Extender& extender : FindExtenders("QORApplicationFrame", *id))
    if (QORBaseUnknown_var made = Take(CreateByName(extender.className.c_str()))) all.push_back(made);
  return all;
}

// They come as a chain. Those without a view are menus; menus of one name are one.
static void AddChain(QORCmdWorkshop& access, QORCmdAccess* first) {
  while (first) {
    QORCmdAccess* next = first->GetNext();
    first->SetNext(nullptr);
    auto* container = dynamic_cast<QORCmdContainer*>(first);
    bool isMenu = container && !container->HasView();
    if (isMenu && !access.GetMenu()) access.SetMenu(new QORCmdContainer("Menu"));
    (isMenu ? *access.GetMenu() : access).AddChild(first);
    first = next;
  }
}

std::vector<QORBaseUnknown_var> AddToWorkshop(QORIWorkshop& workshop, QORCmdWorkshop& access) {
  auto workbenches = AllThatAnswer(workshop.ConfigurationInterfaceName());
  for (const QORIWorkbench_var workbench : workbenches)
    Guarded([&] {
      workbench->CreateCommands();
      if (QORCmdWorkbench* made = workbench->CreateWorkbench()) access.AddWorkbench(made);
    });
  auto additions = AllThatAnswer(workshop.AddinInterfaceName());
  for (const QORIWorkbenchAddin_var addition : additions)
    Guarded([&] {
      addition->CreateCommands();
      AddChain(access, addition->CreateToolbars());
    });
  additions.insert(additions.end(), workbenches.begin(), workbenches.end());
  return additions;
}
}  // namespace qor
