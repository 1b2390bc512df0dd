#pragma once
#include "panels/QORFrmNotify.h"

// Shows errors of the mapping operators. It starts hidden, and OK hides it again.
class QORMappingOpErrorPanel : public QORFrmNotify {
  QOR_CLASS(QORMappingOpErrorPanel, QORFrmNotify)
  static constexpr bool CreatedByName = false;

  QORMappingOpErrorPanel();

  explicit QORMappingOpErrorPanel(const QORFrmNotify& other) : QORFrmNotify(other) {}

  void PushOK(QORCommand*, QORNotification*, void*);
  const char* GetResourceFilename(int level) override;
};
