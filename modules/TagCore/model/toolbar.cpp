#include "TagCore/model/toolbar.h"

#include <array>

#include "commands/frame/QORApplicationFrame.h"
#include "commands/headers/QORCmdStarter.h"
#include "scene/QORIMarkerWorkbench.h"
#include "system/catalogs.h"

namespace {
constexpr char Toolbar[] = "VMKNavigatorMarker2DToolBar";

struct Entry {
  const char *starter, *header;
};

constexpr Entry entries[] = {
    {"ScenewalkMarkerLine", "QORMarkerLine"},           {"ScenewalkMarkerPen", "QORMarkerPen"},
    {"ScenewalkMarkerCircle", "QORMarkerCircle"},       {"ScenewalkMarkerArrow", "QORMarkerArrow"},
    {"ScenewalkMarkerRectangle", "QORMarkerRectangle"}, {"ScenewalkMarkerText", "QORMarkerText"},
    {"ScenewalkMarkerDelete", "QORMarkerDelete"}};

QORCmdWorkbench* FindWorkbench(const QORApplicationFrame& frame, const QORString& workshop, const QORString& name) {
  QORCmdWorkshop* found = frame.GetWorkshop(workshop.IsNull() ? frame.GetCurrentWorkshopName() : workshop);
  if (!found) return nullptr;
  return workshop.IsNull() ? found->GetCurrentWorkbench() : found->GetWorkbench(name);
}

QORCmdContainer* MakeToolbar() {
  auto* toolbar = new QORCmdContainer(Toolbar);
  for (auto& [name, header] : entries) {
    auto* starter = new QORCmdStarter(name);
    starter->SetCommand(header);
    toolbar->AddChild(starter);
  }
  toolbar->AddView(0, 3);
  return toolbar;
}
}  // namespace

void SetMarkerToolbar(int show, const QORString& workshop, const QORString& name) {
  QORApplicationFrame* frame = QORApplicationFrame::GetFrame();
  QORCmdWorkbench* workbench = frame ? FindWorkbench(*frame, workshop, name) : nullptr;
  if (!workbench) return;
  std::string mark = std::string(workbench->GetName().Characters()) + "_mark";
  if (!QORIMarkerWorkbench_var(qor::ObjectOfType(mark.c_str()))) return;
  bool isThere = workbench->GetChild(Toolbar);
  if (show == 1) {
    if (isThere) return;
    workbench->AddChild(MakeToolbar());
    frame->ShowPalette(Toolbar, 1);
  } else if (isThere) {
    frame->ShowPalette(Toolbar, 0);
    workbench->RemoveChild(Toolbar);
  }
}

QORUnicodeString GetMarkerCatalog(QORString key, QORString catalog) {
  return QORMsgCatalog::BuildMessage(catalog.Characters().c_str(), key.Characters().c_str());
}
