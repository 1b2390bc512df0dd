// The full dump of one feature, section by section.

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/dumps/lines.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfHiddenGeomElt.h"
#include "PartKernel/interfaces/QORIMfSolidBodyAccess.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecAttribute.h"
#include "geometry/QORGeometry.h"

using namespace dumps;
using Feature = QORISpecObject_var;
using Attributes = QORListValQORISpecAttribute_var;

// --- State ---

static Feature VisibleOf(const Feature& hidden) {
  Feature visible;
  if (QORIMfHiddenGeomElt_var element = hidden) element->GetVisibleElement(visible);
  return visible;
}

static void DumpState(const Feature& feature) {
  QORISlaveGeometry_var slave = feature;
  QORIUpdateError_var errors = feature;
  if (QORIMechanicalProperties_var activity = feature) Write(activity->IsInactive() ? " <Inactived> " : " <Actived> ");
  Write(feature->IsUpToDate(nullptr) ? " <Updated> " : " <NotUpdated> ");
  if (errors && errors->TestExistingUpdateError()) Write(" <UpdateERROR> ");
  if (QORIMfHiddenGeomElt_var(feature)) Write(" <Hidden> ");
  if (slave && slave->IsSlave()) Write(" <Slave> ");
  Write(white, " {", feature->IsA(), ",", static_cast<const void*>(feature->GetImpl()), "}", endl);
  WriteLine("father   : ", Named{feature->GetFather()});
}

static void DumpMaster(const Feature& feature) {
  QORISlaveGeometry_var slave = feature;
  bool isHidden = !!QORIMfHiddenGeomElt_var(feature);
  if (slave && slave->IsSlave()) {
    Feature master = slave->IsSlaveTo();
    if (!QORIMfHiddenGeomElt_var(master))
      return WriteLine("--> Slave Feature  [Master Feature : ", Named{master}, " ] ");
    WriteLine("--> Slave Feature  [Master Feature : (Hidden) ", Named{master}, " , ", "(visible) ",
              Named{VisibleOf(master)}, " ]");
  } else if (isHidden) {
    WriteLine(slave ? "--> Hidden Master Feature  [Visible Feature : " : "--> Hidden Feature  [Visible Feature : ",
              Named{VisibleOf(feature)}, " ]");
  } else if (slave) {
    WriteLine("--> Master Feature ");
  }
}

static void DumpToolOf(const Feature& feature) {
  QORIMfSolidBodyAccess_var solid = feature;
  if (!solid) return;
  QORBaseUnknown_var body;
  solid->GetSolidBody(body);
  WriteLine(" Associated Tool : ", Named{Feature(body)});
}

// --- Results ---

static void DumpScopes(const Feature& feature, int scopeCode) {
  static const char* const reasons[] = {nullptr, " --- INFO --- no direct scope ",
                                        " --- INFO --- scope not yet created ",
                                        " --- INFO ---  not used Foldplate feature without scope "};
  constexpr int NeedsScope = 1;
  auto explain = [&] {
    if (reasons[scopeCode]) WriteLine(reasons[scopeCode]);
  };
  QORBrpScope* direct = QORMfBRepUtils::GetFeatureScope(feature, nullptr);
  direct ? void(QORMfBRepDump::DumpScope(direct, 0, 1, 0)) : explain();
  QORIGeometricalElement_var element = feature;
  if (!element) return;
  QORBrpScope* own = element->GetScope();
  if (own && own != direct) QORMfBRepDump::DumpScope(own, 0, 1, 0);
  if (!own) scopeCode == NeedsScope ? WriteLine(comWarning, " no associated scope ") : explain();
}

static void DumpResults(const Feature& feature, int scopeCode) {
  QORListValQORBaseUnknown_var values = qor::ResultsOf(feature, QORGeometry::ClassName());
  if (values.Size()) {
    WriteLine(yellow, "--- Implementation value ----------------------");
    Write(comment, "implementation value (", values.Size(), " ) :", "[");
    WriteList(values, [](const QORBaseUnknown_var& value) { Write(QORMfGetTag(value)); });
    Write("]", endl);
  } else if (scopeCode == 1) {
    WriteLine(red, comWarning, yellow, " No Geometries Result associated");
  }
  if (QORGeometry_var(feature)) QORMfBRepDump::DumpDelegatedGeometry(feature);
}

// --- Attributes ---

// Inputs and outputs that lead to a shape.
static bool LeadsToShape(const QORISpecAttribute_var& attribute) {
  TCKind kind = attribute->GetType();
  return attribute->GetQuality() != sp_NEUTRAL && (kind == tk_specobject || kind == tk_component) &&
         attribute->TestValue() && QORIShapeFeatureBody_var(attribute->GetSpecObject());
}

static Attributes ShapeAttributes(const Feature& feature) {
  Attributes found;
  for (const QORISpecAttribute_var& attribute : feature->ListAttributes())
    if (LeadsToShape(attribute)) found.Append(attribute);
  return found;
}

static void DumpAttributes(const char* title, const Attributes& attributes) {
  if (attributes.Size()) WriteLine(title);
  for (const QORISpecAttribute_var& attribute : attributes) QORMfBRepDump::DumpAttr(attribute);
}

static void DumpShapesBelow(const Feature& feature) {
  QORIDescendants_var father = feature;
  if (!father) return;
  QORListValQORISpecObject_var children;
  father->GetDirectChildren(QORIShapeFeatureBody::ClassName(), children);
  children.RemoveValue(QORMfBRepUtils::GetResultFeature(feature));
  if (children.Size()) WriteLine("--- Childrens (ShapeFeature Only) --------------------------------------");
  for (const Feature& child : children) {
    Write(Named{child}, endl);
    for (const QORISpecAttribute_var& attribute : ShapeAttributes(child)) QORMfBRepDump::DumpAttr(attribute);
  }
}

static void DumpInputsAndOutputs(const Feature& feature) {
  Attributes inputs, outputs, others;
  if (QORIShapeInOutAccess_var shape = feature) {
    WriteLine("--- Attributs IN_OUT -----------------------------");
    Feature before;
    QORBaseUnknown_var result;
    shape->GetPreviousShapeFeature(before);
    shape->GetResultOUTFeature(result);
    if (before) Write(comment, "Feat IN : ", Named{before});
    if (result) Write(comment, "Feat OUT : ", Named{Feature(result)});
    if (before || result) Write(endl);
    shape->AppendBodyINAttributes(inputs);
    shape->AppendResultOUTAttribute(outputs);
    DumpAttributes("Attributs IN :", inputs);
    DumpAttributes("Attributs OUT :", outputs);
  }
  for (const QORISpecAttribute_var& attribute : ShapeAttributes(feature))
    if (!inputs.Locate(attribute) && !outputs.Locate(attribute)) others.Append(attribute);
  DumpAttributes("--- Other Attributs (sp_in or sp_out linked to ShapeFeature) ---------------------------------",
                 others);
}

void QORMfBRepDump::DumpAttr(const QORISpecAttribute_var& attribute) {
  if (!attribute) return WriteLine("   attribut : *** Null Pointer *** ");
  Guarded("DumpAttr", [&] {
    Feature owner = attribute->GetOwner();
    QORISpecAttrAccess_var access = owner;
    if (QORISpecAttrKey_var key = access ? access->GetKey(attribute->GetName()) : nullptr) DumpAttr(key, owner);
  });
}

// Follows the attribute over the first link to the last one; answers the value there. One link alone tells enough.
static Feature DumpLinks(const QORISpecAttrAccess_var& access, QORISpecAttrKey* key) {
  Feature holder, last;
  QORISpecAttrKey_var link = access->GetReferred(key, holder), end = access->GetFinal(key, last);
  if (!link) return access->GetSpecObject(key);
  auto show = [](const QORISpecAttrKey_var& at, const Feature& object, const char* unknown) {
    Write(" ---> ", at->GetName());
    object ? Write(" [", Named{object}, "]") : Write(unknown);
  };
  show(link, holder, " [*** Unknown Obj ***]");
  if (!holder || !end || (last == holder && end->GetName() == link->GetName())) return nullptr;
  show(end, last, " [*** Unknown FinalObj ***]");
  return last ? QORISpecAttrAccess_var(last)->GetSpecObject(end) : nullptr;
}

void QORMfBRepDump::DumpAttr(QORISpecAttrKey* key, const QORISpecObject_var& owner) {
  Guarded("DumpAttr", [&] {
    if (key)
      Write(comment, "   --> ", key->GetName(), " [", Named{owner}, "]");
    else
      Write(yellow, " *** WARNING ***  attribut Support Invalide ", endl);
    QORISpecAttrAccess_var access = owner;
    if (!key || !access || !access->TestAttributeValue(key))
      Write(comment, "*** Not Valuated ***");
    else if (Feature value = DumpLinks(access, key))
      Write(" ---> : ", Named{value});
    Write(endl);
  });
}

// --- Imports and shapes ---

// What comes next ends the line.
static void DumpImport(const Feature& feature) {
  QORIMechanicalImport_var import = feature;
  if (!import) return;
  WriteLine(yellow, "--- Import --------------------------------");
  Feature selected = import->GetSelectedFeatureInSourceProduct();
  Write(comment, import->IsImported() ? " <Imported, " : " <NotImported, ",
        import->IsResultSynchronized() ? "Synchronized> " : "NotSynchronized> ");
  Write(comment, "ImportedFrom           : ", Named{import->GetImportedFrom()});
  Write(comment, "RelayFeature           : ", Named{Feature(import->GetRelayFeature())});
  Write(comment, "ProductInWork          : ", Named{import->GetProductInWork()});
  Write(comment, "SourceProduct          : ", Named{import->GetSourceProduct()});
  Write(comment, "SelFtrInSourceProduct  : ", Named{selected},
        " (father : ", Named{selected ? selected->GetFather() : nullptr}, ")");
}

static void DumpProperties(const Feature& feature) {
  QORIShapeFeatureProperties_var shape = feature;
  if (!shape) return;
  WriteLine(green, "--- Properties --------------------------------");
  WriteLine("isAContextualFeature : ", shape->IsAContextualFeature(),
            " IsAFreeFormFeature : ", shape->IsAFreeFormFeature(), " Polarity : ", shape->GetPolarity());
  QORMfBRepDump::DumpFTRS(" FavoriteSkecthes   ", shape->GiveMeYourFavoriteSketches());
  QORMfBRepDump::DumpFTRS(" BRepSpecifications ", shape->GiveMeYourBRepSpecifications());
}

void QORMfBRepDump::DumpFeature(QORISpecObject_var feature, int) {
  static constexpr const char* title = "--- Dump Feature --------------------------------";
  QORMfTrace::trace.Margin(0);
  Write(endl, yellow, enter, green, title, endl, comment);
  QORError* error = qor::Guard([&] {
    Write(Named{feature});
    if (!feature) return;
    int scopeCode = QORMfBRepUtils::IsElemWithScope(feature);
    DumpState(feature);
    DumpMaster(feature);
    DumpToolOf(feature);
    DumpScopes(feature, scopeCode);
    DumpResults(feature, scopeCode);
    DumpShapesBelow(feature);
    DumpInputsAndOutputs(feature);
    DumpImport(feature);
    DumpProperties(feature);
  });
  if (error)
    Write(leave, comError, " Dump Feature  (Catchee)", endl, endl);
  else
    Write(green, leave, green, title, endl, endl);
  Flush(error);
}
