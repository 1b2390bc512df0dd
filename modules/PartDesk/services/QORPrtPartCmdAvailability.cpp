#include "PartDesk/services/QORPrtPartCmdAvailability.h"

#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/part/essentials.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"

QOR_REGISTER(QORPrtPartCmdAvailability, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORPrtPartCmdAvailability, QORICmdAvailabilityMng)

QORPrtPartCmdAvailability::QORPrtPartCmdAvailability() {
  workshopTrace("QORPrtPartCmdAvailability::QORPrtPartCmdAvailability");
}

// Another body may have become the main one, so the part is asked each time.
bool QORPrtPartCmdAvailability::IsProtected(QORBaseUnknown* object) const {
  QORISpecObject_var feature = QORBaseUnknown_var(object), own = GetImpl();
  if (!feature) return false;
  QORISpecAttribute_var material = own->GetAttribute("Material");
  return IsEssentialToPart(feature) || (material && feature == material->GetSpecObject());
}

// What is drawn belongs to its sketch, in which people delete it.
static bool BelongsToClosedSketch(QORBaseUnknown* object) {
  QORISketch_var open = QORBaseUnknown_var(QORMMUIServices::UIActiveObject());
  return QORI2DWFGeometry_var(QORBaseUnknown_var(object)) && !(open && qor::IsWithin(object, open));
}

int QORPrtPartCmdAvailability::IsAvailable(const QORString& name, QORBaseUnknown* object) {
  if (!(name == "Delete") && !(name == "Cut")) return 1;
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!object || !editor || !editor->GetCSO()) return 0;
  if (editor->GetCSO()->GetSize() > 1) return 1;
  return !BelongsToClosedSketch(object) && !IsProtected(object) && !object->GetImpl()->IsEqual(GetImpl());
}
