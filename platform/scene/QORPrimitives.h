#pragma once
// What representations made of primitives have in common. Primitives count from 1; a pick of one gives its number back.
#include "scene/QORGraphicPrimitive.h"
#include "scene/representations/QORRep.h"

template <class Base>
class QORPrimitives : public Base {
 public:
  using Base::Base;

  ~QORPrimitives() override { RemoveAllGP(); }

  void AddGP(QORGraphicPrimitive* primitive, const QORGraphicAttributeSet& set = {});  // holds a reference
  void RemoveGP(QORGraphicPrimitive* primitive);
  void RemoveAllGP();

  int GetGPNumber() const { return int(items.size()); }

  QORGraphicPrimitive* GetGP(int number) const { return items[number - 1].primitive; }  // borrowed

  QORGraphicAttributeSet& GetGPAttributeSet(int number) {
    this->Touch();
    return items[number - 1].set;
  }

  const QORGraphicAttributeSet& GetGPAttributeSet(int number) const { return items[number - 1].set; }

  void ChangeAttributes(QORVisPropertyType type, int element, const QORRep::AttributeChange& change) override;
  void Draw(QORRender& render) override;

 protected:
  QORMathBox Measure() const override;

 private:
  struct Item {
    QORGraphicPrimitive* primitive;
    QORGraphicAttributeSet set;
  };

  std::vector<Item> items;
};
