#pragma once
// Constraints of a part or sketch.
#include "PartFacets/interfaces/constraint_script_codes.h"
#include "scripting/ZALVOCollection.h"

QOR_DECLARE(ZALVOConstraint)
QOR_DECLARE(ZALVOReference)

class ZALVOConstraints : public virtual ZALVOCollection {
  QOR_INTERFACE(ZALVOConstraints, ZALVOCollection, "6b70f3b3-6bcf-11d1-a280-0000f87546fd", "MecModInterfaces")
  static constexpr const char* Alias = "Constraints";  // its name in scripts
  virtual HRESULT get_BrokenConstraintsCount(long& count) = 0;
  virtual HRESULT get_UnUpdatedConstraintsCount(long& count) = 0;
  virtual HRESULT AddMonoEltCst(QorConstraintType type, ZALVOReference* element, ZALVOConstraint*& constraint) = 0;
  virtual HRESULT AddBiEltCst(QorConstraintType type, ZALVOReference* first, ZALVOReference* second,
                              ZALVOConstraint*& constraint) = 0;
  virtual HRESULT AddTriEltCst(QorConstraintType type, ZALVOReference* first, ZALVOReference* second,
                               ZALVOReference* third, ZALVOConstraint*& constraint) = 0;
  virtual HRESULT Item(const VARIANT& index, ZALVOConstraint*& constraint) = 0;
  virtual HRESULT Remove(const VARIANT& index) = 0;
};
QOR_HANDLE(ZALVOConstraints)
