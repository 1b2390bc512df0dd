#pragma once
// What stands for an object in displays. Representations are counted: a display holds its own, a bag its children. A
// representation made with new is released by its maker once somebody holds it: bag->AddChild(qor::Take(new …)).
#include <functional>
#include <memory>
#include <vector>

#include "NumKit/QORMathBox.h"
#include "scene/QORGraphicAttributeSet.h"
#include "scene/QORModelIdentificator.h"
#include "scene/QORVisProperties.h"

class QOR4x4Matrix;
class QORExtIVisu;
class QORRender;
class QORVisuController;

class QORRep : public qor::Object {
  QOR_CLASS(QORRep, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  explicit QORRep(const QORModelIdentificator& object = {}) : identificator(object) {}

  QORRep(const QORRep&) = delete;

  // Empty once the display that made it is gone.
  QORModelIdentificator GetModelIdentificator() const {
    return displayed && display.expired() ? QORModelIdentificator() : identificator;
  }

  void SetModelIdentificator(const QORModelIdentificator& object) { identificator = object; }

  void SetControllerId(QORVisuController*) {}  // there is one controller for all

  // Attributes; asking for them to change them makes the picture outdated, and its room, where what is hidden has none.
  QORGraphicAttributeSet& GetGraphicAttributeSet() {
    OnTouch();
    for (QORRep* parent : parents) parent->Resize();
    return attributes;
  }

  const QORGraphicAttributeSet& GetGraphicAttributeSet() const { return attributes; }

  void SetGraphicAttributeSet(const QORGraphicAttributeSet& given) { GetGraphicAttributeSet() = given; }

  void SetColor(unsigned kind) { GetGraphicAttributeSet().SetColor(kind); }

  void SetColorRGBA(int red, int green, int blue, int alpha = 255) {
    GetGraphicAttributeSet().SetColorRGBA(red, green, blue, alpha);
  }

  void SetLineType(int type) { GetGraphicAttributeSet().SetLineType(type); }

  void SetThickness(int thickness) { GetGraphicAttributeSet().SetThickness(thickness); }

  void SetPickMode(int notPickable) { GetGraphicAttributeSet().SetPickMode(notPickable); }

  void SetShowMode(int hidden, int = 0) { GetGraphicAttributeSet().SetShowMode(hidden); }

  // Changes the attributes of all that is drawn here of this kind, or of one sub-element alone.
  using AttributeChange = std::function<void(QORGraphicAttributeSet&)>;

  virtual void ChangeAttributes(QORVisPropertyType type, int element, const AttributeChange& change) {
    if (type == QORVisLineic && !element) change(GetGraphicAttributeSet());
  }

  // Which attributes of this representation hold for all below it: 4 colour, unless that is white, 16 thickness, 64
  // line type. Each call adds one, 0 ends all.
  enum Inheritance { InheritColor = 4, InheritThickness = 16, InheritLineType = 64 };

  void SetInheritanceMode(int mode);

  int GetInheritanceMode() const { return inheritance; }

  // Drawing: shaded or not, and highlighted as the end of a path. Whoever overrides one of them is drawn in all ways.
  virtual void Draw(QORRender&) {}

  virtual void DrawShading(QORRender& render, int = 0) { Draw(render); }

  virtual void DrawPath(QORRender& render, int = 0) { DrawShading(render); }

  virtual bool IsBeforeAll() const { return false; }  // also before what is highlighted, right below a viewpoint

  virtual int AddChild(QORRep* /*child*/) { return 0; }  // 1 when it holds a new one now

  virtual std::vector<QORRep*> GetChildren() const { return {}; }  // borrowed

  virtual const QOR4x4Matrix* GetMatrix() const { return nullptr; }  // of what it holds; null: the identity

  // What is drawn, as seen from what holds it; empty when nothing is, or nobody knows where.
  const QORMathBox& GetBox() const;
  // The bounding element is made anew when somebody asks for it, with 1 also that of all around.
  void ComputeBoundingElement(int parents = 0);

  // Ends its drawing, wherever it is held. When it is the one of a living object, that object is drawn anew at the next
  // commit and takes its places.
  virtual void Destroy();

  int IsDestroyed() const { return destroyed; }

  static std::vector<qor::Var<QORRep>> TakeDestroyed();  // since the last call, for the commit

  void Revive() { destroyed = false; }

  QORExtIVisu* GetDisplay() const;  // that made it; null when it died or there is none

  void SetDisplay(const std::shared_ptr<QORExtIVisu*>& life) {
    display = life;
    displayed = life != nullptr;
  }

  const std::vector<QORRep*>& GetParents() const { return parents; }

  bool HasLivingParent() const;  // one that is not destroyed

  bool LiesIn(const QORRep& root) const;  // is held by it, at whatever depth, or is it

  // Null closes the places that the child has here; one that is here already is not added again.
  virtual void ReplaceChild(QORRep& /*child*/, QORRep* /*by*/) {}

  void LeaveParents(QORRep* successor = nullptr);

  void Touch();  // the picture is outdated

 protected:
  virtual QORMathBox Measure() const { return {}; }

  virtual void ForgetBounds() {}

  virtual void OnTouch() {}

  void Resize();  // the box is outdated too

  void Join(QORRep& parent) { parents.push_back(&parent); }

  void Leave(QORRep& parent);
  template <class>
  friend class QORBag;

 private:
  QORModelIdentificator identificator;
  std::weak_ptr<QORExtIVisu*> display;
  QORGraphicAttributeSet attributes;
  int inheritance = 0;
  bool displayed = false, destroyed = false;
  std::vector<QORRep*> parents;  // they hold this one, so none of them is gone
  mutable QORMathBox box;
  mutable bool measured = false;
};
QOR_DECLARE(QORRep)
