#include "PartDesk/dimensions/drawing/model_changes.h"

#include <memory>
#include <set>

#include "PartDesk/services/change_notices.h"
#include "features/QORIModelEvents.h"
#include "products/QORPrdDragNotification.h"
#include "scene/QORI3DGeoVisu.h"
#include "system/at_load.h"
#include "system/events.h"

namespace qor {
namespace {
class DragReceiver {
 public:
  ~DragReceiver();

  void Add(const QORBaseUnknown_var& object) {
    if (known.insert(object->GetImpl()).second) moved.push_back(object);
  }

 private:
  DimensionBatch batch;
  std::set<QORBaseUnknown*> known;
  std::vector<QORBaseUnknown_var> moved;
};

std::unique_ptr<DragReceiver> drag;

DragReceiver::~DragReceiver() {
  for (const QORBaseUnknown_var& object : moved) {
    QORIModelEvents_var events = object->IsNull() ? nullptr : object;
    QORI3DGeoVisu_var display = events;
    if (!display || !display->GiveRep()) continue;
    QORModify change(object->GetImpl(), QORModify::ClassId());
    events->Dispatch(change);
  }
}

// Whoever drags a product drags the dimensions that go with it.
class ProductDrags : public QOREventSubscriber {
 public:
  ProductDrags() {
    QORCallbackManager* everybody = QORPrdGetRootEventDispatcher();
    AddCallback(everybody, QORPrdBeginDragNotification::ClassName(), &ProductDrags::OnBegin);
    AddCallback(everybody, QORPrdEndDragNotification::ClassName(), &ProductDrags::OnEnd);
  }

 private:
  void OnBegin(const char*, void*, QORNotification*, void*, long) { BeginDimensionDrag(); }

  void OnEnd(const char*, void*, QORNotification*, void*, long) { EndDimensionDrag(); }
};

QOR_AT_LOAD { new ProductDrags; };  // as long as the process
}  // namespace

int TellDimension(const QORBaseUnknown_var& object, QORRep* rep, const QORNotification& notice) {
  if (drag) drag->Add(object);
  QORCstDimRep* dimension = QORCstDimRep::SafeCast(rep);
  return dimension ? dimension->OnModelChange(notice) : 0;
}

void BeginDimensionDrag() {
  if (!drag) drag = std::make_unique<DragReceiver>();
}

// What it tells at its end finds no drag any more.
void EndDimensionDrag() { std::unique_ptr<DragReceiver>(std::move(drag)); }
}  // namespace qor
