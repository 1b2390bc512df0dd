// Bodies, sets, the part and sketches hold features without depending on them.
#include "features/QORIFederate.h"

class QORMfFederateExt : public qor::Answers<qor::Object, QORIFederate> {
  QOR_CLASS(QORMfFederateExt, QORBaseUnknown)
};
QOR_REGISTER(QORMfFederateExt, DataExtension, "RidadudovaZavuzaz", "MechanicalTool", "MechanicalPart", "HSXTool",
             "Sketch")
QOR_ANSWERS(QORMfFederateExt, QORIFederate)
