#pragma once
// A material: a label, a comment, an icon, and what other applications say of it.
#include "features/QORISpecObject.h"
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORIFamilyFeature)

class QORPixelImage;

class QORIMaterialFeature : public QORBaseUnknown {
  QOR_INTERFACE(QORIMaterialFeature, QORBaseUnknown, "4a32cb22-83b8-5b74-8983-5a8d130db6a4", "MaterialInterfaces")
  virtual QORUnicodeString GetLabel() = 0;
  virtual void SetLabel(const QORUnicodeString& label) = 0;
  virtual QORUnicodeString GetComment() = 0;
  virtual void SetComment(const QORUnicodeString& comment) = 0;
  virtual QORIFamilyFeature* GetFamily() = 0;  // with a reference for the caller; null for a copy on a part

  virtual QORPixelImage* GetIcon() = 0;  // a new image for the caller, or null
  virtual void SetIcon(QORPixelImage* image) = 0;
  virtual void SetIconPosition(float x, float y) = 0;  // on the page of its family

  // What other applications say of it, each under an identifier. One given twice is kept twice, and the first counts.
  virtual void AddApplicativeSpec(const QORUnicodeString& identifier, const QORISpecObject_var& spec) = 0;
  virtual QORISpecObject* GetApplicativeSpec(const QORUnicodeString& identifier) = 0;  // with a reference, or null
  virtual void RemoveApplicativeSpec(const QORUnicodeString& identifier) = 0;
  virtual QORListValQORISpecObject_var* ListApplicativeSpec() = 0;  // a new list for the caller, or null
};
QOR_HANDLE(QORIMaterialFeature)
