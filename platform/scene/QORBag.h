#pragma once
// What bags of space and of a plane have in common: they hold children and move them.
#include <optional>

#include "scene/representations/QOR4x4Matrix.h"
#include "scene/representations/QORRep.h"

template <class Base>
class QORBag : public Base {
 public:
  using Base::Base;

  ~QORBag() override { RemoveAllChildren(); }

  // Holds a reference. 1 when the bag changed: a child that is here already stays where it is.
  int AddChild(QORRep* child) override;
  int RemoveChild(QORRep* child);
  void RemoveAllChildren();

  std::vector<QORRep*> GetChildren() const override { return {children.begin(), children.end()}; }

  int GetChildrenNumber() const { return int(children.size()); }

  void ReplaceChild(QORRep& child, QORRep* by) override;

  void SetMatrix(const QOR4x4Matrix& given);

  const QOR4x4Matrix* GetMatrix() const override { return matrix ? &*matrix : nullptr; }

  void ChangeAttributes(QORVisPropertyType, int, const QORRep::AttributeChange&) override {}  // its children have them

  void Destroy() override;  // with the children that only it shows
  void Draw(QORRender& render) override;

 protected:
  QORMathBox Measure() const override;

  std::vector<QORRep_var> children;

 private:
  std::optional<QOR4x4Matrix> matrix;
};
