#include "PartKernel/selection/brep_labels.h"

#include <charconv>
#include <memory>

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"

using Labels = QORListValQORString;

// --- Texts of the naming layer, which come new ---

static QORUnicodeString Taken(QORString* text) {
  std::unique_ptr<QORString> owned(text);
  return text->Characters();
}

static Labels Taken(QORListPtrQORString* texts, const char* refusal) {
  if (!texts) MfRefuse(refusal);
  std::unique_ptr<QORListPtrQORString> owned(texts);
  Labels labels;
  for (QORString* text : *texts) labels.Append(std::move(*std::unique_ptr<QORString>(text)));
  return labels;
}

static Labels ListOf(const QORSetValQORUnicodeString& set) {
  Labels labels;
  for (const QORUnicodeString& label : set) labels.Append(label);
  return labels;
}

// --- Labels of faces ---

static Labels WithoutEmpty(Labels fathers) {
  fathers.Remove({QORString()});
  return fathers;
}

static QORUnicodeString FaceOf(const QORISpecObject_var& feature, const QORString& name, const Labels& fathers) {
  return Taken(BuildFsurLabel(QORMfGetDiezele(feature), name, fathers));
}

static void BuildFace(const QORBaseUnknown_var& feature, const QORString& name, const Labels& fathers,
                      QORUnicodeString& label) {
  label = feature ? FaceOf(feature, name, fathers) : QORUnicodeString();
}

// Callers also count the face that comes from the profile as 11.
static std::string NumberOfFace(long face) { return std::to_string(face == 11 ? 0 : face); }

QORUnicodeString QORMfGetKey(QORISpecObject_var feature, QORBrpObject* node) {
  MfAssert(node, "Node");
  MfAssert(feature, "!!Feature");
  const QORString* name = node->GetLabel();
  if (!name) return MfKeyNone;
  unsigned number = 0;  // stays 0 without digits
  std::from_chars(*name, *name + name->GetLength(), number);
  return QORMfSyntaxeFsur(feature, int(number));
}

namespace {
struct ProfileElement {
  QORBaseUnknown_var element, sketch;
};

ProfileElement WithItsSketch(const QORI2DWFGeometry_var& element) {
  if (!element) MfRefuse("Not a Sketch Element");
  return {element, element->GetSketch()};
}

ProfileElement FindInSketches(const QORIShapeFeatureProperties_var& shape, const QORUnicodeString& name) {
  if (!shape) MfRefuse("Unable to get feature properties");
  QORListValQORISpecObject_var sketches = shape->GiveMeYourFavoriteSketches();
  if (!sketches.Size()) MfRefuse("No sketch");
  ProfileElement found;
  for (const QORISpecObject_var& sketch : sketches) {
    QORListValQORISpecObject_var elements;
    if (QORIMechanicalFeature_var searched = sketch) searched->SearchByName(name, elements);
    if (elements.Size()) found = {elements[1], sketch};  // the last sketch wins
  }
  return found;
}
}  // namespace

void QORBuildSketchEtiquette(const QORBaseUnknown_var& feature, QORUnicodeString elementName, QORUnicodeString& label) {
  if (!feature) return;
  MfAssert(QORISpecObject_var(feature), "!!QORISpecObject_var(feature)");
  auto [element, sketch] = elementName.IsEmpty() ? WithItsSketch(feature) : FindInSketches(feature, elementName);
  if (!sketch) MfRefuse("Sketch not Found");
  if (!QORMfGetDiezele(sketch)) MfRefuse("Unable to reach profile element");
  QORI2DGeomReport_var report = element;
  if (!report) MfRefuse("invalid Profil Element");
  label = FaceOf(sketch, report->GetReportName(), {});
}

void QORBuildPrismEtiquette(const QORBaseUnknown_var& feature, const QORUnicodeString& keyword,
                            const QORUnicodeString& father, QORUnicodeString& label) {
  if (feature) BuildFace(feature, std::to_string(QORMfSyntaxeFsur(feature, keyword)), WithoutEmpty({father}), label);
}

void QORBuildPrismEtiquette(const QORBaseUnknown_var& feature, long face, const QORUnicodeString& father,
                            QORUnicodeString& label) {
  if (feature) BuildFace(feature, NumberOfFace(face), WithoutEmpty({father}), label);
}

void QORBuildSweepEtiquette(const QORBaseUnknown_var& feature, long face, const QORUnicodeString& father1,
                            const QORUnicodeString& father2, QORUnicodeString& label) {
  BuildFace(feature, NumberOfFace(face), WithoutEmpty({father1, father2}), label);
}

void QORBuildShellEtiquette(const QORBaseUnknown_var& feature, long face, const QORUnicodeString& father,
                            QORUnicodeString& label) {
  BuildFace(feature, std::to_string(face), {father}, label);
}

void QORBuildFilletEtiquette(const QORBaseUnknown_var& feature, long, const QORUnicodeString& face1,
                             const QORUnicodeString& face2, QORUnicodeString& label) {
  BuildFace(feature, "", {face1, face2}, label);
}

void QORBuildChamferEtiquette(const QORBaseUnknown_var& feature, long face, const QORUnicodeString& face1,
                              const QORUnicodeString& face2, QORUnicodeString& label) {
  QORBuildFilletEtiquette(feature, face, face1, face2, label);
}

void QORBuildSplitEtiquette(const QORBaseUnknown_var& feature, const QORUnicodeString& father,
                            QORUnicodeString& label) {
  BuildFace(feature, "", {father}, label);
}

void QORBuildTransforDuplicateEtiquette(const QORBaseUnknown_var& feature, long, const QORUnicodeString& father,
                                        QORUnicodeString& label) {
  BuildFace(feature, "", {father}, label);
}

void QORBuildDatumEtiquette(const QORBaseUnknown_var& datum, QORUnicodeString& label) {
  BuildFace(datum, "", {}, label);
}

void QORBuildDatumSubEltEtiquette(const QORBaseUnknown_var& datum, long subElement, QORUnicodeString& label) {
  BuildFace(datum, std::to_string(subElement), {}, label);
}

void QORBuildThicknessEtiquette(const QORBaseUnknown_var&, long, const QORUnicodeString& face,
                                QORUnicodeString& label) {
  label = face;
}

void QORBuildDraftEtiquette(const QORBaseUnknown_var&, long, const QORUnicodeString& face, QORUnicodeString& label) {
  label = face;
}

void QORBuildTransforReplaceEtiquette(const QORBaseUnknown_var&, long, const QORUnicodeString& face,
                                      QORUnicodeString& label) {
  label = face;
}

// --- Labels of edges, vertices and pieces of faces ---

void QORBuildREdgeEtiquette(const QORUnicodeString& face1, const QORUnicodeString& face2, QORUnicodeString& label) {
  QORBuildREdgeEtiquette(face1, face2, {}, {}, label);
}

void QORBuildREdgeEtiquette(const QORUnicodeString& face1, const QORUnicodeString& face2,
                            const QORSetValQORUnicodeString& limits1, const QORSetValQORUnicodeString& limits2,
                            QORUnicodeString& label) {
  if (!limits1.Size() != !limits2.Size()) qor::Raise(new QORMfErrNotYetImplemented("new brep"));
  label = Taken(BuildIRedgeLabel(face1, face2, ListOf(limits1), ListOf(limits2),
                                 limits1.Size() ? QORReportPartition::PieceOfEdge : QORReportPartition::Whole));
}

void QORBuildRsurEtiquette(const QORUnicodeString& face, const QORSetValQORUnicodeString& limits,
                           QORUnicodeString& label) {
  label = Taken(BuildRsurLabel(face, ListOf(limits),
                               limits.Size() ? QORReportPartition::PieceOfFace : QORReportPartition::Whole));
}

void QORBuildFVertexEtiquette(const QORSetValQORUnicodeString& faces, QORUnicodeString& label) {
  label = Taken(BuildVertexLabel(ListOf(faces)));
}

// --- Reading labels ---

void QORReadREdgeEtiquettes(const QORUnicodeString& edge, QORUnicodeString& face1, QORUnicodeString& face2) {
  constexpr const char* refusal = "invalid REdge etiquette";
  QORString text = edge;
  Labels faces = Taken(QORReportIRedge(&text).GetSupportLabel(), refusal);
  if (faces.Size() != 2) MfRefuse(refusal);
  face1 = faces[1].Characters();
  face2 = faces[2].Characters();
}

void QORReadFVertexEtiquettes(const QORUnicodeString& vertex, QORSetValQORUnicodeString& faces) {
  QORString text = vertex;
  for (const QORString& face : Taken(QORReportVertex(&text).GetSupportLabel(), "invalid FVertex etiquette"))
    faces.Add(face.Characters());
}

// People know a sketch element by its name, labels by its report name.
static void AddNamesInSketch(const QORString& reportName, const QORBaseUnknown_var& sketch,
                             QORSetValQORUnicodeString& names) {
  MfAssert(QORISketch_var(sketch), "!!validSketch");
  for (const QORISpecObject_var& element : qor::DescendantsOf(sketch, QORI2DGeomReport::ClassName()))
    if (QORI2DGeomReport_var(element)->GetReportName() == reportName) names.Add(element->GetName());
}

void QORParseEtiquette(const QORUnicodeString& face, long& number, QORSetValQORUnicodeString& names,
                       const QORINamingContext_var& context) {
  names.RemoveAll();
  number = 0;
  QORString text = face;
  QORReportRsur label(&text);
  names.Add(Taken(label.GetName()));
  for (const QORString& father : Taken(label.GetFathers(), "")) {
    QORReportRsur element(&father);
    AddNamesInSketch(Taken(element.GetName()), QORMfFindSpecObject(int(element.GetIDScope()), context), names);
  }
}

int QORMfDecodeMechanicalExtendedLabel(const QORUnicodeString& mechanicalLabel, QORUnicodeString& label,
                                       QORUnicodeString& extension) {
  int length = std::min(MfLabelBRepExtension.GetLengthInChar(), mechanicalLabel.GetLengthInChar());
  QORUnicodeString first = mechanicalLabel.SubString(0, length);
  QORUnicodeString rest = mechanicalLabel.SubString(length, mechanicalLabel.GetLengthInChar() - length);
  label = {};
  extension = {};
  for (auto* known :
       {&MfLabelBRepExtension, &MfLabelAxisExtension, &MfLabelExtremityExtension, &MfLabelPlanarSubElementExtension})
    if (first == *known) {
      extension = first;
      label = rest;
      return 0;
    }
  return 1;
}

QORUnicodeString QORMfConvertLabel(const QORUnicodeString&) { return {}; }

static std::unique_ptr<QORReportSelect> SelectorOf(const QORUnicodeString& label) {
  return std::unique_ptr<QORReportSelect>(QORMfBRepResolve::GetSelector(label));
}

static int NameTheSame(const QORUnicodeString& label1, const QORUnicodeString& label2) {
  return SelectorOf(label1)->IsEqual(SelectorOf(label2).get());
}

int QORMfSameRSurEtiquette(const QORUnicodeString& label1, const QORUnicodeString& label2) {
  return NameTheSame(label1, label2);
}

int QORMfSameFSurEtiquette(const QORUnicodeString& label1, const QORUnicodeString& label2) {
  return NameTheSame(label1, label2);
}

int QORMfSameREdgeEtiquette(const QORUnicodeString& label1, const QORUnicodeString& label2) {
  return NameTheSame(label1, label2);
}

int QORMfSameFEdgeEtiquette(const QORUnicodeString& label1, const QORUnicodeString& label2) {
  return NameTheSame(label1, label2);
}

int QORMfSameFVertexEtiquette(const QORUnicodeString& label1, const QORUnicodeString& label2) {
  return NameTheSame(label1, label2);
}

int QORMfIsImpactedBy(const QORUnicodeString& label, const QORISpecObject_var& feature) {
  return QORMfBRepResolve::IsImpactedBy(SelectorOf(label).get(), feature);
}

QORListValQORISpecObject_var QORMfGetNecessaryFeatures(const QORUnicodeString& label,
                                                       const QORINamingContext_var& context) {
  QORListValQORISpecObject_var features;
  QORMfBRepResolve::GetNecessaryFeatures(SelectorOf(label).get(), context, features);
  return features;
}

// --- From features and keywords to labels ---

static QORUnicodeString FatherOf(const QORISpecObject_var& element) {
  QORUnicodeString label;
  if (QORI2DWFGeometry_var(element))
    QORBuildSketchEtiquette(element, {}, label);
  else
    QORBuildDatumEtiquette(element, label);
  return label;
}

QORUnicodeString QORMfCreateGNExtendedLabel(const QORISpecObject_var& feature, const QORUnicodeString& keyword) {
  return QORMfCreateGNExtendedLabel(feature, keyword, nullptr);
}

QORUnicodeString QORMfCreateGNExtendedLabel(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                            const QORISpecObject_var& element) {
  QORUnicodeString father = FatherOf(element), label;
  QORBuildPrismEtiquette(feature, QORMfSyntaxeFsur(feature, keyword), father, label);
  return label;
}

QORUnicodeString QORMfCreateGNExtendedLabel(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                            const QORISpecObject_var& element1, const QORISpecObject_var& element2) {
  QORUnicodeString father1 = FatherOf(element1), father2 = FatherOf(element2), label;
  QORBuildSweepEtiquette(feature, QORMfSyntaxeFsur(feature, keyword), father1, father2, label);
  return label;
}

QORUnicodeString QORMfCreateGNExtendedLabel(const QORISpecObject_var& feature1, const QORUnicodeString& keyword1,
                                            const QORISpecObject_var& element1, const QORISpecObject_var& feature2,
                                            const QORUnicodeString& keyword2, const QORISpecObject_var& element2) {
  return QORMfCreateGNExtendedLabel({feature1, feature2}, {keyword1, keyword2}, {element1, element2});
}

QORUnicodeString QORMfCreateGNExtendedLabel(const QORListValQORISpecObject_var& features,
                                            const QORListValQORUnicodeString& keywords,
                                            const QORListValQORISpecObject_var& elements) {
  if (features.Size() != keywords.Size() || features.Size() != elements.Size()) MfRefuse("invalid Size of Lists");
  if (!features.Size()) MfRefuse("invalid number of features");
  QORListValQORUnicodeString faces;
  for (int i = 1; i <= features.Size(); ++i)
    faces.Append(QORMfCreateGNExtendedLabel(features[i], keywords[i], elements[i]));
  if (faces.Size() == 1) return faces[1];

  QORUnicodeString label;
  if (faces.Size() == 2) {
    QORBuildREdgeEtiquette(faces[1], faces[2], label);
  } else {
    QORSetValQORUnicodeString meeting;
    for (const QORUnicodeString& face : faces) meeting.Add(face);
    QORBuildFVertexEtiquette(meeting, label);
  }
  return label;
}

// --- Faces that a feature makes from those of the body that it works on ---

static QORISpecObject_var ResultOf(const QORIShapeFeatureBody_var& shape) {
  if (!shape) MfRefuse("Feature type does not match");
  QORISpecObject_var result = shape->GetResultOUT();
  if (!result) MfRefuse("Result not found");
  return result;
}

namespace {
enum class Naming { BetweenFaces, Kept, ByFeature, ByResult };

struct Dressing {
  const char* type;
  Naming naming;
};

constexpr Dressing dressings[] = {{"Fillet", Naming::BetweenFaces}, {"Chamfer", Naming::BetweenFaces},
                                  {"Thickness", Naming::Kept},      {"Draft", Naming::Kept},
                                  {"Scaling", Naming::Kept},        {"Mirror", Naming::ByFeature},
                                  {"Split", Naming::ByResult}};

Naming NamingOf(const QORISpecObject_var& feature, bool onlyBetweenFaces) {
  const Dressing* found = nullptr;
  for (const Dressing& dressing : dressings) {
    if (onlyBetweenFaces && dressing.naming != Naming::BetweenFaces) continue;
    if (!feature->IsSubTypeOf(dressing.type)) continue;
    if (found) MfRefuse("Ambiguous Mechanical Feature");
    found = &dressing;
  }
  if (!found) MfRefuse("Unknown Mechanical Feature");
  return found->naming;
}
}  // namespace

QORUnicodeString QORMfCreateGNExtendedLabelContextual(const QORISpecObject_var& shell, const QORUnicodeString& father,
                                                      const QORUnicodeString& keyword) {
  MfAssert(shell, "!!(feature )");
  if (!shell->IsSubTypeOf("Shell")) MfRefuse("Shell only");
  QORISpecObject_var result = ResultOf(shell);
  QORUnicodeString label;
  QORBuildShellEtiquette(result, QORMfSyntaxeFsur(shell, keyword), father, label);
  return label;
}

QORUnicodeString QORMfCreateGNExtendedLabelContextual(const QORISpecObject_var& feature,
                                                      const QORUnicodeString& label) {
  MfAssert(feature, "!!(feature )");
  QORISpecObject_var result = ResultOf(feature);
  QORUnicodeString made = label, face1, face2;
  switch (NamingOf(feature, false)) {
    case Naming::BetweenFaces:
      QORReadREdgeEtiquettes(label, face1, face2);
      QORBuildFilletEtiquette(result, 1, face1, face2, made);
      break;
    case Naming::ByFeature:
      QORBuildTransforDuplicateEtiquette(feature, 0, label, made);
      break;
    case Naming::ByResult:
      QORBuildSplitEtiquette(result, label, made);
      break;
    case Naming::Kept:
      break;
  }
  return made;
}

QORUnicodeString QORMfCreateGNExtendedLabelContextualFaceFace(const QORISpecObject_var& feature,
                                                              const QORUnicodeString& face1,
                                                              const QORUnicodeString& face2) {
  MfAssert(feature, "!!(feature )");
  QORISpecObject_var result = ResultOf(feature);
  NamingOf(feature, true);
  QORUnicodeString label;
  QORBuildFilletEtiquette(result, 1, face1, face2, label);
  return label;
}
