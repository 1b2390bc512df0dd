#include "PartKernel/constraints/dimensions/QORDimTempCst.h"

#include "PartFacets/constraint_vocabulary.h"

QORDimTempCst::QORDimTempCst() : mode(CstMode_Undefined) {}

QORDimTempCst::QORDimTempCst(int type, const QORBaseUnknown_var& element, unsigned char constrained,
                             unsigned char satisfied)
    : type(type),
      mode(constrained ? QORCstVal_Mode_Constrained : QORCstVal_Mode_Measured),
      status(satisfied ? CstStatus_True : CstStatus_False),
      element(element) {}

QORDimTempCst::QORDimTempCst(const QORDimTempCst& other) {
  *this = other;
  locked = 0;
}
