// Update of a product: its parts follow their sources, then the constraints move its components. What fails in a part
// is told as in that part's own window, and keeps nobody else from being updated. One panel lists the imports of all of
// them that cannot follow.
#include "PartDesk/services/updating.h"
#include "PartDesk/updates/QORMMUILinkStatusPanel.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/factory.h"
#include "products/services.h"
#include "system/errors.h"

class QORPrtUpdateProductCom : public QORCommand {
 public:
  QORPrtUpdateProductCom() : QORCommand(nullptr, "QORPrtUpdateProductCom") {
    RequestDelayedDestruction();
    QORError* first = nullptr;
    QORListValQORISpecObject_var parts;
    for (const QORISpecObject_var& feature : PrdListForUpdate(QORAsmGetUIActivePrd())) {
      if (feature->IsUpToDate(nullptr)) continue;
      if (QORIPrtPart_var(feature)) {
        UpdateFeature(feature);
        parts.Append(feature);
        continue;
      }
      QORError* error = qor::Guard([&] { feature->Update(nullptr); });
      if (first) Flush(error);
      if (!first) first = error;
    }
    QORMMUILinkStatusPanel::ShowFailuresOf(parts);
    if (first) qor::Raise(first);
  }
};
QOR_COMMAND(QORPrtUpdateProductCom)
