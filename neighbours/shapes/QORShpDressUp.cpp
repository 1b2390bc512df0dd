// Edges of the body that are cut or rounded, with the same size everywhere.
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/ZALVOConstRadEdgeFillet.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIREdge.h"
#include "PartKernel/shapes/QORMfContextualFeatureExt.h"
#include "features/stored_values.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORCell.h"
#include "neighbours/build_step.h"
#include "neighbours/shapes/ShapeBuild.h"
#include "neighbours/shapes/ShapeScript.h"
#include "neighbours/shapes/dressed_planes.h"
#include "neighbours/shapes/parameters.h"
#include "neighbours/shapes/paste_place.h"
#include "neighbours/shapes/resolve_edges.h"
#include "products/QORIMove.h"

class QORShpDressUp : public QORMfContextualFeatureExt {
  QOR_CLASS(QORShpDressUp, QORMfContextualFeatureExt)
  QORISpecObject* Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) override;
  int Build() override;

  int IsAContextualFeature() const override { return 1; }

  QORListValQORISpecObject_var GiveMeYourBRepSpecifications() const override;

  QORListValQORISpecObject_var GiveMeYourFavoriteSpecifications() const override {
    return GiveMeYourBRepSpecifications();
  }

  QORListValQORBaseUnknown_var GetAncestry() const override;  // the shapes that made the edges, which carry its faces
  int IsElementValidForPaste(QORPathElement* path) const override;  // another edge, or the end of a body
};
QOR_REGISTER(QORShpDressUp, DataExtension, "PartDesignInterfaces", "Chamfer", "Fillet")
QOR_ANSWERS(QORShpDressUp, QORISpecObject)
QOR_ANSWERS(QORShpDressUp, QORIAncestry)

class QORShpFilletScriptObject : public neighbours::ShapeScript<ZALVOConstRadEdgeFillet> {
  QOR_CLASS(QORShpFilletScriptObject, QORBaseObject)
};
QOR_REGISTER(QORShpFilletScriptObject, DataExtension, "PartDesignInterfaces", "Fillet")
QOR_ANSWERS(QORShpFilletScriptObject, ZALVOConstRadEdgeFillet)

QORISpecObject* QORShpDressUp::Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) {
  QORISpecObject* made = QORMfContextualFeatureExt::Instanciate(name, container, flag);
  neighbours::NeedParameters(made);
  return made;
}

QORListValQORISpecObject_var QORShpDressUp::GiveMeYourBRepSpecifications() const {
  return qor::FeaturesIn(GetAttribute("Edges"));
}

QORListValQORBaseUnknown_var QORShpDressUp::GetAncestry() const {
  QORListValQORBaseUnknown_var carriers;
  for (const QORIMove_var edge : GiveMeYourBRepSpecifications())
    if (edge) carriers.Append(edge->GetMovable());
  carriers.RemoveDuplicates();
  return carriers;
}

int QORShpDressUp::IsElementValidForPaste(QORPathElement* path) const {
  return neighbours::HoldsOne(path, {QORIREdge::ClassName(), QORIBasicTool::ClassName()});
}

int QORShpDressUp::Build() {
  bool isFillet = IsSubTypeOf("Fillet");
  neighbours::ShapeBuild build(GetImpl());
  neighbours::BuildStep(GetImpl(), isFillet ? "The edges cannot be rounded." : "The edges cannot be cut.", [&] {
    if (!build.Input()) neighbours::Refuse("The body is empty.");
    QORListValQORCell_var edges;
    for (const QORIMfBRep_var selection : GiveMeYourBRepSpecifications()) {
      if (!selection) neighbours::Refuse("One of its edges was deleted.");
      edges.Append(neighbours::ResolveEdges(selection, GetAttribute("ResultIN")->GetSpecObject()));
    }
    edges.RemoveDuplicates();
    double size = neighbours::GetParameter(GetImpl(), isFillet ? "Radius" : "Length");
    auto* change = isFillet ? qor::FilletEdges : qor::ChamferEdges;
    build.MakeResult({}, [&](auto* journal) {
      return change(build.Factory(), build.Input(), edges, size, journal, neighbours::PlanesOfDressUp(GetImpl()));
    });
  });
  return 0;
}
