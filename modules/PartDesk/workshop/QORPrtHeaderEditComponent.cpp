#include "PartDesk/workshop/QORPrtHeaderEditComponent.h"

#include <memory>

#include "PartDesk/history/QORPrtCmdEditComponent.h"
#include "PartDesk/interfaces/QORIEditComponent.h"
#include "commands/headers/QORCmdStarter.h"
#include "features/QORIAlias.h"
#include "panels/QORDlgPushItem.h"
#include "system/catalogs.h"

static constexpr char ResourceFile[] = "QORFrmActivateHeader";

QORString QORPrtHeaderEditComponent::GetResourceFile(int level) {
  return level > 0 ? QORCommandHeader::GetResourceFile(level - 1) : QORString(ResourceFile);
}

QORString QORPrtHeaderEditComponent::GetFW() { return "RidadudovaZavuzazUI"; }

void QORPrtHeaderEditComponent::CreateMenuRep(QORCmdStarter* starter, QORDialog* dialog) {
  starter->SetRep(new QORPrtEditComponentRep(starter, dialog, this, feature));
}

void QORPrtHeaderEditComponent::DestroyMenuRep(QORCmdStarter* starter) {
  delete starter->GetRep();
  starter->SetRep(nullptr);
}

QORPrtEditComponentRep::QORPrtEditComponentRep(QORCmdStarter* starter, QORDialog* dialog, QORCommandHeader* header,
                                               const QORISpecObject_var& feature)
    : QORCmdStarterRep(starter, dialog, header) {
  QORIEditComponent_var holder = feature;
  std::unique_ptr<QORListValQORBaseUnknown_var> listed(holder ? holder->ListComponents() : nullptr);
  if (listed) components = *listed;
}

QORPrtEditComponentRep::~QORPrtEditComponentRep() {
  for (const auto& item : items) delete item.Get();
}

void QORPrtEditComponentRep::Build() {
  QORUnicodeString edit = QORMsgCatalog::BuildMessage(ResourceFile, "QORFrmActivateHeader.Edit.Title");
  for (int i = 1; i <= components.Size(); ++i) {
    QORIAlias_var alias = components[i];
    if (!alias) continue;
    QORUnicodeString title = edit.ToUtf8() + " " + alias->GetAlias().ToUtf8();
    auto* item = new QORDlgPushItem(GetDialog(), title);
    item->SetFather(this);
    item->SetTitle(title);
    AddAnalyseNotificationCB(item, item->GetActivateNotification(), &QORPrtEditComponentRep::OnItem,
                             reinterpret_cast<void*>(std::intptr_t(i)));
    items.push_back(item);
  }
}

void QORPrtEditComponentRep::OnItem(QORCommand*, QORNotification*, void* position) {
  new QORPrtCmdEditComponent(components[int(reinterpret_cast<std::intptr_t>(position))]);
}
