#pragma once
// Elements that copy the result of a reference: a feature of another part, or a body that was pasted as a linked
// result. An element is an import as long as it has a link ("FromExternalSpecification"), a feature of type "MfInput".
#include "NumKit/QORMathTransformation.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfImport.h"
#include "PartKernel/interfaces/QORIShapeDependent.h"
#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"

QOR_DECLARE(QORIPrdContextInput)

class QORMf3DGeometricalImport
    : public qor::Answers<qor::Object, QORIMechanicalImport, QORIMfImport, QORIShapeDependent> {
  QOR_CLASS(QORMf3DGeometricalImport, QORBaseUnknown)
  static QORMf3DGeometricalImport* Of(const QORBaseUnknown_var& import);  // null for other features

  // Where it comes from.
  QORBaseUnknown_var GetRelayFeature() override;   // a connector in an assembly, else the reference
  QORISpecObject_var GetProductInWork() override;  // as which the part took the import
  QORISpecObject_var GetSourceProduct() override;  // that holds the reference
  QORISpecObject_var GetImportedFrom() override;   // the body that was pasted, else the link
  QORISpecObject_var GetDirectlyImportedFrom() override;
  QORISpecObject_var GetSelectedFeatureInSourceProduct() override;
  int IsImported() override;
  // The body that was pasted as a linked result and lists this import; empty for imports of single elements.
  QORISpecObject_var GetLinkedTool() const;
  // The body of which that one is a copy; empty for imports of single elements.
  QORISpecObject_var GetSourceBody();
  // When the source body ends with another shape than before, or is in another file now, the link has to be led there:
  // swap is 1.
  QORISpecObject_var GetReferenceForSynchronization(int& swap);
  void FollowSourceBody();  // leads it there

  // Whether it shows the present result of the reference, and how it comes to do so. An error leaves it as it was.
  int IsResultSynchronized() override;
  void SynchronizeResult() override;
  HRESULT BreakLink() override;  // it stays as it is from now on

  HRESULT GetNameOfReference(QORUnicodeString& name) override;
  HRESULT IsReferencePublished(char* published) override;
  HRESULT IsConstructedFrom(QORBaseUnknown_var& from) override;

 private:
  QORISpecObject_var Self() const { return GetImpl(); }

  QORISpecObject_var Link() const;
  QORISpecObject_var Input() const;             // what the link holds; its document is opened if need be
  QORISpecAttribute_var PublishedName() const;  // empty unless the reference is a published element
  int IsResultSynchronizedByTimeStamps(const QORISpecObject_var& reference) const;
  QORMathTransformation ReadPositioningMatrix() const;
  QORMathTransformation PlaceOfSource();
  int IsContextualImport() const;

  void SynchronizeSimpleImport();
  void SynchronizeContextualImport();
  void CopyResultOf(const QORISpecObject_var& reference, const QORMathTransformation& move);
  void ShowBody(const QORBody_var& body);
  [[noreturn]] void RefuseMissingReference();
  void PropagateModification();

  void LeaveLinkedTool();
  void LeaveExternalReferences();
};
