#include "neighbours/shapes/keep_faces.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/selection/moved_sketches.h"
#include "features/stored_values.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpAnalyseImpact.h"
#include "naming/label_feature.h"
#include "neighbours/catalog.h"
#include "neighbours/sketch/place/follow_wall.h"
#include "neighbours/sketch/place/position.h"
#include "neighbours/sketch/place/same_walls.h"
#include "system/errors.h"

namespace neighbours {
using qor::naming::Label;

static constexpr const char *Profile = "Profile",
                            *FaceFrame = "FaceFrame";  // seen from the profile's frame, which it is at first

static QORMathTransformation FrameOfFaces(const QORISpecObject_var& shape) {
  return FrameOfAxis(AxisOf(shape->GetAttribute(Profile)->GetSpecObject())) *
         qor::ReadTransformation(shape->GetAttribute(FaceFrame));
}

QORMathPlane PlaneOfFaces(const QORISpecObject_var& shape) { return FrameOfFaces(shape) * QORMathPlane(); }

void MoveFaces(const QORISpecObject_var& sketch, const QORMathTransformation& motion) {
  for (const QORISpecAttribute_var& profile : qor::LinksTo(sketch, QORISpecObject::ClassName(), Profile)) {
    QORISpecAttribute_var frame = profile->GetOwner()->GetAttribute(FaceFrame);
    if (frame) qor::WriteTransformation(frame, motion * qor::ReadTransformation(frame));
  }
}

// Selections say from which element of which sketch a wall was drawn. Who only needs its plane is content with a piece
// of it; of an edge nobody knows which piece is meant.
static void RenameWalls(const QORISpecObject_var& shape, const QORISpecObject_var& before,
                        const QORISpecObject_var& after) {
  auto same = FindSameWalls(before, after);
  std::map<std::string, std::string> elements;
  for (const auto& [name, wall] : same)
    if (wall.isWhole) elements[name] = wall.name;
  RememberWalls(after, before, elements);  // for selections in other documents
  int drawnBefore = QORMfGetDiezele(before), drawnNow = QORMfGetDiezele(after);
  auto rename = [&](const QORIMfBRep_var& selection, const Label* label) {
    bool takesPiece = label->kind == Label::Node && selection->IsBRepType(BRepType::Functional);
    return WithFathers(label, QORMfGetDiezele(shape), [&](const Label* element) -> const Label* {
      auto found = element->tag == drawnBefore ? same.find(element->name) : same.end();
      if (found == same.end() || !(found->second.isWhole || takesPiece)) return element;
      return qor::naming::Intern({.tag = drawnNow, .name = found->second.name});
    });
  };
  QORListPtrQORISpecObject users;
  QORBrpAnalyseImpact(before, users);
  for (QORISpecObject* owned : users) {
    QORISpecObject_var user = qor::Take(owned), father = user->GetFather();
    if (QORISketch_var(father)) ForgetWall(AxisOf(father));  // walls drawn anew take nothing along
    QORIMfBRep_var selection = user;
    auto* label = selection ? qor::naming::ReadLabelFeature(selection->GetLabel()) : nullptr;
    auto* renamed = label ? rename(selection, label) : nullptr;
    if (renamed != label) QORMfRename(selection, renamed);
  }
}

void KeepFaces(const QORISpecObject_var& shape, const QORISpecObject_var& sketch) {
  QORISpecObject_var before = shape->GetAttribute(Profile)->GetSpecObject();
  // Else the planes follow the outline, and what kept its wall would wander on it.
  bool isSteady = shape->GetAttribute(SteadyFaces)->GetInteger();
  if (!before || !isSteady) return;
  // A sketch that has lost its support lies nowhere, and nothing can stay there. One that looks another way makes a
  // shape that lies elsewhere.
  Flush(qor::Guard([&] {
    QORMathTransformation former = FrameOfFaces(shape), now = FrameOfAxis(AxisOf(sketch)), kept;
    if (former.GetMatrix().GetThirdColumn() * now.GetMatrix().GetThirdColumn() > 1 - QOREpsg) {
      kept = KeptPlace(former, now);
      RenameWalls(shape, before, sketch);
    }
    qor::WriteTransformation(shape->GetAttribute(FaceFrame), kept);
  }));
}
}  // namespace neighbours
