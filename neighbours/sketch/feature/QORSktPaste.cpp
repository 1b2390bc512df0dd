// Copy and paste of sketches. What a sketch stands on may stay behind: in another part it takes the reference plane of
// the same kind, and without one it keeps its place in space. A sketch that comes without its shape lies in the body
// that people point at.
#include <cmath>
#include <map>
#include <utility>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathConstants.h"
#include "NumKit/sorting/QORMathPackedArray.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/clipboard/PlainCCPRules.h"
#include "PartKernel/clipboard/QORMfCCP.h"
#include "PartKernel/clipboard/drop_motion.h"
#include "PartKernel/clipboard/selected_paths.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartKernel/shapes/QORMfSolidGeom.h"
#include "commands/history/turn.h"
#include "commands/selection/mouse.h"
#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "features/QORIProperty.h"
#include "features/paths/QORPathElement.h"
#include "features/stored_values.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DImportedGeometrySet.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/making.h"
#include "neighbours/shapes/lead_from_face.h"
#include "neighbours/shapes/paste_place.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/feature/projection.h"
#include "neighbours/sketch/place/follow_dimensions.h"
#include "neighbours/sketch/place/keep_place.h"
#include "neighbours/sketch/place/position.h"
#include "products/services.h"
#include "scene/QORGraphicElementIntersection.h"
#include "system/at_load.h"
#include "system/catalogs.h"

class QORSktPaste : public PlainCCPRules<QORMfCCP> {
  QOR_CLASS(QORSktPaste, QORMfCCP)

  int IsElementValidForPaste(QORPathElement* path) const override {
    QORIBRepAccess_var picked = path ? qor::Take(path->SearchObject(QORIBRepAccess::ClassName())) : nullptr;
    return !picked || neighbours::IsFlatFace(picked);
  }

  // Drawn elements are no result that could be imported.
  int BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                      QORFormat* format) override {
    if (!format || !format->IsNamed("QORPrtResult")) return QORMfCCP::BoundaryExtract(boundary, objects, format);
    boundary.RemoveAll();
    return 0;
  }

  int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
             QORListValQORBaseUnknown_var* targets) override;

 private:
  void TakeSupport(const QORBaseUnknown_Associations& associations, QORPathElement* pointed);
  void StandWherePointed(QORListValQORBaseUnknown_var* targets);
  void TakePlace(QORListValQORBaseUnknown_var* targets);
};
QOR_REGISTER(QORSktPaste, DataExtension, "SketcherInterfaces", "Sketch")
QOR_ANSWERS(QORSktPaste, QORICutAndPastable)
QOR_ANSWERS(QORSktPaste, QORIMechanicalCCP)

// Only copies in the clipboard have it: the number of the plane that they refer to among those of their part.
static constexpr const char* PlaneNumber = "SketchPlaneNumber";

static void RememberPlane(const QORISpecAttribute_var& link) {
  QORISpecObject_var plane = link->GetSpecObject();
  QORIPrtPart_var part = plane ? qor::PartOf(plane) : nullptr;
  int number = part ? part->GetReferencePlanes().Locate(plane) : 0;
  if (number) QORIProperty_var(link->GetOwner())->define_property(PlaneNumber, short(number));
}

// The one of that number in the part that the copy came to.
static QORISpecObject_var RecallPlane(const QORISpecAttribute_var& link) {
  QORIProperty_var properties = link->GetOwner();
  int number = properties->get_property_value(PlaneNumber).GetShort();
  properties->delete_property(PlaneNumber);
  QORIPrtPart_var part = number ? qor::PartOf(link->GetOwner()) : nullptr;
  return part && number <= part->GetReferencePlanes().Size() ? part->GetReferencePlanes()[number] : nullptr;
}

static QORISpecAttribute_var SupportOf(const QORISpecObject_var& sketch) {
  return neighbours::AxisOf(sketch)->GetAttribute("GenerElts");
}

// A face or spot where people expect to find what they paste.
static bool PointsAtPlace(QORPathElement* path) {
  return path && (qor::Take(path->Search(QORGraphicElementIntersection::ClassId())) ||
                  qor::Take(path->SearchObject(QORIRSur::ClassName())));
}

static bool IsHeldByOthers(const QORISpecObject_var& sketch) {
  return qor::ChildrenOf(sketch, QORI2DImportedGeometrySet::ClassName()).Size() > 0;
}

// Several sketches of one paste are named together, once all is done.
static void Tell(const char* what, const QORISpecObject_var& sketch) {
  static std::map<std::string, QORListValQORISpecObject_var> told;
  if (!qor::Turn::Get().ServesUser()) return;
  if (told.empty())
    qor::TellTogether([] {
      QORUnicodeString text;
      for (const auto& [key, sketches] : std::exchange(told, {})) {
        QORUnicodeString names;
        for (const QORISpecObject_var& one : sketches)
          if (QORISketch_var(one)) qor::AddToList(names, qor::AliasOf(one));
        if (names.IsEmpty()) continue;  // the paste failed
        text += (text.IsEmpty() ? "" : ". ") + QORMsgCatalog::BuildMessage("ShapeCommands", key.c_str(), &names, 1);
      }
      return text;
    });
  told[what].Append(sketch);
}

int QORSktPaste::Update(QORBaseUnknown_Associations& associations, QORFormat* format,
                        QORListValQORBaseUnknown_var* targets) {
  int result = QORMfCCP::Update(associations, format, targets);
  QORISpecObject_var sketch = GetImpl();
  if (QORSpecIsClipSource(sketch->GetFeatContainer())) {
    RememberPlane(SupportOf(sketch));
    for (const QORISpecAttribute_var& source : neighbours::ListSources(sketch)) RememberPlane(source);
    const QORISpecObject_var shape = sketch->GetFather();
    if (QORISpecObject_var original = shape ? associations.WasAssociatedTo(shape) : nullptr)
      neighbours::RememberDirection(shape, original);
    return result;
  }
  for (const QORISpecAttribute_var& source : neighbours::ListSources(sketch))
    if (QORISpecObject_var plane = RecallPlane(source)) source->SetSpecObject(plane);
  TakeSupport(associations, FirstPathOf(targets));
  if (neighbours::LeaveSourcesBehind(sketch)) Tell("LeavesDimensions", sketch);
  neighbours::ForgetDirection(sketch->GetFather());
  StandWherePointed(targets);
  if (PointsAtPlace(FirstPathOf(targets)) && IsHeldByOthers(sketch)) Tell("HeldByDimensions", sketch);
  neighbours::FollowDimensions(sketch);
  if (!sketch->GetFather()) TakePlace(targets);
  return result;
}

void QORSktPaste::TakeSupport(const QORBaseUnknown_Associations& associations, QORPathElement* pointed) {
  QORISpecObject_var sketch = GetImpl(), support = SupportOf(sketch)->GetSpecObject(),
                     chosen = associations.IsAssociatedTo(support);
  // It comes without a shape that leads it there, or nothing is left that people could have exchanged.
  if (pointed && (!sketch->GetFather() || !support || qor::IsLost(SupportOf(sketch)))) {
    QORISpecObject_var plane = PlaneForSketch(pointed, sketch->GetFeatContainer());
    if (!plane && !IsElementValidForPaste(pointed))
      qor::Raise(new QORMfErrInvalidDestination("No sketch can lie there"));
    if (plane) chosen = plane;
  }
  QORISpecObject_var ownPlane = RecallPlane(SupportOf(sketch));
  if (ownPlane) SupportOf(sketch)->SetSpecObject(ownPlane);
  if (chosen) {
    QORIRSur_var picked = pointed ? qor::Take(pointed->SearchObject(QORIRSur::ClassName())) : nullptr;
    neighbours::ExchangeSupport(neighbours::AxisOf(sketch), chosen, picked);
    if (QORIMfBRep_var(support) && support->GetFather() == sketch) sketch->Remove(support);  // the face it stood on
    QORIMfBRep_var face = chosen;
    if (!face || chosen->GetFather()) return;
    QORIMechanicalFeature_var(chosen)->ChangeMechanicalFather(sketch);
    face->RetargetSupport();
    return;
  }
  // A face came along as a selection; the shape that it is looked up on may have stayed behind.
  QORIMfBRep_var face = support;
  QORISpecObject_var shape = face ? face->GetSupport() : support;
  if (shape && (shape->GetFeatContainer() == sketch->GetFeatContainer() || associations.IsAssociatedTo(shape))) return;
  if (support && !ownPlane) QORISketch_var(sketch)->SetSupport(nullptr);
  if (face && support->GetFather() == sketch) sketch->Remove(support);
}

// The next of the lengths 1, 2, 5, 10 and so on that is no shorter. Told in kilometres its scale is a whole number,
// which keeps the step exact.
static double RoundStep(double length) {
  constexpr double Kilometre = 1e6;
  constexpr int mode = QORMathOneTwoFive;
  float scale, value = float(length / Kilometre), digit = QORMathRoundingFloat(&value, &scale, &mode);
  return digit * Kilometre / scale;
}

// Where people point, as the frame sees it. The mouse tells no more than the pixel: the place is rounded, so that what
// is dropped on the middle of a face lies there and not a little beside it.
static QORMathPoint PointedIn(const QORMathTransformation& frame, const QORPathElement& path,
                              const QORGraphicElementIntersection_var& hit) {
  QORMathPoint place = frame.Inverse() * (ComputeTransfo(path).Inverse() * hit->GetIntersection());
  double step = RoundStep(std::max(hit->GetPixelSize(), 1e-3));
  return {std::round(place.GetX() / step) * step, std::round(place.GetY() / step) * step, 0};
}

// The triangles of a picture lie up to this far off the form, and so does their middle. Where that of the drawing is
// the same, it is exact.
static constexpr double PictureBlur = 0.2;

static QORMathPoint2D MiddleOfForm(const QORISpecObject_var& sketch, const QORMathPoint2D& inPicture) {
  const QORMathPoint2D drawn = neighbours::MiddleOfDrawing(sketch);
  return drawn.DistanceTo(inPicture) < PictureBlur ? drawn : inPicture;
}

// Set only where the drag left something.
static QORISpecAttribute_var DroppedPlaceOf(const QORISpecObject_var& feature) {
  QORISpecAttribute_var stored = feature ? feature->GetAttribute("_TmpTransfo") : nullptr;
  return stored && stored->Size() ? stored : nullptr;
}

// What was dragged lands where people point, before its dimensions pull it back. A shape told then where the middle of
// its form lies within the sketch; a sketch whose shape has none, or that comes alone, has the middle of its drawing
// there.
void QORSktPaste::StandWherePointed(QORListValQORBaseUnknown_var* targets) {
  QORISpecObject_var sketch = GetImpl();
  QORISpecAttribute_var form = DroppedPlaceOf(sketch->GetFather()), displacement = form ? form : DroppedPlaceOf(sketch);
  QORPathElement* path = FirstPathOf(targets);
  if (!displacement || !path) return;
  const QORMathPoint2D middle =
      form ? MiddleOfForm(sketch, {form->GetDouble(1), form->GetDouble(2)}) : neighbours::MiddleOfDrawing(sketch);
  if (!form) displacement->ClearValue();
  QORGraphicElementIntersection_var pointed = qor::Take(path->Search(QORGraphicElementIntersection::ClassId()));
  if (!pointed) return;
  QORISpecObject_var axis = neighbours::AxisOf(sketch);
  const QORMathTransformation frame = neighbours::FrameOfAxis(axis),
                              fromMiddle = neighbours::DisplacementOf(axis).Inverse();
  displacement->ClearValue();
  const QORMathPoint place = fromMiddle * PointedIn(frame * fromMiddle, *path, pointed);
  const QORMathVector shift = place - QORMathPoint(middle.GetX(), middle.GetY(), 0);
  neighbours::MoveAxis(axis, QORMathTransformation(frame * shift));
}

// The paste does the same in steps: the sketch takes the plane, moves to the place, and its shape turns to the face.
static std::optional<QORMathTransformation> MotionOfDrop(const QORISpecObject_var& shape, const QORMathPoint& middle,
                                                         const QORPathElement& pointed) {
  QORIShapeFeatureProperties_var properties = shape;
  QORISpecObject_var sketch = properties ? properties->GiveMeYourFavoriteSketches().First() : nullptr;
  QORIRSur_var face = qor::Take(pointed.SearchObject(QORIRSur::ClassName()));
  QORPathElement_var plane = qor::Take(pointed.GetSubPath(QORPlane::ClassName()));
  QORGraphicElementIntersection_var hit = qor::Take(pointed.Search(QORGraphicElementIntersection::ClassId()));
  if (!sketch || !hit || !(face || plane)) return std::nullopt;
  if (qor::IsLost(SupportOf(sketch))) return std::nullopt;  // nobody knows where it would come from
  QORISpecObject_var axis = neighbours::AxisOf(sketch), support = face ? nullptr : plane->GetLeafElement();
  QORMathTransformation before = neighbours::FrameOfAxis(axis), after = neighbours::FrameInstead(axis, support, face),
                        turn, turnedOver;
  if ((face || neighbours::StandsOnFace(sketch)) && neighbours::SideOf(sketch, before, after) == neighbours::Side::Back)
    turnedOver = neighbours::Sideways();
  if (face && !neighbours::StandsOnFace(sketch) && neighbours::LeadsAway(shape))
    turn = QORMathTransformation(QORMathPlane());  // a mirror
  QORMathVector shift = PointedIn(after, pointed, hit) - turnedOver * (before.Inverse() * middle);
  shift = shift - shift * QORMathK * QORMathK;
  return after * QORMathTransformation(shift) * turnedOver * turn * before.Inverse();
}

// Where the form is that of the drawing: a turned shape has another one.
static QORMathPoint MiddleTaken(const QORISpecObject_var& shape, const QORMathPoint& middle) {
  const QORIShapeFeatureProperties_var properties = shape;
  const QORISpecObject_var sketch = properties ? properties->GiveMeYourFavoriteSketches().First() : nullptr;
  const QORPathElement_var taken = qor::GetDragStart();
  const QORGraphicElementIntersection_var hit =
      taken ? qor::Take(taken->Search(QORGraphicElementIntersection::ClassId())) : nullptr;
  const std::vector<QORMathBox> figures = sketch ? neighbours::ExtentsOfFigures(sketch) : std::vector<QORMathBox>();
  if (!hit || figures.size() < 2) return middle;
  const QORMathTransformation frame = neighbours::FrameOfAxis(neighbours::AxisOf(sketch));
  const QORMathPoint whole = frame.Inverse() * middle,
                     point = frame.Inverse() * (ComputeTransfo(*taken.Get()).Inverse() * hit->GetIntersection());
  const QORMathPoint2D drawn = neighbours::MiddleOfDrawing(sketch);
  if (drawn.DistanceTo({whole.GetX(), whole.GetY()}) >= PictureBlur) return middle;
  const QORMathPoint inDrawing(point.GetX(), point.GetY(), 0);
  const QORMathPoint2D own = neighbours::MiddleOf(*std::ranges::min_element(
      figures, {}, [&](const QORMathBox& figure) { return figure.SquareDistanceTo(inDrawing); }));
  return frame * QORMathPoint(own.GetX(), own.GetY(), whole.GetZ());
}

QOR_AT_LOAD {
  GetDropMotion() = MotionOfDrop;
  GetTakenMiddle() = MiddleTaken;
};

void QORSktPaste::TakePlace(QORListValQORBaseUnknown_var* targets) {
  QORISpecObject_var sketch = GetImpl();
  QORPathElement* path = FirstPathOf(targets);
  QORIBasicTool_var tool = path ? qor::Take(path->SearchObject(QORIBasicTool::ClassName())) : nullptr;
  QORIPrtPart_var part = qor::PartOf(sketch);
  if (!tool && part) tool = part->GetCurrentTool();
  if (QORIDescendants_var children = tool) children->AppendChild(sketch);
}
