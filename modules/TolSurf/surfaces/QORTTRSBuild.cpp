#include "TolSurf/surfaces/QORTTRSBuild.h"

#include <memory>
#include <vector>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIRGE.h"
#include "TolSurf/association/QORMathComputeRGE.h"
#include "TolSurf/association/QORTTRSTraces.h"
#include "TolSurf/surfaces/QORMfTTRS.h"
#include "features/QORISpecObject.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "products/QORIMove.h"

QOR_REGISTER(QORTTRSBuild, DataExtension, "TolSurf", "QORMfTTRS")
QOR_ANSWERS(QORTTRSBuild, QORIBuild)

static void TraceBuild(const char* text) { QORTTRSTraces::TraceTTRS(text, 0); }

HRESULT QORTTRSBuild::Build() {
  QORITTRS_var self = GetImpl();
  QORTTRSTraces::TraceTTRS("QORTTRSBuild::Build() de ", QORISpecObject_var(self)->GetName(), 0);
  QORMmrTTRSClass type = QORMmrTTRSClass_None;
  self->GetTTRSClass(type);
  if (type == QORMmrTTRSClass_None) return S_OK;
  QORMathRGE* association = nullptr;
  bool isValid = IsValid(association) == 1;
  std::unique_ptr<QORMathRGE> held(association);
  if (!isValid) return E_FAIL;
  QORListValQORBaseUnknown_var components;
  self->GetComponents(components);
  QORIRGE_var mrge;  // of a single component that itself, which nobody moves
  auto* group = dynamic_cast<QORMfTTRS*>(GetImpl());
  if (association && group && components.Size() > 1 && self->GetMRGE(mrge) != S_OK) group->MakeMRGE(*association);
  if (!association || self->GetMRGE(mrge) != S_OK || components.Locate(mrge)) return S_OK;
  QORISpecObject_var element = mrge;
  QORTTRSTraces::TraceTTRS(" QORTTRSBuild::Build : le TTRS est valid => on va appliquer MoveRGE a ", element->GetName(),
                           0);
  MoveRGE(mrge, association);
  element->Update(nullptr);
  return S_OK;
}

static bool IsOfClass(const QORITTRS_var& group, const QORMathRGE* association) {
  QORMmrTTRSClass type = QORMmrTTRSClass_None;
  group->GetTTRSClass(type);
  return association && association->GetTTRSclass() == type;
}

int QORTTRSBuild::IsValid(QORMathRGE*& association) {
  QORITTRS_var self = GetImpl();
  QORTTRSTraces::TraceTTRS("QORTTRSBuild::IsValid(rge,can_be_deleted)", QORISpecObject_var(self)->GetName(), 0);
  QORListValQORBaseUnknown_var components;
  if (self->GetComponents(components) != S_OK) return 0;
  QORTTRSTraces::TraceTTRS(" QORTTRSBuild::IsValid : nb composants = ", components.Size(), 0);
  QORIRGE_var first = components[1];
  if (components.Size() == 1) {
    if (!first) return 0;
    TraceBuild(" QORTTRSBuild::IsValid : c'est un TTRS support n'ayant qu'un MRGE => rien a faire");
    first->GetMathRGE(association);
    return IsOfClass(self, association);  // others may have been deleted
  }
  if (first) {
    TraceBuild(" QORTTRSBuild::IsValid : c'est un TTRS support referencant plusieurs RGE");
  } else if (QORITTRS_var(components[1])) {
    TraceBuild(" QORTTRSBuild::IsValid : c'est un TTRS QORMmrNodeTTRS referencant plusieurs TTRS de plus bas niveau");
  } else {
    TraceBuild(" QORTTRSBuild::IsValid : les composants ne sont pas du bon type");
    return 1;
  }

  std::vector<std::unique_ptr<QORMathRGE>> elements;
  QORRawCollPV collection;
  for (const QORBaseUnknown_var& component : components) {
    QORIRGE_var rge = component;
    if (QORITTRS_var group = first ? nullptr : component) group->GetMRGE(rge);
    if (!rge) continue;
    QORTTRSTraces::TraceTTRS(" QORTTRSBuild::IsValid : calculer le MRGE en utilisant",
                             QORISpecObject_var(rge)->GetDisplayName(), 0);
    QORMathRGE* math = nullptr;
    if (rge->GetMathRGE(math) != S_OK) return 0;
    elements.emplace_back(math);
    collection.Append(math);
  }
  association = QORMathComputeRGE::ComputeRGE(collection);
  if (elements.size() == 1) elements.front().release();  // which is the association
  return IsOfClass(self, association);
}

// --- The reference follows ---

static QORMathAxis FrameOf(const QORMathPoint& point) { return {point, QORMathI, QORMathJ, QORMathK}; }

static QORMathAxis FrameOf(const QORMathLine& line) {
  QORMathPlane across(line.GetOrigin(), line.GetDirection());
  return {line.GetOrigin(), line.GetDirection(), across.GetFirstDirection(), across.GetSecondDirection()};
}

static QORMathAxis FrameOf(const QORMathPlane& plane) {
  return {plane.GetOrigin(), plane.GetFirstDirection(), plane.GetSecondDirection(), plane.GetNormal()};
}

// Carries the geometry from the frame of what it was onto the frame of what it is to be.
template <class Math>
static void MoveTo(const QORBaseUnknown_var& geometry, const Math& before, const Math& now, const char* trace) {
  QORIMove_var move = geometry;
  if (!move) return;
  TraceBuild(trace);
  move->Move(QORMathTransformation(QORMathOIJK, FrameOf(now)) * QORMathTransformation(FrameOf(before), QORMathOIJK));
}

HRESULT QORTTRSBuild::MoveRGE(QORIRGE_var& mrge, QORMathRGE*& association) {
  QORPoint_var point;
  QORLine_var line;
  QORPlane_var plane;
  mrge->GetReferencedGeometry(point, line, plane);
  QORMathRGE* current = nullptr;
  mrge->GetMathRGE(current);
  std::unique_ptr<QORMathRGE> held(current);
  if (!current) return S_OK;
  // What the class does not have, neither of the two gives.
  QORMathPoint point1, point2;
  QORMathLine line1, line2;
  QORMathPlane plane1, plane2;
  if (current->GetMathPoint(point1) == S_OK && association->GetMathPoint(point2) == S_OK)
    MoveTo(point, point1, point2, " QORTTRSBuild::MoveRGE : deplacement du point du MRGE");
  if (current->GetMathLine(line1) == S_OK && association->GetMathLine(line2) == S_OK)
    MoveTo(line, line1, line2, " QORTTRSBuild::MoveRGE : deplacement du plan du MRGE");
  if (current->GetMathPlane(plane1) == S_OK && association->GetMathPlane(plane2) == S_OK)
    MoveTo(plane, plane1, plane2, " QORTTRSBuild::Build : application de la transfo");
  return S_OK;
}
