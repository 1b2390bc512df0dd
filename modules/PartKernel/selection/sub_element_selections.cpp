// Selections of what comes with a face: its axis, its centre or apex, its plane. They read the surface of the face each
// time they are asked. A face without such a thing gives the default point, direction or plane.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathPoint.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/interfaces/QORICharacteristicAxis.h"
#include "PartKernel/interfaces/QORICharacteristicExtremity.h"
#include "PartKernel/interfaces/QORICharacteristicPlanarSubElement.h"
#include "PartKernel/interfaces/QORIMfAxis.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfExtremity.h"
#include "PartKernel/interfaces/QORIMfPlanarSubElement.h"
#include "PartKernel/selection/QORBRepAccessSubElemImpl.h"
#include "PartKernel/selection/reference_words.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORTabulatedCylinder.h"

using Services = QORMfTopoServices;
using Factory = QORIMfBRepFactory;

namespace {
template <class Characteristic, class Geometry>
class SubElement : public qor::Answers<QORBRepAccessSubElemImpl, Characteristic, Geometry> {
 public:
  using qor::Answers<QORBRepAccessSubElemImpl, Characteristic, Geometry>::Answers;

  QORIRSur_var GetSupportRSur() override { return this->face; }

  int genericOperation(int position) override { return this->AnswerByPosition(position); }

 protected:
  static QORIRSur_var FaceOf(const QORBaseUnknown_var& selection) {
    qor::Var<Characteristic> same = selection;
    return same ? same->GetSupportRSur() : nullptr;
  }

  template <class Feature,
            Feature (Factory::*create)(const QORIBRepAccess_var&, unsigned long, const QORBaseUnknown_var&)>
  static QORISpecObject_var By(Factory& factory, const QORIBRepAccess_var& selection, unsigned long flags,
                               const QORISpecObject_var& support) {
    return (factory.*create)(selection, flags, support);
  }
};
}  // namespace

class QORAxisImpl : public SubElement<QORICharacteristicAxis, QORLine> {
  QOR_CLASS(QORAxisImpl, QORBRepAccessSubElemImpl)
  using SubElement::SubElement;

  QORMathPoint GetOrigin() override { return Read().origin; }

  QORMathDirection GetDirection() override { return Read().direction; }

  using QORLine::GetDirection, QORLine::GetOrigin;

 protected:
  const Kind& GetKind() const override {
    static const Kind kind{ElementType::Axis,
                           MfLabelAxisExtension,
                           strSelAxis,
                           FaceOf,
                           By<QORIMfAxis_var, &Factory::CreateAxisOnFsur>,
                           "xxxxnnxxnnn...x.x.xnxnxx..nnnxxnxnxxnxnnnxnnnnnnxxx....xxxx"};
    return kind;
  }

 private:
  struct Line {
    QORMathPoint origin;
    QORMathDirection direction{1, 0, 0};
  };

  Line Read() {
    Line line;
    int limited;
    QORMathPoint start, end;
    if (QORGeometry_var surface = face)
      Services::GetMathAxis(surface, limited, line.origin, line.direction, start, end);
    return line;
  }
};
QOR_REGISTER(QORAxisImpl, Implementation, "RidadudovaZavuzaz")
QOR_ANSWERS(QORAxisImpl, QORICharacteristicAxis)
QOR_ANSWERS(QORAxisImpl, QORLine)

class QORExtremityImpl : public SubElement<QORICharacteristicExtremity, QORPoint> {
  QOR_CLASS(QORExtremityImpl, QORBRepAccessSubElemImpl)
  using SubElement::SubElement;

  QORMathPoint GetPoint() override {
    QORMathPoint point;
    QORMathDirection unused(1, 0, 0);
    if (QORGeometry_var surface = face) Services::GetMathExtremity(surface, point, unused);
    return point;
  }

  using QORPoint::GetPoint;

 protected:
  const Kind& GetKind() const override {
    static const Kind kind{ElementType::Extremity,
                           MfLabelExtremityExtension,
                           strSelExtremity,
                           FaceOf,
                           By<QORIMfExtremity_var, &Factory::CreateExtremityOnFsur>,
                           ""};
    return kind;
  }
};
QOR_REGISTER(QORExtremityImpl, Implementation, "RidadudovaZavuzaz")
QOR_ANSWERS(QORExtremityImpl, QORICharacteristicExtremity)
QOR_ANSWERS(QORExtremityImpl, QORPoint)

// Of a face that is not flat: a flat one is a plane itself.
class QORPlanarSubElementImpl : public SubElement<QORICharacteristicPlanarSubElement, QORPlane> {
  QOR_CLASS(QORPlanarSubElementImpl, QORBRepAccessSubElemImpl)
  using SubElement::SubElement;

  QORMathPlane GetMathPlane() override {
    QORMathPlane plane;
    GetMathPlane(plane);
    return plane;
  }

  // What there is none of stays as it is.
  void GetMathPlane(QORMathPlane& plane) override {
    if (QORGeometry_var surface = face) Services::GetMathPlanarSubElem(surface, plane);
  }

  void frame(QORMathPoint&, QORMathVector&, QORMathVector&) override {}

  void originAndNormal(QORMathPoint& origin, QORMathVector& normal) override {
    if (QORTabulatedCylinder_var(face)) QORPlane::originAndNormal(origin, normal);
  }

 protected:
  const Kind& GetKind() const override {
    static const Kind kind{ElementType::PlanarSubElement,
                           MfLabelPlanarSubElementExtension,
                           strSelPlanarSubElement,
                           FaceOf,
                           By<QORIMfPlanarSubElement_var, &Factory::CreatePlanarSubElementOnFsur>,
                           ".................xx....................................xx.............."};
    return kind;
  }
};
QOR_REGISTER(QORPlanarSubElementImpl, Implementation, "RidadudovaZavuzaz")
QOR_ANSWERS(QORPlanarSubElementImpl, QORICharacteristicPlanarSubElement)
QOR_ANSWERS(QORPlanarSubElementImpl, QORPlane)

// --- Made from a face ---

template <class Selection>
static QORIBRepAccess_var Select(const QORIRSur_var& face) {
  if (!face.Get()) return nullptr;
  QORIBRepAccess_var selection = qor::Take(qor::Unknown(new Selection(face)));
  selection->Init();
  return selection;
}

QORIBRepAccess_var QORMfBRepUtils::CreateAxisAccess(const QORIRSur_var& face) { return Select<QORAxisImpl>(face); }

QORIBRepAccess_var QORMfBRepUtils::CreateExtremityAccess(const QORIRSur_var& face) {
  return Select<QORExtremityImpl>(face);
}

QORIBRepAccess_var QORMfBRepUtils::CreatePlanarSubElementAccess(const QORIRSur_var& face) {
  return Select<QORPlanarSubElementImpl>(face);
}
