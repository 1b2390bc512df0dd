// One early release kept bodies that were pasted with a link without a record of their imports. They get it when their
// document is opened.
#include "PartFacets/interfaces/QORIUpgrade.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/import/links/import_trace.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfInternalImportFactory.h"
#include "features/QORIContainer.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecObject.h"
#include "features/QORIStoredProjectFlag.h"

QOR_IMPORT_TRACE(toolUpgradeTrace);

class QORMfPrtToolUpgrade : public qor::Answers<qor::Object, QORIUpgrade> {
  QOR_CLASS(QORMfPrtToolUpgrade, QORBaseUnknown)
  int Upgrade() override;
};

static bool WasSavedByThatRelease(const QORIStoredProjectFlag_var& container) {
  QORListValQORUnicodeString flags = container ? container->GetStoredFlags() : QORListValQORUnicodeString();
  return flags.Size() == 1 && flags[1] == "Part JWR1 WEEK 52 livraison 19 decembre";
}

// What the body is a copy of; empty for one that was made from a start-up.
static QORISpecObject_var SourceBodyOf(const QORISpecObject_var& body) {
  QORISpecObject_var source = body->GetReference();
  return source && source->GetReference() ? source : nullptr;
}

extern "C" int QORMfPrtToolUpgradePreCond(QORBaseUnknown* body, const GUID* wanted) {
  if (!(*wanted == QORIUpgrade::ClassId())) return 0;
  QORISpecObject_var tool = body;
  return WasSavedByThatRelease(tool->GetFeatContainer()) && SourceBodyOf(tool);
}

QOR_REGISTER(QORMfPrtToolUpgrade, CodeExtension, "RidadudovaZavuzaz", "MechanicalTool")
QOR_ANSWERS_IF(QORMfPrtToolUpgrade, QORIUpgrade, QORMfPrtToolUpgradePreCond)

int QORMfPrtToolUpgrade::Upgrade() {
  QORISpecObject_var tool = GetImpl(), solid = QORIMechanicalTool_var(tool)->GetFirstShapeFeature();
  toolUpgradeTrace(tool, " -> tool : phase d upgrade ");
  toolUpgradeTrace(" nom du solid associatif : ", solid);
  tool->AddAttribute(MaListOfImports, tk_list, tk_specobject, sp_NEUTRAL)->SetSpecObject(solid);
  QORISpecAttrAccess_var source = SourceBodyOf(tool), import = solid;
  QORIMfInternalImportFactory_var factory = tool->GetFeatContainer();
  if (!source || !import || !factory) return 0;
  QORISpecObject_var result = source->GetSpecObject(QORKeySetMechMod::GetKeyMechanicalToolResultOUT(source));
  toolUpgradeTrace(" -> instance de tool => recherche de la reference  ");
  toolUpgradeTrace("nom du solid de reference :", result);
  QORISpecObject_var input = factory->CreateMfInput(result);
  toolUpgradeTrace(" nom du MfInput : ", input);
  import->SetSpecObject(QORKeySetMechMod::GetKeyGeometricalElement3DFromExternalSpecification(import), input);
  toolUpgradeTrace(" Upgrade done ");
  return 0;
}
