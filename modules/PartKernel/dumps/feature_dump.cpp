// The full dump of one feature, section by section.
#include <memory>

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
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
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecAttribute.h"
#include "features/QORISpecObject.h"
#include "geometry/QORGeometry.h"
#include "naming/QORBrpScope.h"
#include "system/errors.h"

using Feature = QORISpecObject_var;
using Attributes = QORListValQORISpecAttribute_var;

static QORMfTrace& out() { return QORMfTrace::trace; }

static void Title(const char* text) { out() << comment << text << endl; }

static void Name(const char* text, const Feature& feature, const char* behind = "") {
  out() << text;
  QORMfBRepDump::DumpFTR(feature, 0);
  out() << behind;
}

static void NameInLine(const char* text, const Feature& feature, const char* behind = "") {
  Name(text, feature, behind);
  out() << endl;
}

// --- State ---

static Feature VisibleOf(const Feature& hidden) {
  Feature visible;
  if (QORIMfHiddenGeomElt_var element = hidden) element->GetVisibleElement(visible);
  return visible;
}

static void DumpState(const Feature& feature) {
  QORISlaveGeometry_var slave = feature;
  QORIUpdateError_var errors = feature;
  if (QORIMechanicalProperties_var activity = feature)
    out() << (activity->IsInactive() ? " <Inactived> " : " <Actived> ");
  out() << (feature->IsUpToDate(nullptr) ? " <Updated> " : " <NotUpdated> ");
  if (errors && errors->TestExistingUpdateError()) out() << " <UpdateERROR> ";
  if (QORIMfHiddenGeomElt_var(feature)) out() << " <Hidden> ";
  if (slave && slave->IsSlave()) out() << " <Slave> ";
  out() << white << " {" << feature->IsA() << "," << static_cast<const void*>(feature->GetImpl()) << "}" << endl;
  NameInLine(". father   : ", feature->GetFather());
}

static void DumpMaster(const Feature& feature) {
  QORISlaveGeometry_var slave = feature;
  bool isHidden = !!QORIMfHiddenGeomElt_var(feature);
  if (slave && slave->IsSlave()) {
    Feature master = slave->IsSlaveTo();
    if (!QORIMfHiddenGeomElt_var(master)) return NameInLine(". --> Slave Feature  [Master Feature : ", master, " ] ");
    Name(". --> Slave Feature  [Master Feature : (Hidden) ", master, " , ");
    return NameInLine("(visible) ", VisibleOf(master), " ]");
  }
  if (isHidden)
    return NameInLine(
        slave ? ". --> Hidden Master Feature  [Visible Feature : " : ". --> Hidden Feature  [Visible Feature : ",
        VisibleOf(feature), " ]");
  if (slave) Title("--> Master Feature ");
}

static void DumpTool(const Feature& feature) {
  QORIMfSolidBodyAccess_var solid = feature;
  if (!solid) return;
  QORBaseUnknown_var body;
  solid->GetSolidBody(body);
  NameInLine(".  Associated Tool : ", body);
}

// --- Results ---

static void DumpScopes(const Feature& feature, int scopeCode) {
  static const char* const reasons[] = {nullptr, " --- INFO --- no direct scope ",
                                        " --- INFO --- scope not yet created ",
                                        " --- INFO ---  not used Foldplate feature without scope "};
  auto explain = [&] {
    if (reasons[scopeCode]) Title(reasons[scopeCode]);
  };
  auto show = [](QORBrpScope* scope) {
    out() << comment;
    QORMfBRepDump::DumpGN(scope);
    out() << endl;
  };
  QORBrpScope* direct = QORMfBRepUtils::GetFeatureScope(feature, nullptr);
  direct ? show(direct) : explain();
  QORIGeometricalElement_var element = feature;
  if (!element) return;
  QORBrpScope* own = element->GetScope();
  if (own && own != direct) show(own);
  if (own) return;
  if (scopeCode == 1) {
    out() << comment << comWarning << " no associated scope " << endl;
  } else {
    explain();
  }
}

static void DumpResults(const Feature& feature, int scopeCode) {
  std::unique_ptr<QORListValQORBaseUnknown_var> values(feature->GetImplementationValue(QORGeometry::ClassName()));
  if (values && values->Size()) {
    Title("--- Implementation value ----------------------");
    out() << comment << "implementation value (" << values->Size() << " ) :"
          << "[";
    for (int i = 1; i <= values->Size(); ++i) out() << (i > 1 ? "," : "") << QORMfGetTag((*values)[i]);
    out() << "]" << endl;
  } else if (scopeCode == 1) {
    out() << comment << red << comWarning << yellow << " No Geometries Result associated" << endl;
  }
  if (QORGeometry_var geometry = feature) QORMfBRepDump::DumpGEO("delegated geometry", geometry);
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
  if (attributes.Size()) Title(title);
  for (const QORISpecAttribute_var& attribute : attributes) QORMfBRepDump::DumpAttr(attribute);
}

static void DumpShapesBelow(const Feature& feature) {
  QORIDescendants_var father = feature;
  if (!father) return;
  QORListValQORISpecObject_var children;
  father->GetDirectChildren(QORIShapeFeatureBody::ClassName(), children);
  children.RemoveValue(QORMfBRepUtils::GetResultFeature(feature));
  if (children.Size()) Title("--- Childrens (ShapeFeature Only) --------------------------------------");
  for (const Feature& child : children) {
    NameInLine("", child);
    for (const QORISpecAttribute_var& attribute : ShapeAttributes(child)) QORMfBRepDump::DumpAttr(attribute);
  }
}

static void DumpInputsAndOutputs(const Feature& feature) {
  Attributes inputs, outputs, others;
  if (QORIShapeInOutAccess_var shape = feature) {
    Title("--- Attributs IN_OUT -----------------------------");
    Feature before;
    QORBaseUnknown_var result;
    shape->GetPreviousShapeFeature(before);
    shape->GetResultOUTFeature(result);
    if (before) Name(". Feat IN : ", before);
    if (result) Name(". Feat OUT : ", result);
    if (before || result) out() << endl;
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
  if (!attribute) return Title("   attribut : *** Null Pointer *** ");
  QORError* error = qor::Guard([&] {
    Feature owner = attribute->GetOwner();
    QORISpecAttrAccess_var access = owner;
    if (QORISpecAttrKey_var key = access ? access->GetKey(attribute->GetName()) : nullptr) DumpAttr(key, owner);
  });
  if (error) DumpERR("DumpAttr", error);
  Flush(error);
}

// Follows the attribute over the first link to the last one; answers the value there. One link alone tells enough.
static Feature DumpLinks(const QORISpecAttrAccess_var& access, QORISpecAttrKey* key) {
  Feature holder, last;
  QORISpecAttrKey_var link = access->GetReferred(key, holder), end = access->GetFinal(key, last);
  if (!link) return access->GetSpecObject(key);
  auto show = [](const QORISpecAttrKey_var& at, const Feature& object, const char* unknown) {
    out() << " ---> " << at->GetName();
    object ? Name(" [", object, "]") : void(out() << unknown);
  };
  show(link, holder, " [*** Unknown Obj ***]");
  if (!holder || !end || (last == holder && end->GetName() == link->GetName())) return nullptr;
  show(end, last, " [*** Unknown FinalObj ***]");
  return last ? QORISpecAttrAccess_var(last)->GetSpecObject(end) : nullptr;
}

void QORMfBRepDump::DumpAttr(QORISpecAttrKey* key, const QORISpecObject_var& owner) {
  QORError* error = qor::Guard([&] {
    if (!key) {
      out() << yellow << " *** WARNING ***  attribut Support Invalide " << endl;
      return;
    }
    out() << comment << "   --> " << key->GetName();
    Name(" [", owner, "]");
    QORISpecAttrAccess_var access = owner;
    if (!access || !access->TestAttributeValue(key)) {
      out() << comment << "*** Not Valuated ***";
    } else if (Feature value = DumpLinks(access, key)) {
      Name(" ---> : ", value);
    }
    out() << endl;
  });
  if (error) DumpERR("DumpAttr", error);
  Flush(error);
}

// --- Imports and shapes ---

static void DumpImport(const Feature& feature) {
  QORIMechanicalImport_var import = feature;
  if (!import) return;
  Title("--- Import --------------------------------");
  out() << comment << (import->IsImported() ? " <Imported, " : " <NotImported, ")
        << (import->IsResultSynchronized() ? "Synchronized> " : "NotSynchronized> ");
  Feature selected = import->GetSelectedFeatureInSourceProduct();
  Name(". ImportedFrom           : ", import->GetImportedFrom());
  Name(". RelayFeature           : ", import->GetRelayFeature());
  Name(". ProductInWork          : ", import->GetProductInWork());
  Name(". SourceProduct          : ", import->GetSourceProduct());
  Name(". SelFtrInSourceProduct  : ", selected);
  Name(" (father : ", selected ? selected->GetFather() : nullptr, ")");
}

static void DumpProperties(const Feature& feature) {
  QORIShapeFeatureProperties_var shape = feature;
  if (!shape) return;
  Title("--- Properties --------------------------------");
  out() << comment << "isAContextualFeature : " << shape->IsAContextualFeature()
        << " IsAFreeFormFeature : " << shape->IsAFreeFormFeature() << " Polarity : " << shape->GetPolarity() << endl;
  QORMfBRepDump::DumpFTRS(" FavoriteSkecthes   ", shape->GiveMeYourFavoriteSketches());
  QORMfBRepDump::DumpFTRS(" BRepSpecifications ", shape->GiveMeYourBRepSpecifications());
}

void QORMfBRepDump::DumpFeature(QORISpecObject_var feature, int) {
  static constexpr const char* title = "--- Dump Feature --------------------------------";
  out().Margin(0);
  out() << endl << enter << title << endl << comment;
  QORError* error = qor::Guard([&] {
    DumpFTR(feature, 0);
    if (!feature) return;
    int scopeCode = QORMfBRepUtils::IsElemWithScope(feature);
    DumpState(feature);
    DumpMaster(feature);
    DumpTool(feature);
    DumpScopes(feature, scopeCode);
    DumpResults(feature, scopeCode);
    DumpShapesBelow(feature);
    DumpInputsAndOutputs(feature);
    DumpImport(feature);
    DumpProperties(feature);
  });
  if (error) {
    out() << leave << comError << " Dump Feature  (Catchee)" << endl << endl;
  } else {
    out() << leave << title << endl << endl;
  }
  Flush(error);
}
