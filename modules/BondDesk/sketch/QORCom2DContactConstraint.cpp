// Makes two elements of a sketch touch: concentric, one on the other, or tangent.
#include <algorithm>

#include "BondDesk/sketch/QORCom2DConstraint.h"
#include "commands/workshops/factory.h"

class QORCom2DContactConstraint : public QORCom2DConstraint {
 public:
  QORCom2DContactConstraint() : QORCom2DConstraint("2DContactConstraint") {}

  unsigned char IsNotSameElement(QORDialogAgent* agent, void*) override;

  unsigned char IsASymmetricableSet(void*) override { return 0; }

  unsigned char IsAMiddlePointSet(void*) override { return 0; }

  unsigned char CreateMonoParCst() override { return 0; }

  unsigned char CreateBiParCst() override;
};
QOR_COMMAND(QORCom2DContactConstraint)

static constexpr int contactTypes[] = {QOR2DCstType_Concentric, QOR2DCstType_On, QOR2DCstType_Tangent};

// Takes only what can touch the first element, or does so already.
unsigned char QORCom2DContactConstraint::IsNotSameElement(QORDialogAgent* given, void*) {
  if (!IsNewElement(given)) return 0;
  auto* agent = dynamic_cast<QORFeatureAgent*>(given);
  if (!agent || !_Analysis) return 0;
  auto valueOf = [&](QORFeatureAgent* former) -> QORBaseUnknown_var {
    return former != agent && former->GetValue() ? former->GetElementValue() : nullptr;
  };
  QORBaseUnknown_var candidate = agent->GetElementValue(), first = valueOf(_Element1), second = valueOf(_Element2);
  for (int type : contactTypes) {
    int allowed = 0;
    QORI2DConstraint_var existing;
    if (_Analysis->CheckDefinition(candidate, first, second, type, allowed, existing) == S_OK && (existing || allowed))
      return 1;
  }
  return 0;
}

unsigned char QORCom2DContactConstraint::CreateBiParCst() {
  Trace("CreateBiParCst");
  for (int type : ListTypes({_Element1->GetElementValue(), _Element2->GetElementValue(), nullptr}))
    if (std::ranges::find(contactTypes, type) != std::end(contactTypes)) return CreateCst(type, _Element1, _Element2);
  return 0;
}
