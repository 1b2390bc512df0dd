#pragma once
// Makes datums: features with a given geometry, without inputs and never updated.
#include "PartKernel/interfaces/QORIDatumFactory.h"

QOR_DECLARE(QORGeometry)

class QORMfDatumFactory : public qor::Answers<qor::Object, QORIDatumFactory> {
  QOR_CLASS(QORMfDatumFactory, QORBaseUnknown)
  // Empty when the selection lies in the target's own product.
  QORISpecObject_var ImportElement(QORPathElement* target, QORPathElement* selection,
                                   const char* interfaceName) override;
  QORISpecObject_var ImportSelection(QORPathElement* target, QORPathElement* selection) override;

  QORISpecObject_var CreateNamedDatum(const QORUnicodeString& name, QORListValQORBaseUnknown_var* geometry) override;
  QORISpecObject_var CreateDatum(QORListValQORBaseUnknown_var* geometry) override;
  // Explicit elements, in no tool yet.
  QORISpecObject_var CreateDatumPoint(QORListValQORBaseUnknown_var* geometry) override;
  QORISpecObject_var CreateDatumLine(QORListValQORBaseUnknown_var* geometry) override;
  QORISpecObject_var CreateDatumPlane(QORListValQORBaseUnknown_var* geometry) override;

  QORISpecObject_var CreateDatumCopy(const QORINewDuplicate_var& element, const QORIContainer_var& container) override;
  QORListValQORISpecObject_var CreateDatumCopies(const QORINewDuplicate_var& element,
                                                 const QORIContainer_var& container,
                                                 QORListValQORBaseUnknown_var* duplicated) override;

 private:
  QORISpecObject_var Instanciate(const QORUnicodeString& type, const QORUnicodeString& name);
  QORISpecObject_var CreateFor(const QORBaseUnknown_var& result, const QORUnicodeString& name);
  QORISpecObject_var CreateOldSolid(const QORINewDuplicate_var& element, const QORIContainer_var& container,
                                    QORListValQORBaseUnknown_var* duplicated);
  QORISpecObject_var CreateOld(const QORINewDuplicate_var& element, const QORGeometry_var& geometry);
  void PlaceInTool(const QORISpecObject_var& datum);
};
