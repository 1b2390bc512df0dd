// Which commands of the frame work on a selected material.
#include <algorithm>

#include "commands/headers/QORICmdAvailabilityMng.h"

class QORMatMaterialCmdAvailability : public qor::Answers<qor::Object, QORICmdAvailabilityMng> {
  QOR_CLASS(QORMatMaterialCmdAvailability, QORBaseUnknown)

  int IsAvailable(const QORString& name, QORBaseUnknown*) override {
    static const QORString available[] = {"Cut", "Copy", "Paste", "Delete"};
    return std::ranges::count(available, name) > 0;
  }
};
QOR_REGISTER(QORMatMaterialCmdAvailability, DataExtension, "MaterialUI", "MaterialFeature")
QOR_ANSWERS(QORMatMaterialCmdAvailability, QORICmdAvailabilityMng)
