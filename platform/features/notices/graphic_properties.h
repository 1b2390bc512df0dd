#pragma once
// Graphic properties kept on a feature, as its properties, and as values in memory. Classes that derive from the bases
// say themselves which interface they answer. An object without stored values is white, opaque, drawn with line type 1
// and thickness 1, shown, and can be picked.
#include "features/QORIEdgeGraphicProperties.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORILineicGraphicProperties.h"
#include "features/QORIMeshGraphicProperties.h"
#include "features/QORIPointGraphicProperties.h"
#include "features/QORISurfacicGraphicProperties.h"

namespace qor {
inline constexpr char MeshValues[] = "MeshVisuAttr";  // the property that holds the look of faces

// All values of one kind of properties, packed into one number: eight bits each for red, green, blue, opacity, type and
// thickness, then a bit each for shown and pickable. Two bits tell whether somebody chose the colour and the opacity:
// who hides an object stores its whole look, but the object goes on to look like others in all else. Surfaces keep
// other values in the same places.
struct Look {
  enum Part {
    Red = 0,
    Green = 8,
    Blue = 16,
    Opacity = 24,
    Type = 32,
    Thickness = 40,
    Shown = 48,
    Pickable = 49,
    HasColor = 50,
    HasOpacity = 51,
    // Chosen though it is what every body has at first.
    MeansColor = 52,
    MeansOpacity = 53
  };

  enum SurfacePart { IsoparsInU = Red, IsoparsInV = Green, Mode = Type };

  unsigned long packed = 0x0003'0101'FFFF'FFFF;

  int Get(int part) const { return int(packed >> part & Mask(part)); }

  void Set(int part, int value) {
    packed = (packed & ~(Mask(part) << part)) | ((static_cast<unsigned long>(value) & Mask(part)) << part);
  }

 private:
  static unsigned long Mask(int part) { return part < Shown ? 0xFF : 1; }
};

// On a feature a look is one of its properties.
Look ReadLook(QORBaseUnknown* object, const char* property, Look unless = {});
void WriteLook(QORBaseUnknown* object, const char* property, Look);

// The operations that the kinds share, over wherever the look is kept.
template <class Interface>
class LookProperties : public Answers<Object, Interface> {
 public:
  void SetColor(int red, int green, int blue) override {
    Look look = Read();
    look.Set(Look::Red, red);
    look.Set(Look::Green, green);
    look.Set(Look::Blue, blue);
    look.Set(Look::HasColor, 1);
    Write(look);
  }

  int GetColor(int& red, int& green, int& blue) override {
    red = Get(Look::Red);
    green = Get(Look::Green);
    blue = Get(Look::Blue);
    return 0;
  }

  void SetShowMode(int shown) override { Set(Look::Shown, shown != 0); }

  int GetShowMode() override { return Get(Look::Shown); }

  void SetPickMode(int pickable) override { Set(Look::Pickable, pickable != 0); }

  int GetPickMode() override { return Get(Look::Pickable); }

  int MigrateToVisProperties() override { return 0; }

 protected:
  virtual Look Read() = 0;
  virtual void Write(Look) = 0;

  int Get(int part) { return Read().Get(part); }

  void Set(int part, int value) {
    Look look = Read();
    look.Set(part, value);
    Write(look);
  }

  // Goes through the operations of both sides, which may do more than read and write.
  void TakeCommonValues(const Var<Interface>& other) {
    int red = 0, green = 0, blue = 0;
    other->GetColor(red, green, blue);
    SetColor(red, green, blue);
    SetShowMode(other->GetShowMode());
    SetPickMode(other->GetPickMode());
  }
};

class MeshLook : public LookProperties<QORIMeshGraphicProperties> {
 public:
  void SetOpacity(int opacity) override {
    Look look = Read();
    look.Set(Look::Opacity, opacity);
    look.Set(Look::HasOpacity, 1);
    Write(look);
  }

  int GetOpacity() override { return Get(Look::Opacity); }

  void SetValue(const QORIMeshGraphicProperties_var& other) override {
    if (!other) return;
    TakeCommonValues(other);
    SetOpacity(other->GetOpacity());
  }
};

template <class Interface>
class LineLook : public LookProperties<Interface> {
 public:
  void SetThickness(int thickness) override { this->Set(Look::Thickness, thickness); }

  int GetThickness() override { return this->Get(Look::Thickness); }

  void SetLineType(int type) override { this->Set(Look::Type, type); }

  int GetLineType() override { return this->Get(Look::Type); }

  void SetValue(const Var<Interface>& other) override {
    if (!other) return;
    this->TakeCommonValues(other);
    SetThickness(other->GetThickness());
    SetLineType(other->GetLineType());
  }
};
}  // namespace qor

// Values in memory.
class QORMeshGraphicAttribut : public qor::MeshLook {
  QOR_CLASS(QORMeshGraphicAttribut, QORBaseUnknown)

 protected:
  qor::Look Read() override { return look; }

  void Write(qor::Look written) override { look = written; }

 private:
  qor::Look look;
};

class QORLineicGraphicAttribut : public qor::LineLook<QORILineicGraphicProperties> {
  QOR_CLASS(QORLineicGraphicAttribut, QORBaseUnknown)

  unsigned long GetValue() const { return look.packed; }  // as the property "LineicVisuAttr" holds it

 protected:
  qor::Look Read() override { return look; }

  void Write(qor::Look written) override { look = written; }

 private:
  qor::Look look;
};

// Values of a feature.
class QORExtIMeshGraphicProperties : public qor::MeshLook {
  QOR_CLASS(QORExtIMeshGraphicProperties, QORBaseUnknown)

 protected:
  qor::Look Read() override;
  void Write(qor::Look) override;
};

class QORExtIEdgeGraphicProperties : public qor::LineLook<QORIEdgeGraphicProperties> {
  QOR_CLASS(QORExtIEdgeGraphicProperties, QORBaseUnknown)

 protected:
  qor::Look Read() override;
  void Write(qor::Look) override;
};

class QORExtILineicGraphicProperties : public qor::LineLook<QORILineicGraphicProperties> {
  QOR_CLASS(QORExtILineicGraphicProperties, QORBaseUnknown)

 protected:
  qor::Look Read() override;
  void Write(qor::Look) override;
};

class QORExtIPointGraphicProperties : public qor::LookProperties<QORIPointGraphicProperties> {
  QOR_CLASS(QORExtIPointGraphicProperties, QORBaseUnknown)

  void SetPointType(int type) override { Set(qor::Look::Type, type); }

  int GetPointType() override { return Get(qor::Look::Type); }

  void SetValue(const QORIPointGraphicProperties_var& other) override;

 protected:
  qor::Look Read() override;
  void Write(qor::Look) override;
};

class QORExtISurfacicGraphicProperties : public qor::Answers<qor::Object, QORISurfacicGraphicProperties> {
  QOR_CLASS(QORExtISurfacicGraphicProperties, QORBaseUnknown)

  void SetVisualizationMode(int mode) override { Set(qor::Look::Mode, mode); }

  int GetVisualizationMode() override { return Get(qor::Look::Mode); }

  void SetIsoparsNumberInU(int number) override { Set(qor::Look::IsoparsInU, number); }

  int GetIsoparsNumberInU() override { return Get(qor::Look::IsoparsInU); }

  void SetIsoparsNumberInV(int number) override { Set(qor::Look::IsoparsInV, number); }

  int GetIsoparsNumberInV() override { return Get(qor::Look::IsoparsInV); }

  void SetValue(const QORISurfacicGraphicProperties_var& other) override;

 private:
  int Get(int part);
  void Set(int part, int value);
};

// Whether the object has values of its own, which others would show for it otherwise.
int IsMeshPropertyDefined(const QORBaseUnknown_var& object);
int IsEdgePropertyDefined(const QORBaseUnknown_var& object);
