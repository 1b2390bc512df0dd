// Features for the point, the line and the plane of a selected face.
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMfAxis.h"
#include "PartKernel/interfaces/QORIMfExtremity.h"
#include "PartKernel/interfaces/QORIMfPlanarSubElement.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/brep_decoding.h"
#include "TolSurf/association/QORTTRSServices.h"
#include "TolSurf/association/QORTTRSTraces.h"
#include "features/QORIContainer.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORRevolutionSurface.h"
#include "geometry/QORSphere.h"
#include "geometry/QORTabulatedCylinder.h"
#include "geometry/QORTorus.h"

static QORIRSur_var FaceOf(const QORISpecObject_var& element) {
  QORIMfBRep_var selected = element;
  QORIRSur_var first;
  if (selected)
    for (QORIRSur* owned : selected->ListRSurs(0))
      if (QORIRSur_var face = qor::Take(owned); !first) first = face;
  return first;
}

// Decodes what belongs to the face and makes a feature of it, which must answer the interface.
template <class Answer>
static QORBaseUnknown_var Characterize(const QORISpecObject_var& element,
                                       QORIBRepAccess_var (*decode)(const QORIRSur_var&),
                                       std::initializer_list<const char*> traces) {
  for (const char* trace : traces) QORTTRSTraces::TraceTTRS(trace, 0);
  QORIRSur_var face = FaceOf(element);
  QORIFeaturize_var selection = face ? decode(face) : nullptr;
  if (!selection) return nullptr;
  return qor::Var<Answer>(selection->FeaturizeF(element->GetFeatContainer(), nullptr));
}

HRESULT QORTTRSServices::GetRGEProperties(const QORISpecObject_var& element, QORMmrTTRSClass& type,
                                          QORBaseUnknown_var& point, QORBaseUnknown_var& line,
                                          QORBaseUnknown_var& plane) {
  QORTTRSTraces::TraceTTRS("QORMFRGEFactory::GetRGEProperties", 0);
  type = QORMmrTTRSClass_None;
  point = line = plane = nullptr;
  if (!element) return E_FAIL;
  constexpr const char *axis = " Decode de l'axe de la rsur", *direction = " Decode de la direction de la rsur",
                       *apex = " Decode du sommet du cone, du centre du tore ou d'un point quelconque de l'axe",
                       *tangent = " Decode du plan tangent a la rsur";
  auto begin = [&](QORMmrTTRSClass its, const char* trace) {
    type = its;
    QORTTRSTraces::TraceTTRS(trace, 0);
  };
  auto extremity = [&](const char* decoded) {
    return Characterize<QORIMfExtremity>(element, QORBRepDecodeExtremity, {decoded, " featurisation sommet"});
  };
  auto axisFeature = [&](const char* decoded, const char* made) {
    return Characterize<QORIMfAxis>(element, QORBRepDecodeAxis, {decoded, made});
  };

  if (QORPlane_var(element)) {
    type = QORMmrTTRSClass_Planar;
    plane = element;
  } else if (QORLine_var(element)) {
    type = QORMmrTTRSClass_Cylindrical;
    line = element;
  } else if (QORCylinder_var(element)) {
    begin(QORMmrTTRSClass_Cylindrical, " Creation de la rsur cylindrique");
    line = axisFeature(axis, " Featurisation de l'axe");
  } else if (QORPoint_var(element)) {
    type = QORMmrTTRSClass_Spherical;
    point = element;
  } else if (QORSphere_var(element)) {
    begin(QORMmrTTRSClass_Spherical, " Creation de la rsur spherique");
    point = extremity(" Decode du centre de la sphere");
  } else if (QORCone_var(element) || QORTorus_var(element) || QORRevolutionSurface_var(element)) {
    begin(QORMmrTTRSClass_Revolute, " Creation de la rsur de revolution");
    line = axisFeature(axis, " featurisation axe");
    point = extremity(apex);
  } else if (QORTabulatedCylinder_var(element)) {
    begin(QORMmrTTRSClass_Prismatic, " Creation de la rsur prismatique");
    line = axisFeature(direction, " featurisation axe");
    plane = Characterize<QORIMfPlanarSubElement>(
        element, QORBRepDecodePlanarSubElement,
        {tangent, " featurisation 2/2 du plan tangent", " renvoyer le QORPlane correspondant"});
  } else {
    begin(QORMmrTTRSClass_Complex, " Complex (aucune autre adhesion n'a fonctionne");
    if (!QORSurface_var(element)) return S_OK;
    point = extremity(apex);
    line = axisFeature(direction, " featurisation axe");
    plane = Characterize<QORIMfPlanarSubElement>(element, QORBRepDecodePlanarSubElement,
                                                 {tangent, " featurisation du plan tangent"});
  }
  return S_OK;
}
