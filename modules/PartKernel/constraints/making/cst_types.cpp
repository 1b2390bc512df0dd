// The classes that answer for each type of constraints. What they answer stands in the table of cst_type_rules.cpp.
#include "PartKernel/constraints/making/QORMfCstData.h"
#include "PartKernel/constraints/making/cst_type_rules.h"
#include "PartKernel/interfaces/QORIUsrCstType.h"
#include "geometry/QORLine.h"
#include "knowledge/outside/QORI2DLine.h"

#define QOR_CST_DATA(SHORT, NAME)                                                           \
  class QORMfCst##SHORT##Data : public QORMfCstData {                                       \
    QOR_CLASS(QORMfCst##SHORT##Data, QORBaseUnknown)                                        \
                                                                                            \
   protected:                                                                               \
    const CstTypeRules* Rules() const override { return CstTypeRules::Find(#NAME); }        \
  };                                                                                        \
  QOR_REGISTER(QORMfCst##SHORT##Data, DataExtension, "RidadudovaZavuzaz", "CstType_" #NAME) \
  QOR_ANSWERS(QORMfCst##SHORT##Data, QORICstData)

QOR_CST_DATA(Ref, Reference)
QOR_CST_DATA(Dist, Distance)
QOR_CST_DATA(On, On)
QOR_CST_DATA(Conc, Concentric)
QOR_CST_DATA(Tgt, Tangent)
QOR_CST_DATA(Len, Length)
QOR_CST_DATA(Ang, Angle)
QOR_CST_DATA(AngPl, AnglePlanar)
QOR_CST_DATA(Para, Parallel)
QOR_CST_DATA(ParaAx, ParallelAxis)
QOR_CST_DATA(Perp, Perpend)
QOR_CST_DATA(PerpAx, PerpendAxis)
QOR_CST_DATA(Rad, Radius)
QOR_CST_DATA(Sym, Symmetry)
QOR_CST_DATA(Equi, Equidistant)
QOR_CST_DATA(Chm, Chamfer)
QOR_CST_DATA(ChmPerp, ChamferPerpend)
QOR_CST_DATA(DistDir, DistanceDirected)
QOR_CST_DATA(AngInt, AngleInternal)
QOR_CST_DATA(UserCyl, CylinderRadius)
QOR_CST_DATA(UserHor, Horizontal)
QOR_CST_DATA(UserVer, Vertical)
QOR_CST_DATA(UserMaj, MajorRadius)
QOR_CST_DATA(UserMin, MinorRadius)
QOR_CST_DATA(UserMid, MiddlePoint)

// What the interactive side asks. Each type has a number in scripts and a resource name.
class CstTypeUser : public qor::Answers<qor::Object, QORIUsrCstType> {
 public:
  QORListValQORUnicodeString GetListOfAtributes(QORFeatureType kind1, QORFeatureType kind2) override {
    QORICstData_var data = GetImpl();
    return data ? data->ListAttributes(kind1, kind2) : QORListValQORUnicodeString();
  }

  unsigned char ValidateSelectedElements(QORBaseUnknown_var, QORBaseUnknown_var) override { return 1; }

  unsigned char ValidatePossibleCst(QORMfPossibleCst*&) override { return 1; }

  void GetSpecAttributes(QORBaseUnknown_var, QORBaseUnknown_var, QORListValQORUnicodeString&,
                         QORListValQORUnicodeString&) override {}
};

// The radius of a cylinder is the distance between two lines.
class CylinderRadiusUser : public CstTypeUser {
 public:
  unsigned char ValidateSelectedElements(QORBaseUnknown_var element1, QORBaseUnknown_var element2) override {
    auto isLine = [](const QORBaseUnknown_var& element) { return QORI2DLine_var(element) || QORLine_var(element); };
    return isLine(element1) && isLine(element2);
  }
};

#define QOR_CST_USER(SHORT, NAME, BASE, IDL, RESOURCE)                                     \
  class QORMfCst##SHORT##Usr : public BASE {                                               \
    QOR_CLASS(QORMfCst##SHORT##Usr, QORBaseUnknown)                                        \
    QorConstraintType GetIdlType() const override { return QorConstraintType_##IDL; }      \
                                                                                           \
    QORString GetResourceName() const override { return RESOURCE; }                        \
  };                                                                                       \
  QOR_REGISTER(QORMfCst##SHORT##Usr, DataExtension, "RidadudovaZavuzaz", "CstType_" #NAME) \
  QOR_ANSWERS(QORMfCst##SHORT##Usr, QORIUsrCstType)

QOR_CST_USER(Ref, Reference, CstTypeUser, Reference, "QORMfRefType")
QOR_CST_USER(Dist, Distance, CstTypeUser, Distance, "QORMfDistType")
QOR_CST_USER(On, On, CstTypeUser, On, "QORMfOnType")
QOR_CST_USER(Conc, Concentric, CstTypeUser, Concentric, "QORMfConcType")
QOR_CST_USER(Tgt, Tangent, CstTypeUser, Tangent, "QORMfTgtType")
QOR_CST_USER(Len, Length, CstTypeUser, Length, "QORMfLenType")
QOR_CST_USER(Ang, Angle, CstTypeUser, Angle, "QORMfAngType")
QOR_CST_USER(AngPl, AnglePlanar, CstTypeUser, AnglePlanar, "QORMfAngPlType")
QOR_CST_USER(Para, Parallel, CstTypeUser, Parallel, "QORMfParaType")
QOR_CST_USER(ParaAx, ParallelAxis, CstTypeUser, ParallelAxis, "QORMfParaAxType")
QOR_CST_USER(Perp, Perpend, CstTypeUser, Perpend, "QORMfPerpType")
QOR_CST_USER(PerpAx, PerpendAxis, CstTypeUser, PerpendAxis, "QORMfPerpAxType")
QOR_CST_USER(Rad, Radius, CstTypeUser, Radius, "QORMfRadType")
QOR_CST_USER(Sym, Symmetry, CstTypeUser, Symmetry, "QORMfSymType")
QOR_CST_USER(Equi, Equidistant, CstTypeUser, Equidistant, "QORMfEquiType")
QOR_CST_USER(Chm, Chamfer, CstTypeUser, Chamfer, "QORMfChmType")
QOR_CST_USER(ChmPerp, ChamferPerpend, CstTypeUser, ChamferPerpend, "QORMfChmType")
QOR_CST_USER(DistDir, DistanceDirected, CstTypeUser, Distance, "QORMfDistTypeDir")
QOR_CST_USER(AngInt, AngleInternal, CstTypeUser, Angle, "QORMfAngIntType")
QOR_CST_USER(UserCyl, CylinderRadius, CylinderRadiusUser, Distance, "QORMfDistType")
