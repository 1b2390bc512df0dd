// The classes that answer for each type of constraints. What they answer stands in the table of cst_type_rules.cpp.
#include "PartFacets/constraint_types.h"
#include "PartKernel/constraints/making/QORMfCstData.h"
#include "PartKernel/constraints/making/cst_type_rules.h"
#include "PartKernel/interfaces/QORIUsrCstType.h"
#include "geometry/QORLine.h"
#include "knowledge/outside/QORI2DLine.h"

#define QOR_CST_DATA(NAME, SHORT, ...)                                                      \
  class QORMfCst##SHORT##Data : public QORMfCstData {                                       \
    QOR_CLASS(QORMfCst##SHORT##Data, QORBaseUnknown)                                        \
                                                                                            \
   protected:                                                                               \
    const CstTypeRules* Rules() const override { return CstTypeRules::Find(#NAME); }        \
  };                                                                                        \
  QOR_REGISTER(QORMfCst##SHORT##Data, DataExtension, "RidadudovaZavuzaz", "CstType_" #NAME) \
  QOR_ANSWERS(QORMfCst##SHORT##Data, QORICstData)

QOR_CONSTRAINT_TYPES(QOR_CST_DATA)
QOR_CONSTRAINT_VARIANTS(QOR_CST_DATA)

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

#define QOR_CST_USER(NAME, SHORT, CODE, NUMBER, SKETCH, TEXTS)                             \
  class QORMfCst##SHORT##Usr : public CstTypeUser {                                        \
    QOR_CLASS(QORMfCst##SHORT##Usr, QORBaseUnknown)                                        \
    QorConstraintType GetIdlType() const override { return QorConstraintType_##NAME; }     \
                                                                                           \
    QORString GetResourceName() const override { return #TEXTS; }                          \
  };                                                                                       \
  QOR_REGISTER(QORMfCst##SHORT##Usr, DataExtension, "RidadudovaZavuzaz", "CstType_" #NAME) \
  QOR_ANSWERS(QORMfCst##SHORT##Usr, QORIUsrCstType)

QOR_CONSTRAINT_TYPES(QOR_CST_USER)

// The radius of a cylinder is the distance between two lines.
class QORMfCstUserCylUsr : public QORMfCstDistUsr {
  QOR_CLASS(QORMfCstUserCylUsr, QORMfCstDistUsr)

  unsigned char ValidateSelectedElements(QORBaseUnknown_var element1, QORBaseUnknown_var element2) override {
    auto isLine = [](const QORBaseUnknown_var& element) { return QORI2DLine_var(element) || QORLine_var(element); };
    return isLine(element1) && isLine(element2);
  }
};
QOR_REGISTER(QORMfCstUserCylUsr, DataExtension, "RidadudovaZavuzaz", "CstType_CylinderRadius")
