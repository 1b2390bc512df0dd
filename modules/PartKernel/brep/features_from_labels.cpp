// Features for faces, edges and vertices that a label names: one that is given, or one made from the features that made
// them, their keywords and elements of their profiles.
#include "PartKernel/brep/brep_kinds.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIMfBorderFvertex.h"
#include "PartKernel/interfaces/QORIMfBorderRedge.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfFvertex.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/interfaces/QORIMfWireFvertex.h"
#include "PartKernel/interfaces/QORIMfWireRedge.h"
#include "PartKernel/selection/brep_labels.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORISketch.h"

using Utils = QORMfBRepUtils;

// --- Given labels ---

QORIMfBRep_var QORMfBRepFactory::CreateFromLabel(const Kind& kind, Text label, Support support) {
  return CreateFromLabel(kind, label, BRepModes(), kind.findSupport(nullptr, support, 0));
}

QORIMfFsur_var QORMfBRepFactory::CreateFsurFromLabel(Text label, Support support, Container) {
  return CreateFromLabel(fsur, label, support);
}

QORIMfBRepFeature_var QORMfBRepFactory::CreateRsurFromLabel(Text label, Support support, Container) {
  return CreateFromLabel(rsur, label, support);
}

QORIMfFedge_var QORMfBRepFactory::CreateFedgeFromLabel(Text label, Support support, Container) {
  return CreateFromLabel(fedge, label, support);
}

QORIMfBRepFeature_var QORMfBRepFactory::CreateRedgeFromLabel(Text label, Support support, Container) {
  return CreateFromLabel(redge, label, support);
}

QORIMfFvertex_var QORMfBRepFactory::CreateFvertexFromLabel(Text label, Support support, Container) {
  return CreateFromLabel(fvertex, label, support);
}

QORIMfBorderFvertex_var QORMfBRepFactory::CreateBorderFvertexFromLabel(Text label, Support support, Container) {
  return CreateFromLabel(borderFvertex, label, support);
}

QORIMfWireFvertex_var QORMfBRepFactory::CreateWireFvertexFromLabel(Text label, Support support, Container) {
  return CreateFromLabel(wireFvertex, label, support);
}

QORIMfBorderRedge_var QORMfBRepFactory::CreateBorderRedgeFromLabel(Text label, Support support, Container) {
  return CreateFromLabel(borderRedge, label, support);
}

QORIMfWireRedge_var QORMfBRepFactory::CreateWireRedgeFromLabel(Text label, Support support, Container) {
  return CreateFromLabel(wireRedge, label, support);
}

QORIMfRedge_var QORMfBRepFactory::CreateIntersectionRedgeFromLabel(Text label, Feature shape1, Feature shape2,
                                                                   Support support) {
  MfAssert(shape1, "!!shape1");
  MfAssert(shape2, "!!shape2");
  MfAssert(support, "!!support");
  QORIMfBRep_var edge = CreateFromLabel(redge, label, support);
  edge->SetIntersectionShapes(shape1, shape2);
  if (QORMfBRepDump::Debug(MFDebug_BRep)) QORIDump_var(edge)->Dump(DumpLevel::Block);
  return edge;
}

// --- Faces by keyword ---

QORIMfFsur_var QORMfBRepFactory::CreateFsurFromSyntax(Feature feature, Text keyword, Text father, Container) {
  QORUnicodeString label;
  QORBuildPrismEtiquette(feature, long(QORMfSyntaxeFsur(feature, keyword)), father, label);
  return CreateFromLabel(fsur, label, feature);
}

QORIMfFsur_var QORMfBRepFactory::CreateFsurOnProfileElements(Feature feature, Text keyword, Feature element1,
                                                             Feature element2, Container) {
  auto need = [](Feature given, const char* text) {
    if (!given) qor::Raise(new QORMfErrInternalError(text));
  };
  need(element1, "Undefined first profile element");
  need(element2, "Undefined second profile element");
  need(feature, "Undefined mechanical feature");
  return CreateFromLabel(fsur, QORMfCreateGNExtendedLabel(feature, keyword, element1, element2), feature);
}

QORIMfFsur_var QORMfBRepFactory::CreateFsurOnElement(Feature feature, Text keyword, Feature element, Container) {
  return CreateFromLabel(fsur, QORMfCreateGNExtendedLabel(feature, keyword, element), feature);
}

QORIMfFsur_var QORMfBRepFactory::CreateFsurOnKeyword(Feature feature, Text keyword, Container container) {
  return CreateFsurOnElement(feature, keyword, nullptr, container);
}

QORIMfBRepFeature_var QORMfBRepFactory::CreateRsurOnElementWithSupport(Feature feature, Text keyword, Feature element,
                                                                       Support support, Container) {
  return CreateFromLabel(rsur, QORMfCreateGNExtendedLabel(feature, keyword, element), support);
}

QORIMfBRepFeature_var QORMfBRepFactory::CreateRsurOnElement(Feature feature, Text keyword, Feature element,
                                                            Container container) {
  return CreateRsurOnElementWithSupport(feature, keyword, element, feature, container);
}

QORIMfBRepFeature_var QORMfBRepFactory::CreateRsurOnKeyword(Feature feature, Text keyword, Container container) {
  return CreateRsurOnElement(feature, keyword, nullptr, container);
}

// The shape on the sketch that the element belongs to, or empty.
static QORISpecObject_var FindShapeOn(const QORISpecObject_var& profileElement) {
  QORIMechanicalFeature_var element = profileElement;
  MfAssert(element, "!!QORIMechanicalFeature_var(ProfilElement)");
  QORISketch_var sketch = element->GetMechanicalFather();
  return sketch ? Utils::GetProfileFeature(sketch) : nullptr;
}

QORIMfFsur_var QORMfBRepFactory::CreateExtrudedFromFsur(Feature profileElement, Container container) {
  QORISpecObject_var shape = FindShapeOn(profileElement);
  return shape ? CreateFsurOnElement(shape, MfKeyExtrudedFrom, profileElement, container) : nullptr;
}

QORIMfBRepFeature_var QORMfBRepFactory::CreateExtrudedFromRsur(Feature profileElement, Container container) {
  QORISpecObject_var shape = FindShapeOn(profileElement);
  return shape ? CreateRsurOnElement(shape, MfKeyExtrudedFrom, profileElement, container) : nullptr;
}

// --- Faces that a feature made from selected faces or edges ---

static QORUnicodeString LabelOf(const QORIMfBRep_var& brep) {
  MfAssert(brep, "!!brep");
  return brep->GetExtendedLabel();
}

QORIMfFsur_var QORMfBRepFactory::CreateContextualFsurWithText(Feature feature, BRep brep, Text text, Container) {
  return CreateFromLabel(fsur, QORMfCreateGNExtendedLabelContextual(feature, LabelOf(brep), text),
                         Utils::GetResultFeature(feature));
}

QORIMfFsur_var QORMfBRepFactory::CreateContextualFaceFaceFsur(Feature feature, BRep face1, BRep face2, Container) {
  return CreateFromLabel(fsur, QORMfCreateGNExtendedLabelContextualFaceFace(feature, LabelOf(face1), LabelOf(face2)),
                         Utils::GetResultFeature(feature));
}

QORIMfFsur_var QORMfBRepFactory::CreateContextualFsur(Feature feature, BRep brep, Container) {
  return CreateFromLabel(fsur, QORMfCreateGNExtendedLabelContextual(feature, LabelOf(brep)),
                         Utils::GetResultFeature(feature));
}

QORIMfBRepFeature_var QORMfBRepFactory::CreateContextualRsurWithSupport(Feature feature, BRep brep, Support support,
                                                                        Container) {
  return CreateFromLabel(rsur, QORMfCreateGNExtendedLabelContextual(feature, LabelOf(brep)), support);
}

QORIMfBRepFeature_var QORMfBRepFactory::CreateContextualRsur(Feature feature, BRep brep, Container container) {
  return CreateContextualRsurWithSupport(feature, brep, Utils::GetResultFeature(feature), container);
}

// --- Edges between faces by keyword ---

QORIMfFedge_var QORMfBRepFactory::CreateFedgeBetweenFaces(Feature feature1, Text keyword1, Feature element1,
                                                          Feature feature2, Text keyword2, Feature element2,
                                                          Container) {
  return CreateFromLabel(fedge, QORMfCreateGNExtendedLabel(feature1, keyword1, element1, feature2, keyword2, element2),
                         Utils::GetInitialFeatureOfFedge(feature1, feature2));
}

QORIMfBRepFeature_var QORMfBRepFactory::CreateRedgeBetweenFacesWithSupport(Feature feature1, Text keyword1,
                                                                           Feature element1, Feature feature2,
                                                                           Text keyword2, Feature element2,
                                                                           Support support, Container) {
  return CreateFromLabel(redge, QORMfCreateGNExtendedLabel(feature1, keyword1, element1, feature2, keyword2, element2),
                         support);
}

QORIMfBRepFeature_var QORMfBRepFactory::CreateRedgeBetweenFaces(Feature feature1, Text keyword1, Feature element1,
                                                                Feature feature2, Text keyword2, Feature element2,
                                                                Container container) {
  return CreateRedgeBetweenFacesWithSupport(feature1, keyword1, element1, feature2, keyword2, element2, feature2,
                                            container);
}

// --- One, two or more faces: a face, an edge or a vertex ---

QORIMfBRep_var QORMfBRepFactory::CreateFunctionalBRepFromLists(Features features, Texts keywords, Features elements,
                                                               Support support, Container) {
  QORUnicodeString label = QORMfCreateGNExtendedLabel(features, keywords, elements);
  if (!features.Size()) qor::Raise(new QORMfErrInternalError("invalid number of features"));
  const Kind* kinds[] = {&fsur, &fedge, &fvertex};
  return CreateFromLabel(*kinds[std::min(features.Size(), 3) - 1], label, support);
}

QORIMfBRep_var QORMfBRepFactory::CreateRelimitedBRepFromLists(Features features, Texts keywords, Features elements,
                                                              Support support, Container) {
  QORUnicodeString label = QORMfCreateGNExtendedLabel(features, keywords, elements);
  if (!features.Size()) qor::Raise(new QORMfErrInternalError("invalid number of features"));
  if (features.Size() > 2) qor::Raise(new QORMfErrImpossibleOperation("feature RVertex !!"));
  return CreateFromLabel(features.Size() == 1 ? rsur : redge, label, support);
}
