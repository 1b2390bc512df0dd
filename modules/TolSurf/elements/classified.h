#pragma once
// Features of a family, one class for each class of surfaces. They differ in that class and in how they are named: by
// the name of the kind and a number that counts all of them since the program started.
//
//   class QORMFPlanarRGE : public Classified<QORMFPlanarRGE, QORMFRGE, QORMmrTTRSClass_Planar> {
//     QOR_CLASS(QORMFPlanarRGE, QORMFRGE)
//     static constexpr const char* Prefix = "PlanarRGE";
//   };
#include <string>

#include "PartFacets/interfaces/tolerancing_codes.h"
#include "TolSurf/association/QORTTRSTraces.h"
#include "features/early/QOREarlySpecAttr.h"

template <class Self>
inline const QOREarlySpecDescription* DescriptionOf() {
  static const QOREarlySpecDescription description{Self::MetaObject()};
  return &description;
}

// "QORMFPlanarRGE::GetTTRSClass"
template <class Self>
void TraceMember(const std::string& member) {
  QORTTRSTraces::TraceTTRS((Self::ClassName() + ("::" + member)).c_str(), 0);
}

template <class Self, class Family, QORMmrTTRSClass Class>
class Classified : public Family {
 public:
  Classified() { Begin("()"); }

  explicit Classified(QOREarlyFeatContainer* container) : Family(container) { Begin("(QOREarlyFeatContainer *cont)"); }

  Classified(const Classified& source) : Family(source) {
    Begin("( const " + std::string(Self::ClassName()) + "& base )");
  }

  ~Classified() override { TraceMember<Self>("~" + std::string(Self::ClassName()) + "() "); }

  HRESULT GetTTRSClass(QORMmrTTRSClass& type) override {
    TraceMember<Self>("GetTTRSClass");
    type = Class;
    return S_OK;
  }

  const QOREarlySpecDescription* GetDescription() const override { return DescriptionOf<Self>(); }

  QOREarlySpecAttr* Copy() const override { return new Self(static_cast<const Self&>(*this)); }

  static constexpr QORMmrTTRSClass Kind = Class;
  inline static int Nombre = 0;  // made since the program started

 private:
  void Begin(const std::string& arguments) {
    this->TakeType();
    TraceMember<Self>(Self::ClassName() + arguments);
    this->NameAs(Self::Prefix, ++Nombre);
  }
};

// A new one of the member whose class that is, with one reference for the caller; null for no class.
template <class Family, class... Members>
Family* NewMemberFor(QORMmrTTRSClass type, QOREarlyFeatContainer* container) {
  Family* made = nullptr;
  ((Members::Kind == type && (made = new Members(container))) || ...);
  return made;
}
