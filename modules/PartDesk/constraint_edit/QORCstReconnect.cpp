// How the elements of constraints in a part and its sketches are named, lit up and replaced.
#include "PartDesk/constraint_edit/QORCstPrtReconnectFilter.h"
#include "PartDesk/constraint_edit/bond_desk.h"
#include "PartDesk/interfaces/QORICstReconnect.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "commands/agents/QORPathElementAgent.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DImportOperator.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "products/QORIProduct.h"

class QORCstReconnect : public qor::Answers<qor::Object, QORICstReconnect> {
  QOR_CLASS(QORCstReconnect, QORBaseUnknown)

  QORUnicodeString GetEltDisplayName(const QORBaseUnknown_var& element) override;

  QORIProduct_var GetProductContext(QORPathElement*) override { return nullptr; }

  QORPathElement* GetEltHighlightPath(const QORIProduct_var&, const QORBaseUnknown_var& element) override {
    QORIMechanicalFeature_var feature = element;
    QORPathElement place = QORMMUIServices(element).Place();
    return feature ? feature->BuildPathElement(&place, nullptr) : nullptr;
  }

  QORPathElementAgent* CreateSelectionAgent() override;

  QORAcquisitionFilter* CreateReconnectFilter(const QORIProduct_var&) override {
    return new QORCstPrtReconnectFilter(GetImpl());
  }

  void SetReconnectNumber(QORAcquisitionFilter* filter, int number) override {
    if (auto* own = dynamic_cast<QORCstPrtReconnectFilter*>(filter)) own->SetReconnectNumber(number);
  }
};
QOR_REGISTER(QORCstReconnect, DataExtension, "RidadudovaZavuzazUI", "ConstraintPRT", "ConstraintDYS")
QOR_ANSWERS(QORCstReconnect, QORICstReconnect)

static QORUnicodeString NameOfElement(const QORISpecObject_var& element) {
  QORIAlias_var named = element;
  return named ? named->GetAlias() : element->GetDisplayName();
}

// Geometry in a sketch that follows geometry in space is told with its source, a face or edge with its feature.
QORUnicodeString QORCstReconnect::GetEltDisplayName(const QORBaseUnknown_var& given) {
  QORISpecObject_var element = given;
  if (!element) return "";
  QORUnicodeString name = NameOfElement(element);
  auto add = [&](const QORISpecObject_var& source) {
    if (source) name += "\\" + NameOfElement(source);
  };
  if (QORI2DImportedGeometry_var imported = element) {
    QORI2DImportOperator_var source = imported->GetImportOperator();
    add(source);
    QORListValQORBaseUnknown_var inputs = source ? source->GetInputs() : QORListValQORBaseUnknown_var();
    if (inputs.Size()) {
      element = inputs[1];
      add(element);
    }
  }
  if (QORIMfBRep_var selection = element) add(selection->GetSupport());
  return name;
}

QORPathElementAgent* QORCstReconnect::CreateSelectionAgent() {
  QORI2DConstraint_var inSketch = GetImpl();
  QORPathElementAgent* agent = qor::NewElementAgent(inSketch ? inSketch->GetSketch() : nullptr, "GeomSel");
  if (inSketch) agent->AddElementType("QORI2DWFGeometry");
  for (const char* type : {"QORPoint", "QORLine", "QORIREdge", "QORPlane", "QORIRSur", "QORGeometry"})
    agent->AddElementType(type);
  agent->SetBehavior(0x800820);  // a pick, shown while it is the value
  return agent;
}
