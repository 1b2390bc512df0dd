// Copy and deletion of what never goes alone: the part itself, and icons on features.
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "features/QORISpecObject.h"
#include "features/clipboard/cut_and_paste.h"

using Boundary = QORListValQORBaseUnknown_var;

// A part is copied as the product that holds it, and never deleted.
class QORMfPartCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORMfPartCCP, ObjectCCP_SPEC)
  int BoundaryExtract(Boundary& boundary, const Boundary* objects, QORFormat* format) override;
  int BoundaryRemove(Boundary& boundary, const Boundary* objects, QORFormat* format) override;
};
QOR_REGISTER(QORMfPartCCP, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMfPartCCP, QORICutAndPastable)

int QORMfPartCCP::BoundaryExtract(Boundary& boundary, const Boundary*, QORFormat* format) {
  bool isProduct = format && format->IsNamed("QORProdCont");
  QORIPrtPart_var part = GetImpl();
  if (isProduct && !part) return 1;
  boundary.RemoveAll();
  QORISpecObject_var product = isProduct ? part->GetRootProduct() : nullptr;
  if (product) boundary.Append(product);
  return isProduct;
}

int QORMfPartCCP::BoundaryRemove(Boundary& boundary, const Boundary*, QORFormat*) {
  boundary.RemoveValue(GetImpl());
  return 0;
}

// An icon is copied with the feature that it belongs to, or not at all.
class QORMfDefaultObjectCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORMfDefaultObjectCCP, ObjectCCP_SPEC)
  int BoundaryExtract(Boundary& boundary, const Boundary* objects, QORFormat* format) override;
  int BoundaryRemove(Boundary& boundary, const Boundary* objects, QORFormat* format) override;
};
QOR_REGISTER(QORMfDefaultObjectCCP, DataExtension, "RidadudovaZavuzaz", "MFiconsPlug")
QOR_ANSWERS(QORMfDefaultObjectCCP, QORICutAndPastable)

int QORMfDefaultObjectCCP::BoundaryExtract(Boundary& boundary, const Boundary*, QORFormat* format) {
  if (!format || !format->IsNamed("QORPrtCont")) {
    boundary.RemoveValue(GetImpl());
    return 0;
  }
  QORISpecObject_var above = QORISpecObject_var(GetImpl())->GetFather();
  if (!above) return 1;
  for (; above; above = above->GetFather())
    if (boundary.Locate(above)) return 1;
  boundary.RemoveAll();
  return 0;
}

int QORMfDefaultObjectCCP::BoundaryRemove(Boundary& boundary, const Boundary*, QORFormat*) {
  boundary.RemoveValue(GetImpl());
  return 0;
}
