// A double click enters a sketch, one on what holds it leaves it. The workshop stays that of the part.
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "commands/headers/QORCommandHeaderWithCSO.h"
#include "commands/history/turn.h"
#include "commands/workshops/QORExtIEdit.h"
#include "commands/workshops/QORExtIUIActivate.h"
#include "features/QORIAlias.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecObject.h"
#include "features/notices/notices.h"
#include "knowledge/outside/QORISketch.h"
#include "system/catalogs.h"

// Tell whoever holds the sketch that people enter it, or leave it.
class QORSketchUIActivate : public QORModify {
  QOR_CLASS(QORSketchUIActivate, QORModify)

  explicit QORSketchUIActivate(QORBaseUnknown* sketch) : QORModify(sketch, QORIUIActivate::ClassId()) {}

  QORModelNotification* Clone() const override { return new QORSketchUIActivate(*this); }
};
QOR_REGISTER(QORSketchUIActivate, Implementation, "SketcherInterfaces")

class QORSketchUIDesactivate : public QORModify {
  QOR_CLASS(QORSketchUIDesactivate, QORModify)

  explicit QORSketchUIDesactivate(QORBaseUnknown* sketch) : QORModify(sketch, QORIUIActivate::ClassId()) {}

  QORModelNotification* Clone() const override { return new QORSketchUIDesactivate(*this); }
};
QOR_REGISTER(QORSketchUIDesactivate, Implementation, "SketcherInterfaces")

class QORSktActivate : public QORExtIUIActivate {
  QOR_CLASS(QORSktActivate, QORExtIUIActivate)

  int UIActivate(const QORPathElement& path) override {
    int result = QORExtIUIActivate::UIActivate(path);
    QORISketch_var(GetImpl())->Open();
    Tell(QORSketchUIActivate(GetImpl()));
    const QORUnicodeString names[] = {qor::AliasOf(GetImpl()), qor::AliasOf(qor::PartOf(GetImpl()))};
    qor::TellUser(QORMsgCatalog::BuildMessage("ShapeCommands", "IsOpen", names, 2));
    return result;
  }

  int UIDeactivate() override {
    int result = QORExtIUIActivate::UIDeactivate();
    QORISketch_var(GetImpl())->Close(0);
    Tell(QORSketchUIDesactivate(GetImpl()));
    return result;
  }

 private:
  // Commands that need a sketch are available from now on, or no longer.
  void Tell(QORModify&& notice) {
    QORIModelEvents_var(GetImpl())->Dispatch(notice);
    QORCommandHeaderWithCSO::CheckAll();
  }
};
QOR_REGISTER(QORSktActivate, DataExtension, "SketcherInterfaces", "Sketch")
QOR_ANSWERS(QORSktActivate, QORIUIActivate)

// To be inside is all there is to edit; without this the shape that holds the sketch would be edited.
class QORSktEdit : public QORExtIEdit {
  QOR_CLASS(QORSktEdit, QORExtIEdit)
};
QOR_REGISTER(QORSktEdit, DataExtension, "SketcherInterfaces", "Sketch")
QOR_ANSWERS(QORSktEdit, QORIEdit)
