// Offers cameras and markers in the workshop of products.
#include "TagCore/interfaces/QORIPersistent2DMarker.h"
#include "TagCore/interfaces/QORIPersistent3DMarker.h"
#include "commands/headers/QORCmdContainer.h"
#include "commands/headers/QORCommandHeaderWithCSO.h"
#include "commands/headers/offered_commands.h"
#include "commands/workshops/QORIPrdWorkshopAddin.h"

// Some make what the document must have a place for. Parts, which can be in this workshop too, show no cameras.
class QORVMKHeader : public QORCommandHeaderWithCSO {
  QOR_CLASS(QORVMKHeader, QORCommandHeaderWithCSO)
  static constexpr bool CreatedByName = false;
  using QORCommandHeaderWithCSO::QORCommandHeaderWithCSO;

  QORCommandHeader* Clone() override { return new QORVMKHeader(*this); }

  void CheckCSO(QORCSO*) override {
    if (GetIdentifier() == "QORMarker3DText") OfferWhereDocumentIs(QORIPersistent3DMarker::ClassName());
    if (GetIdentifier() == "CreateCamera") OfferWhereDocumentIs(QORIPersistent2DMarker::ClassName());
  }
};
QOR_REGISTER(QORVMKHeader, Implementation, "Navigator")

class QORVMKAddin : public qor::Answers<qor::Object, QORIPrdWorkshopAddin> {
  QOR_CLASS(QORVMKAddin, QORBaseUnknown)

  void CreateCommands() override {
    for (const char* marker : markers)
      new QORVMKHeader(marker, "TagCore", std::string(marker) + "Cmd", nullptr,
                       std::string_view(marker) != "QORMarkerDelete");
    for (const char* camera : cameras) new QORVMKHeader(camera, "SceneModel", std::string("QORVMK") + camera + "Cmd");
  }

  // Markers over a view have a toolbar of their own, while they can be drawn.
  QORCmdContainer* CreateToolbars() override {
    return qor::OfferCommands("INSERT", "Cameras",
                              std::initializer_list<const char*>{"CreateCamera", "QORMarker3DText"});
  }

 private:
  static constexpr const char *markers[] = {"QORMarkerLine",   "QORMarkerPen",       "QORMarkerCircle",
                                            "QORMarkerArrow",  "QORMarkerRectangle", "QORMarkerText",
                                            "QORMarkerDelete", "QORMarker3DText"},
                              *cameras[] = {"CreateCamera", "RenameCamera"};
};
QOR_REGISTER(QORVMKAddin, DataExtension, "Navigator", "QORApplicationFrame")
QOR_ANSWERS(QORVMKAddin, QORIPrdWorkshopAddin)
