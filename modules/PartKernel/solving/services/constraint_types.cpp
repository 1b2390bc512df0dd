#include "PartKernel/solving/services/constraint_types.h"

#include <algorithm>
#include <vector>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/solving/services/QORMfStatic.h"

// In the order of their codes, which begin with 1. Documents store them behind "CstType_".
#define TYPE_NAME(NAME, ...) #NAME,
static const std::vector<const char*> cstTypeNames = {QOR_CONSTRAINT_TYPES(TYPE_NAME)};

static bool IsCstType(int type) { return type >= 1 && type <= int(cstTypeNames.size()); }

static QORUnicodeString StoredCstType(int type) { return QORUnicodeString("CstType_") + cstTypeNames[type - 1]; }

int QORFIntCstType(const QORUnicodeString& storedName) {
  TracedCall call("QORFIntCstType");
  for (int type = 1; IsCstType(type); ++type)
    if (storedName == StoredCstType(type)) return type;
  return CstType_Reference;
}

QORUnicodeString QORFStrCstType(int type) {
  TracedCall call("QORFStrCstType");
  return StoredCstType(IsCstType(type) ? type : CstType_Reference);
}

QORUnicodeString QORFStringCstType(int type) {
  TracedCall call("QORFStringCstType");
  if (!IsCstType(type)) qor::Raise(new QORMfErrNotYetImplemented("QORCstType string not yet implemented"));
  return call.Answer(QORUnicodeString(cstTypeNames[type - 1]));
}

QORRawCollint QORFListCstType() {
  TracedCall call("QORFListCstType");
  QORRawCollint types;
  for (int type = 1; IsCstType(type); ++type) types.Append(type);
  return types;
}

QORUnicodeString QORFStringCstMode(const QORUnicodeString& mode) {
  TracedCall call("QORFStringCstMode");
  if (mode == QORCstVal_Mode_Constrained) return "Constrained";
  if (mode == QORCstVal_Mode_Measured) return "Measured";
  call.End("ERROR");
  qor::Raise(new QORMfErrNotYetImplemented("QORCstMode string not yet implemented"));
}

QORUnicodeString QORFStringCstStatus(QORCstStatus status) {
  TracedCall call("QORFStringCstStatus");
  static const std::vector<const char*> names = {
      "CstStatus_ERROR",          "CstStatus_True",        "CstStatus_False",     "CstStatus_False_Imp_Attr",
      "CstStatus_False_Val_Attr", "CstStatus_False_Value", "CstStatus_False_Usr", "CstStatus_False_Broken"};
  if (status < 0 || status >= int(names.size()))
    qor::Raise(new QORMfErrNotYetImplemented("QORCstStatus string is unknown"));
  return call.Answer(QORUnicodeString(names[status]));
}

QORUnicodeString QORFStringBlocFix(int state) {
  TracedCall call("QORFStringBlocFix");
  if (state == Fixed) return "Fixed";
  if (state == Unfixed) return "Unfixed";
  if (state == ForNextUpdate) return "ForNextUpdate";
  call.End("ERROR");
  qor::Raise(new QORMfErrNotYetImplemented("QORBlocFix string not yet implemented"));
}

QORUnicodeString QORFCastSolverToCstAttr(const QORUnicodeString& attribute, int sign) {
  TracedCall call("QORFCastSolverToCstAttr");

  struct Meaning {
    const QORUnicodeString &attribute, &positive, &negative;
  };

  const Meaning meanings[] = {{QORCstAttr_Side, QORCstVal_Side_Positive, QORCstVal_Side_Negative},
                              {QORCstAttr_Orientation, QORCstVal_Orient_Same, QORCstVal_Orient_Opposite},
                              {QORCstAttr_Parallelism, QORCstVal_Parallelism_Same, QORCstVal_Parallelism_Opposite}};
  for (auto& meaning : meanings) {
    if (attribute != meaning.attribute) continue;
    return sign == 1 ? meaning.positive : sign == -1 ? meaning.negative : QORUnicodeString();
  }
  return "";
}

// The check of one pair of kinds, in either order: which types may join them, and which hold between them but are not
// loaded into the solver.
struct CstPairCheck {
  const char* name;
  int kind1, kind2;
  std::vector<int> joining, notLoaded;
};

// clang-format off
static const std::vector<CstPairCheck>& CstPairChecks() {
  constexpr int Point = QORFeatureType_Point, Line = QORFeatureType_Line, Circle = QORFeatureType_Circle;
  constexpr int Plane = QORFeatureType_Plane, Sphere = QORFeatureType_Sphere;
  constexpr int Cylinder = QORFeatureType_Cylinder, Cone = QORFeatureType_Cone;
  static const std::vector<CstPairCheck> checks = {
      {"QORFCheckTypeCstForPtPt",   Point,    Point,    {2, 3, 18},               {14}},
      {"QORFCheckTypeCstForPtLn",   Point,    Line,     {2, 3, 18},               {}},
      {"QORFCheckTypeCstForPtPln",  Point,    Plane,    {2, 3, 18},               {}},
      {"QORFCheckTypeCstForPtSph",  Point,    Sphere,   {2, 3, 18},               {}},
      {"QORFCheckTypeCstForPtCyl",  Point,    Cylinder, {2, 3, 18},               {}},
      {"QORFCheckTypeCstForPtCne",  Point,    Cone,     {},                       {2, 3}},
      {"QORFCheckTypeCstForLnLn",   Line,     Line,     {2, 3, 7, 9, 10, 11, 12}, {14}},
      {"QORFCheckTypeCstForLnPln",  Line,     Plane,    {2, 3, 7, 9, 10, 11, 12}, {}},
      {"QORFCheckTypeCstForLnSph",  Line,     Sphere,   {2, 5},                   {}},
      {"QORFCheckTypeCstForLnCyl",  Line,     Cylinder, {2, 3, 5},                {}},
      {"QORFCheckTypeCstForLnCne",  Line,     Cone,     {},                       {2, 3, 5}},
      {"QORFCheckTypeCstForPlnPln", Plane,    Plane,    {2, 3, 7, 8, 9, 11},      {14}},
      {"QORFCheckTypeCstForPlnSph", Plane,    Sphere,   {2, 5},                   {}},
      {"QORFCheckTypeCstForPlnCyl", Plane,    Cylinder, {2, 5},                   {}},
      {"QORFCheckTypeCstForPlnCne", Plane,    Cone,     {},                       {2, 5}},
      {"QORFCheckTypeCstForSphCir", Sphere,   Circle,   {3},                      {}},
      {"QORFCheckTypeCstForSphSph", Sphere,   Sphere,   {2, 3, 4, 5},             {14}},
      {"QORFCheckTypeCstForSphCyl", Sphere,   Cylinder, {2, 5},                   {}},
      {"QORFCheckTypeCstForSphCne", Sphere,   Cone,     {3, 5},                   {}},
      {"QORFCheckTypeCstForCylCyl", Cylinder, Cylinder, {2, 3, 5},                {14}},
      {"QORFCheckTypeCstForCylCne", Cylinder, Cone,     {},                       {2, 5}},
      {"QORFCheckTypeCstForCneCne", Cone,     Cone,     {3, 5},                   {2, 14}},
      {"QORFCheckTypeCstForCneCir", Cone,     Circle,   {3},                      {}},
  };
  return checks;
}

// clang-format on

static bool AreOfKinds(int wantedA, int wantedB, int kind1, int kind2) {
  return (kind1 == wantedA && kind2 == wantedB) || (kind1 == wantedB && kind2 == wantedA);
}

int QORFCheckTypeCst(int type, int kind1, int kind2) {
  TracedCall call("QORFCheckTypeCst");
  // The errors of refused pairs tell the first kind by its place here.
  static const std::vector<int> kinds = {QORFeatureType_Point,  QORFeatureType_Line,     QORFeatureType_Plane,
                                         QORFeatureType_Sphere, QORFeatureType_Cylinder, QORFeatureType_Cone,
                                         QORFeatureType_Circle};
  auto kind = std::find(kinds.begin(), kinds.end(), kind1);
  if (kind == kinds.end()) return 1;
  for (auto& check : CstPairChecks()) {
    if (!AreOfKinds(check.kind1, check.kind2, kind1, kind2)) continue;
    TracedCall pair(check.name);
    if (std::ranges::count(check.joining, type)) return 1;
    return std::ranges::count(check.notLoaded, type) ? -1 : 0;
  }
  call.End("ERROR " + std::to_string(kind - kinds.begin() + 1));
  qor::Raise(new QORMfErrInvalidType("tcst"));
}

int QORFTestTypeElem(int wantedA, int wantedB, int kind1, int kind2) {
  TracedCall call("QORFTestTypeElem");
  return AreOfKinds(wantedA, wantedB, kind1, kind2);
}
