#pragma once
// Makes imports: elements of a part that copy what was selected elsewhere, as a rule in another part of the assembly.
// An associative import keeps a link to its source, a feature of type "MfInput"; in an assembly that holds an input of
// the part's context, which leads to the source by a connector.
//
// An import consists of several features in up to two documents. One that fails half way leaves none of them, see
// Unfinished.h.
#include "PartKernel/interfaces/QORIMechanicalImportFactory.h"
#include "PartKernel/interfaces/QORIMfInternalImportFactory.h"
#include "features/QORISpecObject.h"

QOR_DECLARE(QORIMfBodyFactory)
QOR_DECLARE(QORPathElement)
class Unfinished;

class QORMfImportFactory : public qor::Answers<qor::Object, QORIMechanicalImportFactory, QORIMfInternalImportFactory> {
  QOR_CLASS(QORMfImportFactory, QORBaseUnknown)
  using Feature = QORISpecObject_var;
  using Path = QORPathElement;

  // The interface by which the selection is wanted decides what is made. An element that is imported already is not
  // imported again.
  Feature CreateAssociativeImport(Path* selection, const char* wantedInterface, Path* active) override;
  Feature CreateNonAssociativeImport(Path* selection, const char* wantedInterface, Path* active) override;

  Feature CreateImportFromSubElement(Path* selection, int associative, Path* active) override;
  Feature CreateImportFromGeometry(Path* selection, int associative, Path* active) override;
  Feature CreateImportFromGeometricalElement(Path* selection, int associative, int withResult, Path* active,
                                             int insert) override;
  // A new body, with an import of each feature that the selected one exports.
  Feature CreateImportFromTool(Path* selection, int associative, int, Path* active) override;
  Feature CreateImportFromReference(Path* selection, int associative, Path* active, int insert) override;

  // The feature and its result (import_results.cpp).
  int AssociateResultToImportedElement(const Feature& reference, QORMathTransformation* move, Feature import) override;
  QORBody_var CreateTemporaryBody(Path* selection, Path* active) override;

  // Whether and from where in the assembly (import_context.cpp). Without an active path, the part edited is that of the
  // factory.
  HRESULT CheckSelection(Path* selection, Path* active) override;
  Feature FindExistingImport(Path* selection) override;
  QORIProduct_var GetCommonProduct(Path* selection, Path* active) override;
  QORIProduct_var GetContextProduct(Path* active) override;
  QORIProduct_var GetSelectedProduct(Path* selection) override;
  QORMathTransformation ComputePositioningMatrix(Path* selection, Path* active) override;
  QORMathTransformation ComputePositioningMatrixFromProduct(Path* selection, QORIProduct_var product) override;

  // Links (import_links.cpp).
  Feature CreateContextualLink(Path* selection, Path* active) override;
  Feature CreateMfInput(const Feature& productInput) override;
  Feature GetMfInputStartUp(const QORIContainer_var& container) override;

 private:
  Feature Part() const;
  QORIMfBodyFactory_var Bodies() const;
  Feature Make(const QORUnicodeString& startUp, const Feature& reference = nullptr) const;
  Feature MakeSolid(const Feature& reference = nullptr) const;
  void Place(const Feature& import, Unfinished& made) const;

  Feature CreateImport(Path* selection, const char* wanted, int associative, Path* active);
  void Finish(const Feature& import) const;
  Feature ImportBody(const QORBody_var& body, const QORBaseUnknown_var& source, Path* selection, int associative,
                     Path* active);
  Feature InstantiateFromReference(const Feature& reference) const;
  Feature InstantiateFromBody(const QORBody_var& body, const QORBaseUnknown_var& selected) const;

  QORListValQORISpecObject_var ListImportsOf(Path* selection) const;
  Feature FindExistingImport(Path* selection, Path* active);  // that lies where the selection is seen

  // The path to the selection where the part stands in that context; 0 is outside of an assembly. Empty when it stands
  // otherwise there.
  QORPathElement_var SeenIn(int context, Path* selection, Path* active);
  int ChooseContext(Path* selection, Path* active, QORPathElement_var& seen);  // for a new link

  void CheckCycle(QORListValQORISpecObject_var parts, const Feature& edited) const;
  Feature LinkInAssembly(Path* selection, Path* active, Unfinished& made);
  Feature CreateLocalInput(Path* selection);
  int BuildAssociativity(const Feature& import, const Feature& input, Path* selection);
  void MarkImport(const Feature& import) const;
};
