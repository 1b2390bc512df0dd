#pragma once
// A material as it lies on a support: a link to it and a position.
#include "features/QORISpecObject.h"
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORIMaterialFeature)

class QORMathTransformation;

class QORIPositionedMaterial : public QORBaseUnknown {
  QOR_INTERFACE(QORIPositionedMaterial, QORBaseUnknown, "c2de3380-6ee9-59d5-999e-50e469809c81", "MaterialInterfaces")
  virtual void SetMaterial(QORIMaterialFeature* material) = 0;  // null: none. One without icon is not taken
  virtual QORIMaterialFeature* GetMaterial() = 0;  // with a reference for the caller; null also for a broken link

  virtual void SetPosition(const QORMathTransformation& position) = 0;
  virtual void ApplyTransformation(const QORMathTransformation& move) = 0;  // after the position that it has
  virtual QORMathTransformation GetPosition() = 0;

  // What other applications say of it, each under an identifier. One given twice is kept twice, and the first counts.
  virtual void AddApplicativeSpec(const QORUnicodeString& identifier, const QORISpecObject_var& spec) = 0;
  virtual QORISpecObject* GetApplicativeSpec(const QORUnicodeString& identifier) = 0;  // with a reference, or null
  virtual void RemoveApplicativeSpec(const QORUnicodeString& identifier) = 0;
  virtual QORListValQORISpecObject_var* ListApplicativeSpec() = 0;  // a new list for the caller, or null
};
QOR_HANDLE(QORIPositionedMaterial)
