#include "PartKernel/import/links/references.h"

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/import/links/import_trace.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecAttrAccess.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/QORISketchElement.h"
#include "products/QORIConnector.h"
#include "products/QORIPrdContextInput.h"
#include "products/QORIProduct.h"
#include "system/errors.h"

QOR_IMPORT_TRACE(referenceTrace);

QORISpecObject_var MasterOr(const QORISpecObject_var& feature) {
  QORISlaveGeometry_var output = feature;
  return output ? output->IsSlaveTo() : feature;
}

QORISpecObject_var AxisOfSketchOf(const QORISpecObject_var& element) {
  QORISketchElement_var drawn = element;
  QORISketch_var sketch = drawn ? drawn->GetSketch(QORISpecObject::ClassId()) : nullptr;
  return sketch ? sketch->GetAxis() : nullptr;
}

int StampOfReference(const QORISpecObject_var& reference) {
  QORISpecObject_var source = MasterOr(reference);
  if (!source) return 0;
  QORISpecObject_var axis = AxisOfSketchOf(source);
  return source->GetUpdateStamp() + (axis ? axis->GetUpdateStamp() : 0);
}

void RecordStampOfReference(const QORISpecObject_var& link, const QORISpecObject_var& reference) {
  int stamp = StampOfReference(reference);
  link->AddAttribute(RefUpdateStamp, tk_integer, sp_NEUTRAL)->SetInteger(stamp);
  referenceTrace("Stamp of the reference ", reference, " : ", stamp);
}

int ContextOfInput(const QORIProduct_var& product, const QORISpecObject_var& input) {
  int number = product && input ? product->ContextCount() : 0;
  while (number && !product->ListContextInputs(number).Locate(input)) --number;
  return number;
}

QORISpecObject_var InputOfLink(const QORISpecAttrAccess_var& link) {
  return link ? link->GetExternal(QORKeySetMechMod::GetKeyMfInputPrdInput(link)) : nullptr;
}

QORBaseUnknown_var RelayOfLink(const QORISpecAttrAccess_var& link) {
  QORISpecObject_var input = InputOfLink(link);
  QORIPrdContextInput_var context = input;
  if (!context) return input;
  QORIConnector_var connector;
  return context->GetConnector(connector) == S_OK ? connector : QORIConnector_var();
}

QORISpecObject_var FeatureBehindLink(const QORISpecAttrAccess_var& link) {
  QORBaseUnknown_var relay = RelayOfLink(link);
  QORIConnector_var connector = QORIPrdContextInput_var(InputOfLink(link)) ? relay : nullptr;
  if (!connector) return relay;
  QORMathTransformation identity;
  QORListValQORBaseUnknown_var picked = connector->Evaluate(QORISpecObject::ClassName(), &identity);
  QORBaseUnknown_var object = picked.Size() ? picked[1] : QORBaseUnknown_var(connector->GiveReferenceObject());
  if (!QORIBRepAccess_var(object)) return object;
  QORISpecObject_var feature;
  QORError* error = qor::Guard([&] { feature = QORMfGetSpecFromBRepConnector(object, 1); });
  if (error) referenceTrace("No feature behind the selection of ", QORISpecObject_var(link)->GetFather());
  Flush(error);
  return feature;
}

QORIMechanicalImport_var ImportBehind(const QORBaseUnknown_var& object) {
  if (QORIMechanicalImport_var import = object) return import;
  QORIMfBRep_var selection = object;
  return selection ? selection->GetSupport() : nullptr;
}

bool FollowsAnotherPart(const QORISpecObject_var& feature) {
  QORISpecAttribute_var attribute = feature->GetAttribute(MaExternalSpecification);
  QORISpecObject_var link = attribute ? attribute->GetSpecObject() : nullptr;
  return link && qor::LinksTo(link, QORIPrtPart::ClassName(), MaPrtAssemblyContext).Size();
}
