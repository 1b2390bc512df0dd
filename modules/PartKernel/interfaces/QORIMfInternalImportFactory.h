#pragma once
// Single steps of import creation.
#include "NumKit/QORMathTransformation.h"
#include "system/component.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIProduct)
QOR_DECLARE(QORISpecObject)
class QORPathElement;

class QORIMfInternalImportFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfInternalImportFactory, QORBaseUnknown, "fef136a2-9450-11d2-adf6-00805f9ba2f6",
                "RidadudovaZavuzaz")
  virtual QORISpecObject_var CreateImportFromSubElement(QORPathElement* selection, int associative,
                                                        QORPathElement* active) = 0;
  virtual QORISpecObject_var CreateImportFromGeometry(QORPathElement* selection, int associative,
                                                      QORPathElement* active) = 0;
  virtual QORISpecObject_var CreateImportFromGeometricalElement(QORPathElement* selection, int associative,
                                                                int withResult, QORPathElement* active, int insert) = 0;
  virtual QORISpecObject_var CreateImportFromTool(QORPathElement* selection, int associative, int unused,
                                                  QORPathElement* active) = 0;
  virtual QORISpecObject_var CreateImportFromReference(QORPathElement* selection, int associative,
                                                       QORPathElement* active, int insert) = 0;
  virtual QORISpecObject_var CreateContextualLink(QORPathElement* selection, QORPathElement* active) = 0;

  virtual int AssociateResultToImportedElement(const QORISpecObject_var& reference,
                                               QORMathTransformation* transformation, QORISpecObject_var imported) = 0;
  virtual QORIProduct_var GetCommonProduct(QORPathElement* selection, QORPathElement* active) = 0;
  virtual QORIProduct_var GetContextProduct(QORPathElement* active) = 0;
  virtual QORIProduct_var GetSelectedProduct(QORPathElement* selection) = 0;
  virtual QORMathTransformation ComputePositioningMatrixFromProduct(QORPathElement* selection,
                                                                    QORIProduct_var product) = 0;
  virtual QORMathTransformation ComputePositioningMatrix(QORPathElement* selection, QORPathElement* active) = 0;

  virtual QORISpecObject_var GetMfInputStartUp(const QORIContainer_var& container) = 0;
  // refuses by throwing
  virtual HRESULT CheckSelection(QORPathElement* selection, QORPathElement* active) = 0;
  virtual QORISpecObject_var FindExistingImport(QORPathElement* selection) = 0;
  virtual QORISpecObject_var CreateMfInput(const QORISpecObject_var& productInput) = 0;
  virtual QORBody_var CreateTemporaryBody(QORPathElement* selection, QORPathElement* active) = 0;
};
QOR_HANDLE(QORIMfInternalImportFactory)
