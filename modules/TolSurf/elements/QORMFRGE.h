#pragma once
// A classified surface of a part: which geometry it is, and its class. It owns the feature of a selected face or points
// to a geometric feature; one that stands for a group owns points, lines and planes that were made for it.
#include "PartFacets/interfaces/QORIRGE.h"
#include "TolSurf/elements/classified.h"

// Where the geometry is; stored as "Type".
namespace RGEStorage {
enum : int {
  OwnedFace,   // at place 1 of "AgregatedGeom"
  Referenced,  // in "ReferencedGeom": one geometry at place 1, or a point, a line and a plane at 2, 3 and 4
  OwnedDatums  // the same places of "AgregatedGeom"
};
}

class QORMFRGE : public qor::Answers<QOREarlySpecAttr, QORIRGE> {
  QOR_CLASS(QORMFRGE, QOREarlySpecAttr)
  QORMFRGE();
  explicit QORMFRGE(QOREarlyFeatContainer* container);
  QORMFRGE(const QORMFRGE& source);

  const QOREarlySpecDescription* GetDescription() const override { return DescriptionOf<QORMFRGE>(); }

  QOREarlySpecAttr* Copy() const override { return new QORMFRGE(*this); }

  HRESULT GetTTRSClass(QORMmrTTRSClass& type) override;
  HRESULT GetReferencedGeometry(QORPoint_var& point, QORLine_var& line, QORPlane_var& plane) override;
  HRESULT GetReferencedGeometry(QORBaseUnknown_var& geometry) override;
  HRESULT GetMathRGE(QORMathRGE*& element) override;
  HRESULT ReplaceReferencedGeometry(QORPoint_var& point, QORLine_var& line, QORPlane_var& plane) override;
  HRESULT ReplaceReferencedGeometry(QORBaseUnknown_var& geometry) override;

  virtual HRESULT GetPointRepresentation(QORBaseUnknown_var& point);
  virtual HRESULT GetLineRepresentation(QORBaseUnknown_var& line);
  virtual HRESULT GetPlaneRepresentation(QORBaseUnknown_var& plane);
  using QOREarlySpecAttr::remove;
  void remove(int closing) override;

  int GetType();

 protected:
  void NameAs(const char* prefix, int number);

 private:
  struct Representation;
  HRESULT Represent(const Representation&, QORBaseUnknown_var& element);
  QORMmrTTRSClass Class();
  void DeclareAttributes();
  QORISpecObject_var ElementAt(int position);  // of the attribute where the geometry is
};

class QORMFSphericalRGE : public Classified<QORMFSphericalRGE, QORMFRGE, QORMmrTTRSClass_Spherical> {
  QOR_CLASS(QORMFSphericalRGE, QORMFRGE)
  static constexpr const char* Prefix = "SphericalRGE";
  using Classified::Classified;
};

class QORMFCylindricalRGE : public Classified<QORMFCylindricalRGE, QORMFRGE, QORMmrTTRSClass_Cylindrical> {
  QOR_CLASS(QORMFCylindricalRGE, QORMFRGE)
  static constexpr const char* Prefix = "CylindricalRGE";
  using Classified::Classified;
};

class QORMFPlanarRGE : public Classified<QORMFPlanarRGE, QORMFRGE, QORMmrTTRSClass_Planar> {
  QOR_CLASS(QORMFPlanarRGE, QORMFRGE)
  static constexpr const char* Prefix = "PlanarRGE";
  using Classified::Classified;
};

class QORMFPrismaticRGE : public Classified<QORMFPrismaticRGE, QORMFRGE, QORMmrTTRSClass_Prismatic> {
  QOR_CLASS(QORMFPrismaticRGE, QORMFRGE)
  static constexpr const char* Prefix = "PrismaticRGE";
  using Classified::Classified;
};

class QORMFRevoluteRGE : public Classified<QORMFRevoluteRGE, QORMFRGE, QORMmrTTRSClass_Revolute> {
  QOR_CLASS(QORMFRevoluteRGE, QORMFRGE)
  static constexpr const char* Prefix = "RevoluteRGE";
  using Classified::Classified;
};

class QORMFComplexRGE : public Classified<QORMFComplexRGE, QORMFRGE, QORMmrTTRSClass_Complex> {
  QOR_CLASS(QORMFComplexRGE, QORMFRGE)
  static constexpr const char* Prefix = "ComplexRGE";
  using Classified::Classified;
};

// A new surface of the class in the container, with one reference for the caller; null for no class.
QORMFRGE* NewRGE(QORMmrTTRSClass type, QOREarlyFeatContainer* container);
