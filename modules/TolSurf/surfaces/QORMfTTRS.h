#pragma once
// A tolerancing surface: several surfaces that behave as one. A support groups classified surfaces (RGE), a node groups
// others of its kind. The class of the whole is that of its components' common reference, which is kept as a classified
// surface of its own: the MRGE. Of a single component that is the component itself. A light one has no class and no
// MRGE, and takes any components.
#include "PartFacets/interfaces/QORIRGE.h"
#include "PartFacets/interfaces/QORITTRS.h"
#include "TolSurf/elements/classified.h"

class QORMfTTRS : public qor::Answers<QOREarlySpecAttr, QORITTRS> {
  QOR_CLASS(QORMfTTRS, QOREarlySpecAttr)
  QORMfTTRS();
  explicit QORMfTTRS(QOREarlyFeatContainer* container);
  QORMfTTRS(const QORMfTTRS& source);
  ~QORMfTTRS() override;

  const QOREarlySpecDescription* GetDescription() const override { return DescriptionOf<QORMfTTRS>(); }

  QOREarlySpecAttr* Copy() const override { return new QORMfTTRS(*this); }

  HRESULT GetTTRSClass(QORMmrTTRSClass& type) override;
  HRESULT GetMRGE(QORIRGE_var& element) override;
  QORMmrTTRSType GetNature() override;
  int GetFeatureOfSize() override;
  HRESULT SetFeatureOfSize(int flag) override;
  HRESULT GetComponents(QORListValQORBaseUnknown_var& components) override;
  // These refuse what would change the class, equal another group, or leave too few components.
  HRESULT AddComponent(QORBaseUnknown_var& component) override;
  HRESULT RemoveComponent(QORBaseUnknown_var& component) override;
  HRESULT GetConstructedRGEs(QORListValQORBaseUnknown_var& elements) override;
  HRESULT AddConstructedRGE(QORIRGE_var& element) override;
  HRESULT RemoveConstructedRGE(QORIRGE_var& element) override;
  virtual HRESULT GetBestCCPFather(QORBaseUnknown_var& father);  // the lowest that holds all components
  void MakeMRGE(QORMathRGE& association);                        // in place of one that somebody deleted
  int IsValid() override;
  int Build() override;
  using QOREarlySpecAttr::remove;
  void remove(int closing) override;  // not as long as another one groups it

 protected:
  void NameAs(const char* prefix, int number);

 private:
  void DeclareAttributes();
  void CountAndName();
  QORMmrTTRSClass Class();
  bool ContainsMe(const QORBaseUnknown_var& component);
  void Relocate();
  HRESULT AppendTo(const char* attribute, const QORISpecObject_var& feature, int present);
  void ReplaceMRGE(const QORISpecObject_var& element);
  void RemoveMRGE();
  void RemoveUnusedComponents();
};

class QORMfSphericalTTRS : public Classified<QORMfSphericalTTRS, QORMfTTRS, QORMmrTTRSClass_Spherical> {
  QOR_CLASS(QORMfSphericalTTRS, QORMfTTRS)
  static constexpr const char* Prefix = "SphericalTTRS";
  using Classified::Classified;
};

class QORMfCylindricalTTRS : public Classified<QORMfCylindricalTTRS, QORMfTTRS, QORMmrTTRSClass_Cylindrical> {
  QOR_CLASS(QORMfCylindricalTTRS, QORMfTTRS)
  static constexpr const char* Prefix = "CylindricalTTRS";
  using Classified::Classified;
};

class QORMfPlanarTTRS : public Classified<QORMfPlanarTTRS, QORMfTTRS, QORMmrTTRSClass_Planar> {
  QOR_CLASS(QORMfPlanarTTRS, QORMfTTRS)
  static constexpr const char* Prefix = "PlanarTTRS";
  using Classified::Classified;
};

class QORMfPrismaticTTRS : public Classified<QORMfPrismaticTTRS, QORMfTTRS, QORMmrTTRSClass_Prismatic> {
  QOR_CLASS(QORMfPrismaticTTRS, QORMfTTRS)
  static constexpr const char* Prefix = "PrismaticTTRS";
  using Classified::Classified;
};

class QORMfRevoluteTTRS : public Classified<QORMfRevoluteTTRS, QORMfTTRS, QORMmrTTRSClass_Revolute> {
  QOR_CLASS(QORMfRevoluteTTRS, QORMfTTRS)
  static constexpr const char* Prefix = "RevoluteTTRS";
  using Classified::Classified;
};

class QORMfComplexTTRS : public Classified<QORMfComplexTTRS, QORMfTTRS, QORMmrTTRSClass_Complex> {
  QOR_CLASS(QORMfComplexTTRS, QORMfTTRS)
  static constexpr const char* Prefix = "ComplexTTRS";
  using Classified::Classified;
};

// A new group of the class in the container, with one reference for the caller; without a class a light one.
QORMfTTRS* NewTTRS(QORMmrTTRSClass type, QOREarlyFeatContainer* container);
