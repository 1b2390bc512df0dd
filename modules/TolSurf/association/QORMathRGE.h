#pragma once
// Reference geometry elements as plain geometry. A class of surfaces stands for the motions that leave its surfaces in
// place, and has the point, line and plane that tell them: a cylinder is known by its axis, for example.
#include <tuple>
#include <type_traits>

#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathPoint.h"
#include "PartFacets/interfaces/tolerancing_codes.h"
#include "system/component/identifiers.h"

using QORTTRSClass = QORMmrTTRSClass;

class QORMathRGE {
 public:
  virtual QORMmrTTRSClass GetTTRSclass() const { return QORMmrTTRSClass_None; }

  virtual QORTTRSClass GetTTRSClass() const { return GetTTRSclass(); }

  // S_OK, or E_FAIL for what the class does not have: the argument stays as it is.
  virtual HRESULT GetMathPoint(QORMathPoint&) const { return E_FAIL; }

  virtual HRESULT GetMathLine(QORMathLine&) const { return E_FAIL; }

  virtual HRESULT GetMathPlane(QORMathPlane&) const { return E_FAIL; }

  virtual ~QORMathRGE() = default;
};

template <QORMmrTTRSClass Class, class... Elements>
class MathRGEOf : public QORMathRGE {
 public:
  explicit MathRGEOf(const Elements&... elements) : elements(elements...) {}

  QORMmrTTRSClass GetTTRSclass() const override { return Class; }

  HRESULT GetMathPoint(QORMathPoint& point) const override { return Get(point); }

  HRESULT GetMathLine(QORMathLine& line) const override { return Get(line); }

  HRESULT GetMathPlane(QORMathPlane& plane) const override { return Get(plane); }

 private:
  template <class Element>
  HRESULT Get(Element& out) const {
    if constexpr ((std::is_same_v<Element, Elements> || ...)) {
      out = std::get<Element>(elements);
      return S_OK;
    } else {
      return E_FAIL;
    }
  }

  std::tuple<Elements...> elements;
};

class QORMathSphericalRGE : public MathRGEOf<QORMmrTTRSClass_Spherical, QORMathPoint> {
  using MathRGEOf::MathRGEOf;
};

class QORMathCylindricalRGE : public MathRGEOf<QORMmrTTRSClass_Cylindrical, QORMathLine> {
  using MathRGEOf::MathRGEOf;
};

class QORMathPlanarRGE : public MathRGEOf<QORMmrTTRSClass_Planar, QORMathPlane> {
  using MathRGEOf::MathRGEOf;
};

class QORMathPrismaticRGE : public MathRGEOf<QORMmrTTRSClass_Prismatic, QORMathLine, QORMathPlane> {
  using MathRGEOf::MathRGEOf;
};

class QORMathRevoluteRGE : public MathRGEOf<QORMmrTTRSClass_Revolute, QORMathPoint, QORMathLine> {
  using MathRGEOf::MathRGEOf;
};

class QORMathComplexRGE : public MathRGEOf<QORMmrTTRSClass_Complex, QORMathPoint, QORMathLine, QORMathPlane> {
  using MathRGEOf::MathRGEOf;
};

// A new element of the class out of those of the three that it has; null for no class.
QORMathRGE* NewMathRGE(QORMmrTTRSClass type, const QORMathPoint& point, const QORMathLine& line,
                       const QORMathPlane& plane);
