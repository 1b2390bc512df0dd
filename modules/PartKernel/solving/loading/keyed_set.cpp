#include "PartKernel/solving/loading/keyed_set.h"

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"
#include "geometry/QORPlane.h"
#include "products/QORIAProduct.h"
#include "products/QORIMovable.h"
#include "products/QORIProduct.h"
#include "solver/QORSolverNodes.h"
#include "solver/QORSolverSession.h"
#include "system/errors.h"

static QORMathBox BoxOf(const QORBaseUnknown_var& object);

static void AddMoved(QORMathBox& box, const QORMathBox& added, const QORMathTransformation& place) {
  if (added.IsEmpty()) return;
  QORMathPoint corners[2];
  added.GetLow(corners[0]);
  added.GetHigh(corners[1]);
  for (int i = 0; i < 8; ++i)
    box.AddInside(place * QORMathPoint(corners[i & 1].GetX(), corners[i >> 1 & 1].GetY(), corners[i >> 2].GetZ()));
}

// In the product that holds it. An empty component lies at its place.
static QORMathBox BoxOfProduct(const QORIProduct_var& product) {
  QORMathBox box;
  QORIProduct_var reference = product->ReferenceOf();
  QORMathTransformation place = QORIMovable_var(product)->WorldPlace();
  if (!reference) return box;
  AddMoved(box, BoxOf(reference->ContentOf(0)), place);
  for (const QORBaseUnknown_var& component : QORIAProduct_var(reference)->ListProducts())
    AddMoved(box, BoxOfProduct(component), place);
  if (box.IsEmpty()) box.AddInside(place * QORMathPoint(0, 0, 0));
  return box;
}

static QORMathBox BoxOf(const QORBaseUnknown_var& object) {
  if (QORIProduct_var product = object) return BoxOfProduct(product);
  if (QORIPrtPart_var part = object) {
    QORBody_var body = part->GetMainToolBody();
    return body ? body->box() : QORMathBox();
  }
  // The solid of a shape is that of its body so far, and planes have no end: what they are made from comes along.
  if (QORIShapeInOutAccess_var(object) || QORPlane_var(object)) return {};
  QORISpecObject_var feature = object;
  QORISpecAttribute_var result = feature ? feature->GetAttribute("ResultOUT") : nullptr;
  QORIGeometricalElement_var element = result ? result->GetSpecObject() : feature;
  if (!element) return {};
  if (QORBody_var body = element->GetBodyResult()) return body->box();
  QORGeometry_var geometry = element->GetGeometryResult();
  return geometry ? geometry->box() : QORMathBox();
}

QORSolverSet* MakeKeyedSet(const QORBaseUnknown_var& object) {
  QORBaseUnknown* key = object->GetImpl();
  key->AddRef();  // until the solver lets the key go
  auto* set = new QORSolverSet(key);
  QORMathBox box;
  Flush(qor::Guard([&] { box = BoxOf(object); }));  // what cannot be built has no place yet
  QORMathPoint low, high;
  if (box.IsEmpty()) return set;
  box.GetLow(low);
  box.GetHigh(high);
  double reach = low.DistanceTo(high) / 2, middle[3];
  ((low + high) / 2).GetCoord(middle);
  set->SetExtent(middle, reach);
  if (QORIMovable_var movable = object) {
    double place[12];  // its axes come first
    movable->WorldPlace().GetCoef(place, 12);
    set->SetAxes(place);
  }
  return set;
}

QORSolverNode* TopOfNode(QORSolverNode* node, const QORSolverNode* end) {
  while (node->GetFather() && node->GetFather() != end) node = node->GetFather();
  return node;
}

QORSolverSet* MakeBodyIn(QORSolverSet& all, const QORBaseUnknown_var& bloc) {
  QORIExtBloc_var extension = bloc;
  QORListValQORBaseUnknown_var along = extension ? extension->ListAncestriesToMove() : QORListValQORBaseUnknown_var();
  QORSolverSet *own = MakeKeyedSet(bloc), *body = &all;
  if (along.Size()) all.AddNode(body = new QORSolverSet(nullptr));
  body->AddNode(own);
  for (const QORIBloc_var other : along) {
    QORSolverSet* set = QORSolverSession::AlreadyKnowsAsASet(SolverKey(other));  // as its constraints came first
    if (!set) set = MakeKeyedSet(other);
    if (other->IsFixed() == Fixed) set->SetFix(1);
    body->AddNode(TopOfNode(set, &all));
  }
  return own;
}
