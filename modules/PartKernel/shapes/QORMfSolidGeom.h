#pragma once
// Solids, and with them the shape features that make them. People switch them off and on: a parameter "Activity" of the
// feature says whether it is active, and one without that parameter is.
#include "PartKernel/elements/QORMf3DGeometricalElement.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfActivityRestore.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"

QOR_DECLARE(QORICkeParm)
class QORNotification;

inline constexpr const char* PrtAdd = "PrtAdd";  // polarity of what adds material

class QORMfSolidGeom : public qor::Answers<QORMf3DGeometricalElement, QORIMechanicalProperties, QORIMfActivityRestore,
                                           QORIAncestry, QORIShapeFeatureProperties> {
  QOR_CLASS(QORMfSolidGeom, QORMf3DGeometricalElement)
  // Activity. What takes it from another feature, or must stay, is always active.
  int IsInactive() const override;
  void Activate() override;
  void InActivate() override;
  virtual long GetActivityParameter(QORICkeParm_var& parameter);  // leaves the handle alone when there is none
  virtual long SetActivityParameter(QORICkeParm_var& parameter);  // makes it when there is none
  void RestoreActivitySubscription() override;
  void RespondingToChangeActivity(const char* event, void* data, QORNotification* change, void* own, long id);

  // Inactive solids show no scope. The result of the first form feature in a body shows that of the feature.
  QORBrpScope* GetScope() override;

  void SetScope(QORBrpScope*) override { MarkForRebuild(); }

  int GetGeometricalType() override { return 17; }

  // The result of a shape feature is its slave; the master is the topmost shape feature above it.
  int IsSlave() const override;
  QORISpecObject_var IsSlaveTo() const override;
  QORListValQORBaseUnknown_var GetAncestry() const override;  // the father and what the father was made on

  int IsAContextualFeature() const override { return 0; }

  int IsAFreeFormFeature() const override { return 0; }

  QORUnicodeString GetPolarity() const override { return PrtAdd; }

  QORListValQORISpecObject_var GiveMeYourFavoriteSketches() const override;
  QORListValQORISpecObject_var GiveMeYourBRepSpecifications() const override;

  int HasAnAxis(QORBaseUnknown_var) const override { return HasAnAxis(); }

  int HasAnAxis() const override { return 0; }

  QORMathPlane GetBoundingPlane(QORUnicodeString& side) const override;

  int CanBePatterned() const override { return 1; }
};
