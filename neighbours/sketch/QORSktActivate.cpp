// A double click enters a sketch, one on what holds it leaves it. The workshop stays that of the part.
#include "commands/workshops/QORExtIEdit.h"
#include "commands/workshops/QORExtIUIActivate.h"

class QORSktActivate : public QORExtIUIActivate {
  QOR_CLASS(QORSktActivate, QORExtIUIActivate)
};
QOR_REGISTER(QORSktActivate, DataExtension, "SketcherInterfaces", "Sketch")
QOR_ANSWERS(QORSktActivate, QORIUIActivate)

// To be inside is all there is to edit; without this the shape that holds the sketch would be edited.
class QORSktEdit : public QORExtIEdit {
  QOR_CLASS(QORSktEdit, QORExtIEdit)
};
QOR_REGISTER(QORSktEdit, DataExtension, "SketcherInterfaces", "Sketch")
QOR_ANSWERS(QORSktEdit, QORIEdit)
