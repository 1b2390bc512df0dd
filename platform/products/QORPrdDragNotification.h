#pragma once
// Told to everybody when a person begins and ends to drag a product. The event's name is the class of the notification.
#include "products/QORIProduct.h"
#include "system/events.h"

class QORPrdDragNotification : public QORNotification {
  QOR_CLASS(QORPrdDragNotification, QORNotification)
  static constexpr bool CreatedByName = false;

  explicit QORPrdDragNotification(const QORIProduct_var& product) : product(product) {}

  QORIProduct_var GetProduct() const { return product; }

 private:
  QORIProduct_var product;
};

class QORPrdBeginDragNotification : public QORPrdDragNotification {
  QOR_CLASS(QORPrdBeginDragNotification, QORPrdDragNotification)
  using QORPrdDragNotification::QORPrdDragNotification;
};

class QORPrdEndDragNotification : public QORPrdDragNotification {
  QOR_CLASS(QORPrdEndDragNotification, QORPrdDragNotification)
  using QORPrdDragNotification::QORPrdDragNotification;
};

// dispatcher->DispatchCallbacks(QORPrdBeginDragNotification::ClassName(), &notification)
QORCallbackManager* QORPrdGetRootEventDispatcher();

namespace qor {
template <class Notification>
void TellDrag(const QORIProduct_var& product) {
  Notification notification(product);
  QORPrdGetRootEventDispatcher()->DispatchCallbacks(Notification::ClassName(), &notification);
}
}  // namespace qor
