#include "neighbours/materials/density.h"

#include "PartKernel/interfaces/QORIDensity.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecAttrAccess.h"
#include "features/journal/Journal.h"
#include "features/notices/notices.h"
#include "features/startups.h"
#include "knowledge/outside/QORIFeatureFactory.h"
#include "knowledge/outside/QORIMaterialSupport.h"
#include "knowledge/outside/QORKeySetMaterial.h"

// The names are those of the attribute and of the identifier, too.
static const char *const densityType = "MaterialDensity", *const densityName = "Density";

static const qor::CatalogBuilder densities(
    "Material.feat",
    [](const QORIContainer_var& catalog) {
      CreateStartUp(densityType, densityType, QORISpecObject::ClassName(), catalog, "", nullptr)
          ->AddAttribute(densityName, tk_double, sp_NEUTRAL);
    },
    1);

double neighbours::DensityOf(const QORIMaterialFeature_var& material) {
  QORISpecObject_var density = material ? qor::Take(material->GetApplicativeSpec(densityName)) : nullptr;
  return density ? density->GetAttribute(densityName)->GetDouble() : 0;
}

// What is remembered is no step of people, and no reason to save: it is written with what they change.
double neighbours::DensityWhereItLies(const QORIPositionedMaterial_var& lying) {
  QORISpecAttrAccess_var access = lying;
  if (!access || !access->TestAttributeValue(QORKeySetMaterial::GetKeyPositionedMaterialMaterialLink(access))) return 0;
  features::Journal::Pause pause;
  const QORISpecAttribute_var known = QORISpecObject_var(lying)->AddAttribute(densityName, tk_double, sp_NEUTRAL);
  const QORIMaterialFeature_var material = qor::Take(lying->GetMaterial());
  if (const double now = DensityOf(material); material && now != known->GetDouble()) known->SetDouble(now);
  return known->GetDouble();
}

void neighbours::SetDensity(const QORIMaterialFeature_var& material, double value) {
  QORISpecObject_var density = qor::Take(material->GetApplicativeSpec(densityName));
  if (!density) {
    QORIFeatureFactory_var factory = QORISpecObject_var(material)->GetFeatContainer();
    density = factory->CreateFeature(densityName, densityType);
    material->AddApplicativeSpec(densityName, density);
  }
  density->GetAttribute(densityName)->SetDouble(value);
  QORModify notice(density->GetImpl(), QORModify::ClassId());
  if (QORIModelEvents_var events = density) events->Dispatch(notice);
}

// A part weighs what its material does.
class QORPartDensity : public qor::Answers<qor::Object, QORIDensity> {
  QOR_CLASS(QORPartDensity, QORBaseUnknown)

  double GetDensity() override {
    QORIMaterialSupport_var part = GetImpl();
    return part ? neighbours::DensityWhereItLies(qor::Take(part->GetMaterial())) : 0;
  }
};
QOR_REGISTER(QORPartDensity, DataExtension, "Material", "MechanicalPart")
QOR_ANSWERS(QORPartDensity, QORIDensity)
