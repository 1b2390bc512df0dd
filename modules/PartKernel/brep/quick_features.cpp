#include "PartKernel/brep/quick_features.h"

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/selection/brep_labels.h"
#include "PartKernel/selection/face_keywords.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"

using Container = QORIContainer_var;
using Feature = QORISpecObject_var;
using Text = QORUnicodeString;

namespace {
template <class Wanted>
const Wanted& Need(const Wanted& found, const char* text) {
  if (!found) MfRefuse(text);
  return found;
}

Container ContainerOf(const Feature& feature) {
  return Need(Container(feature ? feature->GetFeatContainer() : nullptr), "Container not found");
}

QORIMfBRepFactory_var FactoryOf(const Feature& feature) {
  return Need(QORIMfBRepFactory_var(ContainerOf(feature)), "Brep Factory not found");
}

template <class Made>
Made InPart(const Made& made) {
  QORIMechanicalFeature_var feature = made;
  QORIDescendants_var part = feature ? feature->GetPart() : nullptr;
  if (part) part->AppendChild(made);
  return made;
}

Feature SupportOf(const QORIMfFsur_var& face, const char* text) {
  return Need(face ? face->GetSupport() : nullptr, text);
}
}  // namespace

// --- Faces ---

QORIMfFsur_var QORFCreateEasyFsur(const Container& container, const Feature& feature, const Text& keyword) {
  if (keyword == MfKeyExtrudedFrom) MfRefuse("Invalid keyword");
  return InPart(FactoryOf(feature)->CreateFsurOnKeyword(feature, keyword, container));
}

QORIMfFsur_var QORFCreateEasyFsur(const Container& container, const Feature& feature, const Text& keyword,
                                  const Feature& sketchElement) {
  return InPart(FactoryOf(feature)->CreateFsurOnElement(feature, keyword, sketchElement, container));
}

QORIMfFsur_var QORFCreateEasyFsur(const Container& container, const Feature& feature, const QORIMfBRep_var& brep) {
  return InPart(FactoryOf(feature)->CreateContextualFsur(feature, brep, container));
}

QORIMfFsur_var QORFCreateEasyFsur(const Feature& feature, const Text& keyword) {
  return QORFCreateEasyFsur(ContainerOf(feature), feature, keyword);
}

QORIMfFsur_var QORFCreateEasyFsur(const Feature& feature, const Text& keyword, const Feature& sketchElement) {
  return QORFCreateEasyFsur(ContainerOf(feature), feature, keyword, sketchElement);
}

QORIMfFsur_var QORFCreateEasyFsur(const Feature& feature, const QORIMfBRep_var& brep) {
  return QORFCreateEasyFsur(ContainerOf(feature), feature, brep);
}

QORIMfFsur_var QORFCreateEasyFsur(const Feature&, const Text&, const Text&) { MfRefuse("Not Available"); }

QORListValQORBaseUnknown_var QORFGetRsursFromFsur(const QORIMfFsur_var&, const Feature&) {
  MfRefuse("No more available");
}

// --- Edges ---

QORIMfFedge_var QORFCreateEasyFedge(const Container& container, const QORIMfFsur_var& face1,
                                    const QORIMfFsur_var& face2) {
  Feature support1 = SupportOf(face1, "First support not found"),
          support2 = SupportOf(face2, "Second support not found"),
          support = Need(QORMfBRepUtils::GetInitialFeatureOfFedge(support1, support2), "Support not found");
  Text label;
  QORBuildREdgeEtiquette(face1->GetExtendedLabel(), face2->GetExtendedLabel(), label);
  return InPart(FactoryOf(support)->CreateFedgeFromLabel(label, support, container));
}

QORIMfFedge_var QORFCreateEasyFedge(const QORIMfFsur_var& face1, const QORIMfFsur_var& face2) {
  Feature support1 = SupportOf(face1, "First support not found"),
          support2 = SupportOf(face2, "Second support not found");
  Container container = ContainerOf(support1);
  if (!(container == ContainerOf(support2))) MfRefuse("Ambiguous container");
  return QORFCreateEasyFedge(container, face1, face2);
}

// --- What a feature stands for on a solid ---

QORListValQORBaseUnknown_var QORFResolveFBRepOnSolid(const Container& container, const QORIMfBRep_var& brep,
                                                     const Feature& solid) {
  MfAssert(brep, "!!brep");
  QORListValQORBaseUnknown_var selections, features;
  Flush(qor::Guard([&] { selections = brep->ResolveBRep(solid); }));
  for (const QORBaseUnknown_var& selection : selections) {
    QORIFeaturize_var featurized = selection;
    if (!featurized) MfRefuse("Impossible featurization");
    features.Append(featurized->FeaturizeR(container, nullptr, nullptr));
  }
  return features;
}

QORListValQORBaseUnknown_var QORFResolveFBRepOnSolid(const Container& container, const QORIMfBRep_var& brep) {
  Feature support = Need(brep ? brep->GetSupport() : nullptr, "Support not found");
  QORIPrtContainer_var features = Need(QORIPrtContainer_var(support->GetFeatContainer()), "Part container not found");
  QORIPrtPart_var part = Need(features->GetPart(), "Part not found");
  QORIMechanicalTool_var body = Need(QORIMechanicalTool_var(part->GetMainTool()), "Main body not found");
  QORIShapeFeatureBody_var last = Need(QORIShapeFeatureBody_var(body->GetLastShapeFeature()), "Last feature not found");
  return QORFResolveFBRepOnSolid(container, brep, Need(last->GetResultOUT(), "Last solid not found"));
}
