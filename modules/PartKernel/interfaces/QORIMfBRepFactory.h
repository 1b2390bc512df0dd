#pragma once
// Creates B-Rep features.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIMfAxis)
QOR_DECLARE(QORIMfBRep)
QOR_DECLARE(QORIMfBRepFeature)
QOR_DECLARE(QORIMfBorderFvertex)
QOR_DECLARE(QORIMfBorderRedge)
QOR_DECLARE(QORIMfBoundingPlane)
QOR_DECLARE(QORIMfExtremity)
QOR_DECLARE(QORIMfFedge)
QOR_DECLARE(QORIMfFsur)
QOR_DECLARE(QORIMfFvertex)
QOR_DECLARE(QORIMfPlanarSubElement)
QOR_DECLARE(QORIMfPointOnEdge)
QOR_DECLARE(QORIMfPropagation)
QOR_DECLARE(QORIMfRedge)
QOR_DECLARE(QORIMfRsur)
QOR_DECLARE(QORIMfSuperBRepFeature)
QOR_DECLARE(QORIMfWireFvertex)
QOR_DECLARE(QORIMfWireRedge)
QOR_DECLARE(QORISpecObject)
class QORMathPoint;
class QORNamingReference;
class QORUnicodeString;

class QORIMfBRepFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfBRepFactory, QORBaseUnknown, "8b1985e2-1668-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORIMfFsur_var CreateFsur(const QORIBRepAccess_var& selection, unsigned long flags,
                                    const QORBaseUnknown_var& support) = 0;
  virtual QORIMfFsur_var CreateFsurFromLabel(const QORUnicodeString& label, const QORBaseUnknown_var& support,
                                             const QORIContainer_var& container) = 0;
  virtual QORIMfFsur_var CreateFsurFromSyntax(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                              const QORUnicodeString& text, const QORIContainer_var& container) = 0;
  virtual QORIMfFsur_var CreateContextualFsurWithText(const QORISpecObject_var& feature, const QORIMfBRep_var& brep,
                                                      const QORUnicodeString& text,
                                                      const QORIContainer_var& container) = 0;
  virtual QORIMfFsur_var CreateContextualFaceFaceFsur(const QORISpecObject_var& feature, const QORIMfBRep_var& brep1,
                                                      const QORIMfBRep_var& brep2,
                                                      const QORIContainer_var& container) = 0;
  virtual QORIMfFsur_var CreateContextualFsur(const QORISpecObject_var& feature, const QORIMfBRep_var& brep,
                                              const QORIContainer_var& container) = 0;
  virtual QORIMfFsur_var CreateFsurOnProfileElements(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                                     const QORISpecObject_var& element1,
                                                     const QORISpecObject_var& element2,
                                                     const QORIContainer_var& container) = 0;
  virtual QORIMfFsur_var CreateFsurOnElement(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                             const QORISpecObject_var& element, const QORIContainer_var& container) = 0;
  virtual QORIMfFsur_var CreateExtrudedFromFsur(const QORISpecObject_var& profileElement,
                                                const QORIContainer_var& container) = 0;
  virtual QORIMfFsur_var CreateFsurOnKeyword(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                             const QORIContainer_var& container) = 0;
  virtual QORIMfFsur_var CreateFsur(const QORIBRepAccess_var& selection, unsigned long flags) = 0;

  virtual QORIMfRsur_var CreateRsur(const QORIBRepAccess_var& selection, unsigned long flags,
                                    const QORBaseUnknown_var& support) = 0;
  virtual QORIMfBRepFeature_var CreateRsurFromLabel(const QORUnicodeString& label, const QORBaseUnknown_var& support,
                                                    const QORIContainer_var& container) = 0;
  virtual QORIMfBRepFeature_var CreateContextualRsurWithSupport(const QORISpecObject_var& feature,
                                                                const QORIMfBRep_var& brep,
                                                                const QORBaseUnknown_var& support,
                                                                const QORIContainer_var& container) = 0;
  virtual QORIMfBRepFeature_var CreateRsurOnElementWithSupport(const QORISpecObject_var& feature,
                                                               const QORUnicodeString& keyword,
                                                               const QORISpecObject_var& element,
                                                               const QORBaseUnknown_var& support,
                                                               const QORIContainer_var& container) = 0;
  virtual QORIMfBRepFeature_var CreateContextualRsur(const QORISpecObject_var& feature, const QORIMfBRep_var& brep,
                                                     const QORIContainer_var& container) = 0;
  virtual QORIMfBRepFeature_var CreateRsurOnElement(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                                    const QORISpecObject_var& element,
                                                    const QORIContainer_var& container) = 0;
  virtual QORIMfBRepFeature_var CreateExtrudedFromRsur(const QORISpecObject_var& profileElement,
                                                       const QORIContainer_var& container) = 0;
  virtual QORIMfBRepFeature_var CreateRsurOnKeyword(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                                    const QORIContainer_var& container) = 0;
  virtual QORIMfBRepFeature_var CreateRsur(const QORIBRepAccess_var& selection, const QORBaseUnknown_var& support,
                                           unsigned long flags) = 0;

  virtual QORIMfFedge_var CreateFedge(const QORIBRepAccess_var& selection, unsigned long flags,
                                      const QORBaseUnknown_var& support) = 0;
  virtual QORIMfFedge_var CreateFedgeFromLabel(const QORUnicodeString& label, const QORBaseUnknown_var& support,
                                               const QORIContainer_var& container) = 0;
  virtual QORIMfFedge_var CreateFedgeBetweenFaces(const QORISpecObject_var& feature1, const QORUnicodeString& keyword1,
                                                  const QORISpecObject_var& element1,
                                                  const QORISpecObject_var& feature2, const QORUnicodeString& keyword2,
                                                  const QORISpecObject_var& element2,
                                                  const QORIContainer_var& container) = 0;
  virtual QORIMfFedge_var CreateFedge(const QORIBRepAccess_var& selection, unsigned long flags) = 0;

  virtual QORIMfRedge_var CreateRedge(const QORIBRepAccess_var& selection, unsigned long flags,
                                      const QORBaseUnknown_var& support) = 0;
  virtual QORIMfBRepFeature_var CreateRedgeFromLabel(const QORUnicodeString& label, const QORBaseUnknown_var& support,
                                                     const QORIContainer_var& container) = 0;
  virtual QORIMfBRepFeature_var CreateRedgeBetweenFacesWithSupport(
      const QORISpecObject_var& feature1, const QORUnicodeString& keyword1, const QORISpecObject_var& element1,
      const QORISpecObject_var& feature2, const QORUnicodeString& keyword2, const QORISpecObject_var& element2,
      const QORBaseUnknown_var& support, const QORIContainer_var& container) = 0;
  virtual QORIMfBRepFeature_var CreateRedgeBetweenFaces(
      const QORISpecObject_var& feature1, const QORUnicodeString& keyword1, const QORISpecObject_var& element1,
      const QORISpecObject_var& feature2, const QORUnicodeString& keyword2, const QORISpecObject_var& element2,
      const QORIContainer_var& container) = 0;
  virtual QORIMfBRepFeature_var CreateRedge(const QORIBRepAccess_var& selection, const QORBaseUnknown_var& support,
                                            unsigned long flags) = 0;

  virtual QORIMfFvertex_var CreateFvertex(const QORIBRepAccess_var& selection, unsigned long flags,
                                          const QORBaseUnknown_var& support) = 0;
  virtual QORIMfFvertex_var CreateFvertexFromLabel(const QORUnicodeString& label, const QORBaseUnknown_var& support,
                                                   const QORIContainer_var& container) = 0;
  virtual QORIMfFvertex_var CreateFvertex(const QORIBRepAccess_var& selection, unsigned long flags) = 0;

  virtual QORIMfBorderFvertex_var CreateBorderFvertex(const QORIBRepAccess_var& selection, unsigned long flags,
                                                      const QORBaseUnknown_var& support) = 0;
  virtual QORIMfBorderFvertex_var CreateBorderFvertexFromLabel(const QORUnicodeString& label,
                                                               const QORBaseUnknown_var& support,
                                                               const QORIContainer_var& container) = 0;
  virtual QORIMfBorderFvertex_var CreateBorderFvertex(const QORIBRepAccess_var& selection) = 0;

  virtual QORIMfWireFvertex_var CreateWireFvertex(const QORIBRepAccess_var& selection, unsigned long flags,
                                                  const QORBaseUnknown_var& support) = 0;
  virtual QORIMfWireFvertex_var CreateWireFvertexFromLabel(const QORUnicodeString& label,
                                                           const QORBaseUnknown_var& support,
                                                           const QORIContainer_var& container) = 0;
  virtual QORIMfWireFvertex_var CreateWireFvertex(const QORIBRepAccess_var& selection) = 0;

  virtual QORIMfBorderRedge_var CreateBorderRedge(const QORIBRepAccess_var& selection, unsigned long flags,
                                                  const QORBaseUnknown_var& support) = 0;
  virtual QORIMfBorderRedge_var CreateBorderRedgeFromLabel(const QORUnicodeString& label,
                                                           const QORBaseUnknown_var& support,
                                                           const QORIContainer_var& container) = 0;
  virtual QORIMfBorderRedge_var CreateBorderRedge(const QORIBRepAccess_var& selection,
                                                  const QORBaseUnknown_var& support) = 0;

  virtual QORIMfWireRedge_var CreateWireRedge(const QORIBRepAccess_var& selection, unsigned long flags,
                                              const QORBaseUnknown_var& support) = 0;
  virtual QORIMfWireRedge_var CreateWireRedgeFromLabel(const QORUnicodeString& label, const QORBaseUnknown_var& support,
                                                       const QORIContainer_var& container) = 0;
  virtual QORIMfWireRedge_var CreateWireRedge(const QORIBRepAccess_var& selection,
                                              const QORBaseUnknown_var& support) = 0;

  virtual QORIMfRedge_var CreateIntersectionRedge(const QORIBRepAccess_var& selection, unsigned long flags,
                                                  const QORBaseUnknown_var& support) = 0;
  virtual QORIMfRedge_var CreateIntersectionRedgeFromLabel(const QORUnicodeString& label,
                                                           const QORISpecObject_var& shape1,
                                                           const QORISpecObject_var& shape2,
                                                           const QORBaseUnknown_var& support) = 0;
  virtual QORIMfRedge_var CreateIntersectionRedge(const QORIBRepAccess_var& selection,
                                                  const QORBaseUnknown_var& support) = 0;

  virtual QORIMfAxis_var CreateAxisOnFsur(const QORIBRepAccess_var& selection, unsigned long flags,
                                          const QORBaseUnknown_var& support) = 0;
  virtual QORIMfAxis_var CreateAxisOnFsur(const QORIBRepAccess_var& selection, unsigned long flags) = 0;
  virtual QORIMfAxis_var CreateAxisOnRsur(const QORIBRepAccess_var& selection, unsigned long flags,
                                          const QORBaseUnknown_var& support) = 0;
  virtual QORIMfAxis_var CreateAxisOnRsur(const QORIBRepAccess_var& selection, unsigned long flags) = 0;

  virtual QORIMfExtremity_var CreateExtremityOnFsur(const QORIBRepAccess_var& selection, unsigned long flags,
                                                    const QORBaseUnknown_var& support) = 0;
  virtual QORIMfExtremity_var CreateExtremityOnFsur(const QORIBRepAccess_var& selection, unsigned long flags) = 0;
  virtual QORIMfExtremity_var CreateExtremityOnRsur(const QORIBRepAccess_var& selection, unsigned long flags,
                                                    const QORBaseUnknown_var& support) = 0;
  virtual QORIMfExtremity_var CreateExtremityOnRsur(const QORIBRepAccess_var& selection, unsigned long flags) = 0;

  virtual QORIMfPlanarSubElement_var CreatePlanarSubElementOnFsur(const QORIBRepAccess_var& selection,
                                                                  unsigned long flags,
                                                                  const QORBaseUnknown_var& support) = 0;
  virtual QORIMfPlanarSubElement_var CreatePlanarSubElementOnFsur(const QORIBRepAccess_var& selection,
                                                                  unsigned long flags) = 0;
  virtual QORIMfPlanarSubElement_var CreatePlanarSubElementOnRsur(const QORIBRepAccess_var& selection,
                                                                  unsigned long flags,
                                                                  const QORBaseUnknown_var& support) = 0;
  virtual QORIMfPlanarSubElement_var CreatePlanarSubElementOnRsur(const QORIBRepAccess_var& selection,
                                                                  unsigned long flags) = 0;

  virtual QORIMfBRep_var CreateBRepFromNamingReference(QORNamingReference* reference,
                                                       const QORBaseUnknown_var& support) = 0;
  virtual QORIMfFsur_var CreateFsurFromBRep(const QORIMfBRep_var& brep) = 0;
  virtual QORIMfRsur_var CreateRsurFromBRep(const QORIMfBRep_var& brep, const QORBaseUnknown_var& support) = 0;
  virtual QORIMfFedge_var CreateFedgeFromBRep(const QORIMfBRep_var& brep) = 0;
  virtual QORIMfRedge_var CreateRedgeFromBRep(const QORIMfBRep_var& brep, const QORBaseUnknown_var& support) = 0;
  virtual QORIMfFvertex_var CreateFvertexFromBRep(const QORIMfBRep_var& brep) = 0;
  virtual QORIMfBorderRedge_var CreateBorderRedgeFromBRep(const QORIMfBRep_var& brep,
                                                          const QORBaseUnknown_var& support) = 0;
  virtual QORIMfBorderFvertex_var CreateBorderFvertexFromBRep(const QORIMfBRep_var& brep) = 0;
  virtual QORIMfWireRedge_var CreateWireRedgeFromBRep(const QORIMfBRep_var& brep,
                                                      const QORBaseUnknown_var& support) = 0;
  virtual QORIMfWireFvertex_var CreateWireFvertexFromBRep(const QORIMfBRep_var& brep) = 0;

  virtual QORIMfBRep_var CreateFunctionalBRepFromLists(const QORListValQORISpecObject_var& features,
                                                       const QORListValQORUnicodeString& keywords,
                                                       const QORListValQORISpecObject_var& elements,
                                                       const QORBaseUnknown_var& support,
                                                       const QORIContainer_var& container) = 0;
  virtual QORIMfBRep_var CreateRelimitedBRepFromLists(const QORListValQORISpecObject_var& features,
                                                      const QORListValQORUnicodeString& keywords,
                                                      const QORListValQORISpecObject_var& elements,
                                                      const QORBaseUnknown_var& support,
                                                      const QORIContainer_var& container) = 0;
  virtual QORIMfRedge_var CreateIntersectionRedgeFromBRep(const QORIMfBRep_var& redge,
                                                          const QORBaseUnknown_var& support) = 0;

  virtual QORIMfPointOnEdge_var CreatePointOnEdgeFromNamingReference(QORNamingReference* reference,
                                                                     const QORBaseUnknown_var& support) = 0;
  virtual QORIMfPointOnEdge_var CreatePointOnEdge(const QORISpecObject_var& edge, const QORMathPoint& point,
                                                  const QORIContainer_var& container) = 0;
  virtual QORIMfPointOnEdge_var CreatePointOnEdge(const QORISpecObject_var& edge, double ratio,
                                                  const QORIContainer_var& container) = 0;
  virtual QORIMfBoundingPlane_var CreateBoundingPlane(const QORISpecObject_var& feature, const QORUnicodeString& side,
                                                      const QORIContainer_var& container) = 0;

  virtual QORIMfSuperBRepFeature_var CreateSuperBRepFeature(const QORIMfBRep_var& brep,
                                                            const QORIMfPropagation_var& propagation,
                                                            unsigned long superBRepKind) = 0;
  virtual QORIMfSuperBRepFeature_var CreateSuperBRepFeature(const QORIMfBRep_var& brep,
                                                            const QORIMfPropagation_var& propagation) = 0;
};
QOR_HANDLE(QORIMfBRepFactory)
