#include "PartKernel/selection/lost_elements.h"

#include <memory>
#include <vector>

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/selection/face_keywords.h"
#include "PartKernel/structure/favorite_sketches.h"
#include "features/QORIAlias.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecObject.h"
#include "naming/QORReportSelect.h"

static const std::string someFace = "a face", goneFace = someFace + " that is gone",
                         formerFace = someFace + " of the former outline of ";

// As people name a face in commands: "Pad.1:Top", "Pad.1:r1" for the side drawn from the line r1. Of other shapes the
// faces have at most numbers, which people see nowhere: "a face of Fillet.1". A line of a sketch that was replaced
// tells nothing either, as the new sketch has one of that name.
static std::string NameOfFace(const QORString& label, const QORINamingContext_var& context) {
  QORReportRsur face(&label);
  QORISpecObject_var feature = QORMfFindSpecObject(int(face.GetIDScope()), context);
  if (QORISlaveGeometry_var result = feature) feature = result->IsSlaveTo();
  if (!feature) return goneFace;
  std::string name = qor::AliasOf(feature).ToUtf8();
  std::unique_ptr<QORString> number(face.GetName());
  if (number->IsNull() || !QORMfNamesFaces(feature)) return someFace + " of " + name;
  std::unique_ptr<QORListPtrQORString> lines(face.GetFathers());
  QORUnicodeString side = QORMfSyntaxeFsur(feature, std::atoi(number->Characters().c_str()));
  bool isFormer = false;
  if (side == MfKeyExtrudedFrom && lines->Size()) {
    QORReportRsur line((*lines)[1]);
    side = std::unique_ptr<QORString>(line.GetName())->Characters().c_str();
    isFormer = !FavoriteSketches(feature).Locate(QORMfFindSpecObject(int(line.GetIDScope()), context));
  }
  for (auto* line : *lines) delete line;
  return isFormer ? formerFace + name : name + ":" + side.ToUtf8();
}

// "A, B and C"
static std::string Join(const std::vector<std::string>& names) {
  std::string text;
  for (std::size_t i = 0; i < names.size(); ++i)
    text += (i == 0 ? "" : i + 1 == names.size() ? " and " : ", ") + names[i];
  return text;
}

static bool HasName(const std::string& face) { return !face.starts_with(someFace); }

// "The face Pad.1:Top", "A face of Fillet.1"
static std::string TellFace(const std::string& face) {
  return HasName(face) ? "The face " + face : "A" + face.substr(1);
}

// "faces of Fillet.1" for two of them
static std::vector<std::string> TellAlikeTogether(std::vector<std::string> faces) {
  for (const std::string& face : std::vector(faces)) {
    if (HasName(face) || std::ranges::count(faces, face) < 2) continue;
    std::erase(faces, face);
    faces.push_back(face == goneFace ? "faces that are gone" : "faces" + face.substr(someFace.size()));
  }
  return faces;
}

// Whether a shape goes by an element of a body that is no part of its own one.
static bool IsInOtherBody(const QORIMfBRep_var& selection) {
  QORISpecObject_var user = QORISpecObject_var(selection)->GetFather(), shape, body, operation, nextBody;
  if (!QORIShapeFeatureBody_var(user) || !selection->GetSupport()) return false;
  QORMfBRepUtils::GetToolContext(user, shape, body, operation, nextBody);
  for (QORISpecObject_var at = selection->GetSupport(); at;) {
    QORISpecObject_var member, tool, next, nextTool;
    QORMfBRepUtils::GetToolContext(at, member, tool, next, nextTool);
    if (!tool || tool == body) return false;
    at = next;
  }
  return true;
}

std::string qor::TellLost(const QORIMfBRep_var& selection) {
  QORINamingContext_var context = QORISpecObject_var(selection)->GetFeatContainer();
  QORString label(selection->GetExtendedLabel().ConvertToChar());
  std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(&label));
  std::unique_ptr<QORListPtrQORString> faces(selector ? selector->GetSupportLabel() : new QORListPtrQORString);
  std::vector<std::string> names;
  for (auto* text : *faces) names.push_back(NameOfFace(*std::unique_ptr<QORString>(text), context));
  bool isGone = std::ranges::any_of(names, [](auto& name) { return name == goneFace || name.starts_with(formerFace); });
  std::string lost = names.size() == 1   ? TellFace(names[0])
                     : names.size() == 2 ? "The edge between " + Join(TellAlikeTogether(names))
                                         : "The corner between " + Join(TellAlikeTogether(names));
  if (IsInOtherBody(selection)) return lost + " belongs to another body.";
  return lost + " does not exist any more" + (isGone ? "." : ", or there are several.");
}
