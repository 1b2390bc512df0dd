#pragma once
// Makes all features that stand for selected faces, edges and vertices, and what goes with them. Each call makes new
// features in the container that the factory extends; it never looks for one that is there already.
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "features/documents/QORExtensionAdapter.h"

QOR_DECLARE(QORINamingContext)
QOR_DECLARE(QORIRSur)
class QORReportSelect;

// How a feature is made, as flags of featurization say it.
struct BRepModes {
  QORMfBRepBuildType bodyMode = BodyMode::Temporary;
  QORMfBRepBuildError withoutBuildError = BuildError::Stored;
  QORMfBRepSupportType supportMode = SupportMode::ByKind;
  static BRepModes FromFlags(unsigned long flags);
};

class QORMfBRepFactory : public qor::Answers<QORExtensionAdapter, QORIMfBRepFactory> {
  QOR_CLASS(QORMfBRepFactory, QORExtensionAdapter)
  using Selection = const QORIBRepAccess_var&;
  using Flags = unsigned long;
  using Support = const QORBaseUnknown_var&;  // a feature, an attribute that holds one, or empty
  using Feature = const QORISpecObject_var&;
  using BRep = const QORIMfBRep_var&;
  using Text = const QORUnicodeString&;
  using Container = const QORIContainer_var&;  // only points on edges and bounding planes go there
  using Reference = QORNamingReference*;
  using Features = const QORListValQORISpecObject_var&;
  using Texts = const QORListValQORUnicodeString&;

  // --- From selections (QORMfBRepFactory.cpp). Forms without support take no flags either, whatever they are given ---
  QORIMfFsur_var CreateFsur(Selection, Flags, Support) override;
  QORIMfFsur_var CreateFsur(Selection, Flags) override;
  QORIMfRsur_var CreateRsur(Selection, Flags, Support) override;
  QORIMfBRepFeature_var CreateRsur(Selection, Support, Flags) override;
  QORIMfFedge_var CreateFedge(Selection, Flags, Support) override;
  QORIMfFedge_var CreateFedge(Selection, Flags) override;
  QORIMfRedge_var CreateRedge(Selection, Flags, Support) override;
  QORIMfBRepFeature_var CreateRedge(Selection, Support, Flags) override;
  QORIMfFvertex_var CreateFvertex(Selection, Flags, Support) override;
  QORIMfFvertex_var CreateFvertex(Selection, Flags) override;
  QORIMfBorderFvertex_var CreateBorderFvertex(Selection, Flags, Support) override;
  QORIMfBorderFvertex_var CreateBorderFvertex(Selection) override;
  QORIMfWireFvertex_var CreateWireFvertex(Selection, Flags, Support) override;
  QORIMfWireFvertex_var CreateWireFvertex(Selection) override;
  QORIMfBorderRedge_var CreateBorderRedge(Selection, Flags, Support) override;
  QORIMfBorderRedge_var CreateBorderRedge(Selection, Support) override;
  QORIMfWireRedge_var CreateWireRedge(Selection, Flags, Support) override;
  QORIMfWireRedge_var CreateWireRedge(Selection, Support) override;
  QORIMfRedge_var CreateIntersectionRedge(Selection, Flags, Support) override;
  QORIMfRedge_var CreateIntersectionRedge(Selection, Support) override;

  // Each brings a feature of its own for the face.
  QORIMfAxis_var CreateAxisOnFsur(Selection, Flags, Support) override;
  QORIMfAxis_var CreateAxisOnFsur(Selection, Flags) override;
  QORIMfAxis_var CreateAxisOnRsur(Selection, Flags, Support) override;
  QORIMfAxis_var CreateAxisOnRsur(Selection, Flags) override;
  QORIMfExtremity_var CreateExtremityOnFsur(Selection, Flags, Support) override;
  QORIMfExtremity_var CreateExtremityOnFsur(Selection, Flags) override;
  QORIMfExtremity_var CreateExtremityOnRsur(Selection, Flags, Support) override;
  QORIMfExtremity_var CreateExtremityOnRsur(Selection, Flags) override;
  QORIMfPlanarSubElement_var CreatePlanarSubElementOnFsur(Selection, Flags, Support) override;
  QORIMfPlanarSubElement_var CreatePlanarSubElementOnFsur(Selection, Flags) override;
  QORIMfPlanarSubElement_var CreatePlanarSubElementOnRsur(Selection, Flags, Support) override;
  QORIMfPlanarSubElement_var CreatePlanarSubElementOnRsur(Selection, Flags) override;

  QORIMfPointOnEdge_var CreatePointOnEdge(Feature edge, const QORMathPoint& point, Container) override;
  QORIMfPointOnEdge_var CreatePointOnEdge(Feature edge, double ratio, Container) override;
  QORIMfBoundingPlane_var CreateBoundingPlane(Feature, Text side, Container) override;
  QORIMfSuperBRepFeature_var CreateSuperBRepFeature(BRep, const QORIMfPropagation_var&, unsigned long kind) override;
  QORIMfSuperBRepFeature_var CreateSuperBRepFeature(BRep, const QORIMfPropagation_var&) override;

  // --- From labels, given or made from features, keywords and profile elements (features_from_labels.cpp) ---
  QORIMfFsur_var CreateFsurFromLabel(Text label, Support, Container) override;
  QORIMfBRepFeature_var CreateRsurFromLabel(Text label, Support, Container) override;
  QORIMfFedge_var CreateFedgeFromLabel(Text label, Support, Container) override;
  QORIMfBRepFeature_var CreateRedgeFromLabel(Text label, Support, Container) override;
  QORIMfFvertex_var CreateFvertexFromLabel(Text label, Support, Container) override;
  QORIMfBorderFvertex_var CreateBorderFvertexFromLabel(Text label, Support, Container) override;
  QORIMfWireFvertex_var CreateWireFvertexFromLabel(Text label, Support, Container) override;
  QORIMfBorderRedge_var CreateBorderRedgeFromLabel(Text label, Support, Container) override;
  QORIMfWireRedge_var CreateWireRedgeFromLabel(Text label, Support, Container) override;
  QORIMfRedge_var CreateIntersectionRedgeFromLabel(Text label, Feature shape1, Feature shape2, Support) override;

  QORIMfFsur_var CreateFsurFromSyntax(Feature, Text keyword, Text father, Container) override;
  QORIMfFsur_var CreateContextualFsurWithText(Feature, BRep, Text, Container) override;
  QORIMfFsur_var CreateContextualFaceFaceFsur(Feature, BRep face1, BRep face2, Container) override;
  QORIMfFsur_var CreateContextualFsur(Feature, BRep, Container) override;
  QORIMfFsur_var CreateFsurOnProfileElements(Feature, Text keyword, Feature element1, Feature element2,
                                             Container) override;
  QORIMfFsur_var CreateFsurOnElement(Feature, Text keyword, Feature element, Container) override;
  QORIMfFsur_var CreateExtrudedFromFsur(Feature profileElement, Container) override;
  QORIMfFsur_var CreateFsurOnKeyword(Feature, Text keyword, Container) override;
  QORIMfBRepFeature_var CreateContextualRsurWithSupport(Feature, BRep, Support, Container) override;
  QORIMfBRepFeature_var CreateRsurOnElementWithSupport(Feature, Text keyword, Feature element, Support,
                                                       Container) override;
  QORIMfBRepFeature_var CreateContextualRsur(Feature, BRep, Container) override;
  QORIMfBRepFeature_var CreateRsurOnElement(Feature, Text keyword, Feature element, Container) override;
  QORIMfBRepFeature_var CreateExtrudedFromRsur(Feature profileElement, Container) override;
  QORIMfBRepFeature_var CreateRsurOnKeyword(Feature, Text keyword, Container) override;
  QORIMfFedge_var CreateFedgeBetweenFaces(Feature feature1, Text keyword1, Feature element1, Feature feature2,
                                          Text keyword2, Feature element2, Container) override;
  QORIMfBRepFeature_var CreateRedgeBetweenFacesWithSupport(Feature feature1, Text keyword1, Feature element1,
                                                           Feature feature2, Text keyword2, Feature element2, Support,
                                                           Container) override;
  QORIMfBRepFeature_var CreateRedgeBetweenFaces(Feature feature1, Text keyword1, Feature element1, Feature feature2,
                                                Text keyword2, Feature element2, Container) override;
  QORIMfBRep_var CreateFunctionalBRepFromLists(Features, Texts keywords, Features elements, Support,
                                               Container) override;
  QORIMfBRep_var CreateRelimitedBRepFromLists(Features, Texts keywords, Features elements, Support, Container) override;

  // --- From a feature for the same cells (features_from_breps.cpp); empty when its kind cannot become the other ---
  QORIMfFsur_var CreateFsurFromBRep(BRep) override;
  QORIMfRsur_var CreateRsurFromBRep(BRep, Support) override;
  QORIMfFedge_var CreateFedgeFromBRep(BRep) override;
  QORIMfRedge_var CreateRedgeFromBRep(BRep, Support) override;
  QORIMfFvertex_var CreateFvertexFromBRep(BRep) override;
  QORIMfBorderRedge_var CreateBorderRedgeFromBRep(BRep, Support) override;
  QORIMfBorderFvertex_var CreateBorderFvertexFromBRep(BRep) override;
  QORIMfWireRedge_var CreateWireRedgeFromBRep(BRep, Support) override;
  QORIMfWireFvertex_var CreateWireFvertexFromBRep(BRep) override;
  QORIMfRedge_var CreateIntersectionRedgeFromBRep(BRep redge, Support) override;

  // --- From stored naming references (features_from_references.cpp) ---
  QORIMfBRep_var CreateBRepFromNamingReference(Reference, Support) override;
  QORIMfPointOnEdge_var CreatePointOnEdgeFromNamingReference(Reference, Support) override;

 private:
  struct Kind;
  static const Kind fsur, rsur, fedge, redge, fvertex, borderRedge, wireRedge, borderFvertex, wireFvertex;

  QORIContainer_var GetContainer() const;
  QORISpecObject_var Instantiate(Text type);

  QORIMfBRep_var Create(const Kind&, Selection, Flags, Support);
  QORIMfBRep_var CreateFromSelection(const Kind&, Selection, const BRepModes&, Support);
  QORIMfBRep_var CreateFromLabel(const Kind&, Text label, Support);
  QORIMfBRep_var CreateFromLabel(const Kind&, Text label, const BRepModes&, Support);

  template <class Characteristic>
  QORIMfBRep_var CreateSubElement(Text type, const Kind& ofFace, Selection, Flags, Support);
  QORIMfBRep_var CreateSubElementFromLabel(Text type, const Kind& ofFace, Text label, const BRepModes&, Support);
  template <class CreateFace>
  QORIMfPlanarSubElement_var CreatePlanarSubElement(Selection, CreateFace&&);
  QORIMfSuperBRepFeature_var AddSuperBRepFeature(BRep);
  QORIMfPropagation_var CreatePropagation(Text type);
  QORIMfBRep_var CopySeveral(BRep, Support);  // an edge selected with others
  static void SeekAnew(BRep);                 // with the picks and fallbacks that it got since it was built

  struct Decoded;
  Decoded Decode(Reference, Support);
  QORIMfBRep_var CreateIntersection(Reference, Support);
  QORIMfBRep_var CreateSeveral(Reference, Support);
};
