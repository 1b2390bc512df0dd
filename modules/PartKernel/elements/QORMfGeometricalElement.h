#pragma once
// Features whose results bear names. The results (a body, or geometry) belong to the feature's scope in the naming
// graph of its part; the scope has a node for each named cell. A new result is a new scope.
#include "PartKernel/elements/QORMfGeom.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfScopeAccess.h"
#include "products/QORIMove.h"

class QORBrpGraph;

class QORMfGeometricalElement : public qor::Answers<QORMfGeom, QORIGeometricalElement, QORIMfScopeAccess, QORIMove> {
  QOR_CLASS(QORMfGeometricalElement, QORMfGeom)
  // Scope and nodes.
  QORBrpGraph* GetGraph() const;  // of the part, null outside of any
  QORBrpScope* GetScope() override;

  void SetScope(QORBrpScope*) override {}

  QORBrpScope* CreateScope(QORListValQORBaseUnknown_var* results) override;  // without nodes
  // Names each cell by its number in its body. A scope that is there already stays as it is.
  QORBrpScope* CreateScopeAndNodes(QORListValQORBaseUnknown_var* results) override;
  // The cells given are named by the keys given, the others by their number. There must be no scope yet.
  QORBrpScope* CreateScopeAndNodes(QORListValQORBaseUnknown_var& cells, QORListValQORUnicodeString& keys,
                                   const QORBody_var& body) override;
  QORBrpScope* CreateScopeAndNodes(const QORBody_var& body) override;
  void DeleteScope() override;  // never fails
  QORListValQORISpecObject_var GetBRepFeatures(const char* interfaceName) const override;

  // Results.
  int GetGeometricalType() override { return 0; }

  QORListValQORBaseUnknown_var* GetImplementationValue(const char* interfaceName) override;
  int SetImplementationValue(QORListValQORBaseUnknown_var*) override;  // only asks for a new build

  int UnsetImplementationValue() override { return 0; }

  QORBody_var GetBodyResult() override;
  QORGeometry_var GetGeometryResult() override;
  void CopyBodyResultOf(const QORISpecObject_var& source, const QORMathTransformation& move,
                        QORMfStoreProcReportNamingType naming) override;
  void CopyGeometryResultOf(const QORISpecObject_var& source, const QORMathTransformation& move) override;

  void GetCharacteristicPoints(QORMathPoint&, QORMathPoint&, QORMathPoint&) override {}

  void GetCharacteristicDirections(QORMathDirection&, QORMathDirection&, QORMathDirection&) override {}

  void Move(const QORMathTransformation& move) override;  // faces keep their very names
  QORListValQORBaseUnknown_var GetMovable() override;
  void GetFamily(QORListValQORISpecObject_var& family) override;  // and the selections on it

  // The feature answers as the geometry of its scope. The other forms are for open bodies: a body of one cell of the
  // dimension counts as the geometry of that cell.
  int RestoreDelegatedInterfaces() override;
  virtual int RestoreDelegatedInterfacesHSX(int dimension);
  virtual int GetDelegatedGeometryHSX(QORListValQORBaseUnknown_var* geometries, int dimension);
  // An element's geometry comes from its scope alone: these always refuse.
  int RestoreDelegatedInterfaces(const QORGeometry_var& geometry);
  int AddDelegatedGeometry(const QORGeometry_var& geometry);
  int RemoveDelegatedGeometry(const QORGeometry_var& geometry);

  // The results that a feature has before it gets new ones, or goes. When no scope shows them afterwards they leave the
  // geometry of the part, which would grow with every update; undo brings them back together with their scope.
  class FormerResults {
   public:
    explicit FormerResults(QORBrpScope* scope);  // may be null
    FormerResults(QORBrpGraph* graph, const QORISpecObject_var& feature);
    void RemoveUnused() const;

   private:
    QORBrpGraph* graph;
    QORListValQORBaseUnknown_var results;
  };

 protected:
  void DeleteResults() override;  // and their scope
  QORBrpGraph& NeedGraph() const;

 private:
  void ReplaceResult(const QORGeometry_var& geometry);
};
