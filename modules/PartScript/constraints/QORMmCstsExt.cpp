// The constraints of a part or of a sketch in scripts.
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/ZALVOConstraints.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartFacets/script_references.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstAnalyse.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartScript/answers.h"
#include "PartScript/constraints/QORMmCstExt.h"
#include "PartScript/constraints/guarded.h"
#include "features/LifeCycleObject.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/ZALVOSketch.h"

class QORMmCstsExt : public qor::Answers<QORBaseCollection, ZALVOConstraints> {
  QOR_CLASS(QORMmCstsExt, QORBaseCollection)

  HRESULT get_Parent(QORBaseDispatch*& parent) override {
    return scripts::HandOut<ZALVOPart, ZALVOSketch>(GetImpl(), parent);
  }

  HRESULT AddMonoEltCst(QorConstraintType type, ZALVOReference* element, ZALVOConstraint*& constraint) override {
    TracedCall call("QORMmCstsExt::AddMonoEltCst");
    return AddCst(type, {element}, constraint);
  }

  HRESULT AddBiEltCst(QorConstraintType type, ZALVOReference* first, ZALVOReference* second,
                      ZALVOConstraint*& constraint) override {
    TracedCall call("QORMmCstsExt::AddBiEltCst");
    return AddCst(type, {first, second}, constraint);
  }

  HRESULT AddTriEltCst(QorConstraintType type, ZALVOReference* first, ZALVOReference* second, ZALVOReference* third,
                       ZALVOConstraint*& constraint) override {
    TracedCall call("QORMmCstsExt::AddTriEltCst");
    return AddCst(type, {first, second, third}, constraint);
  }

  HRESULT get_Count(long& count) override;
  HRESULT get__NewEnum(IEnumVARIANT*& enumerator) override;
  HRESULT Item(const VARIANT& index, ZALVOConstraint*& constraint) override;
  HRESULT Remove(const VARIANT& index) override;

  HRESULT get_BrokenConstraintsCount(long& count) override {
    return CountByStatus("QORMmCstsExt::get_BrokenConstraintsCount", CstStatus_False_Broken, CstStatus_False_Broken,
                         count);
  }

  HRESULT get_UnUpdatedConstraintsCount(long& count) override {
    return CountByStatus("QORMmCstsExt::get_UnUpdatedConstraintsCount", CstStatus_False, CstStatus_False_Value, count);
  }

 private:
  using Elements = std::array<QORISpecObject_var, 3>;

  HRESULT AddCst(QorConstraintType type, std::array<ZALVOReference*, 3> references, ZALVOConstraint*& constraint);
  HRESULT AddSketchCst(int code, const Elements& elements, ZALVOConstraint*& constraint);
  HRESULT AddPartCst(int code, const Elements& elements, ZALVOConstraint*& constraint);
  HRESULT List(QORListValQORBaseUnknown_var& constraints) const;
  HRESULT Find(const VARIANT& index, QORBaseUnknown_var& constraint) const;
  HRESULT CountByStatus(const char* operation, QORCstStatus first, QORCstStatus last, long& count) const;
};
QOR_REGISTER(QORMmCstsExt, DataExtension, "RidadudovaZavuzaz", "MechanicalPart", "Sketch")
QOR_ANSWERS(QORMmCstsExt, ZALVOConstraints)

// --- New ones ---

static const char NotOfThese[] = "such elements have no constraint of this type";

HRESULT QORMmCstsExt::AddCst(QorConstraintType type, std::array<ZALVOReference*, 3> references,
                             ZALVOConstraint*& constraint) {
  return scripts::Guarded("QORMmCstsExt::AddCst", [&] {
    Elements elements;
    for (std::size_t i = 0; i < elements.size(); ++i) GetSpecFromReference(references[i], elements[i]);
    if (!elements[0]) return qor::FailCall("its first element is missing", E_INVALIDARG);
    bool isChamfer = type == QorConstraintType_Chamfer || type == QorConstraintType_ChamferPerpend;
    if (QORISketch_var(GetImpl()) && !isChamfer)
      return AddSketchCst(QORMmCstExt::GetIntSketchCstType(type), elements, constraint);
    return AddPartCst(QORMmCstExt::GetIntPartCstType(type), elements, constraint);
  });
}

HRESULT QORMmCstsExt::AddSketchCst(int code, const Elements& elements, ZALVOConstraint*& constraint) {
  return scripts::Guarded("QORMmCstsExt::AddSketchCst", [&] {
    QORI2DWFFactory_var factory = GetImpl();
    if (!factory) return E_INVALIDARG;
    constexpr int Driving = 0, Solved = 1;
    auto& [first, second, third] = elements;
    QORI2DConstraint_var made = factory->CreateConstraint(first, second, third, code, Driving, Solved);
    return made ? scripts::HandOut<ZALVOConstraint>(made, constraint) : qor::FailCall(NotOfThese);
  });
}

HRESULT QORMmCstsExt::AddPartCst(int code, const Elements& elements, ZALVOConstraint*& constraint) {
  return scripts::Guarded("QORMmCstsExt::AddPartCst", [&] {
    QORISpecObject_var owner = GetImpl();
    QORICstFactory_var factory = owner ? owner->GetFeatContainer() : nullptr;
    QORICstAnalyse_var analysis = factory;
    if (!factory || !analysis) return E_INVALIDARG;
    auto& [first, second, third] = elements;
    bool canDrive = analysis->CanCreateDrivingCst(code, first, second, third);
    QORICst_var made = factory->CreateStdConstraint(code, first, second, third, 0.0,
                                                    canDrive ? QORCstVal_Mode_Constrained : QORCstVal_Mode_Measured);
    if (!made) return qor::FailCall(NotOfThese);
    QORMfStatic::TraceCst("QORMmCstsExt::AddPartCst: Constraint creation OK", 0);
    return scripts::HandOut<ZALVOConstraint>(made, constraint);
  });
}

// --- Those there are ---

HRESULT QORMmCstsExt::List(QORListValQORBaseUnknown_var& constraints) const {
  QORIBloc_var bloc = GetImpl();
  if (!bloc) return E_INVALIDARG;
  constraints = bloc->ListInternalCsts();
  return S_OK;
}

HRESULT QORMmCstsExt::get_Count(long& count) {
  return scripts::Guarded("QORMmCstsExt::get_Count", [&] {
    QORListValQORBaseUnknown_var constraints;
    if (HRESULT status = List(constraints)) return status;
    count = constraints.Size();
    QORMfStatic::TraceCst("QORMmCstsExt::get_Count", int(count), 0);
    return S_OK;
  });
}

HRESULT QORMmCstsExt::get__NewEnum(IEnumVARIANT*& enumerator) {
  return scripts::Guarded("QORMmCstsExt::get__NewEnum", [&] {
    QORListValQORBaseUnknown_var constraints;
    if (HRESULT status = List(constraints)) return status;
    std::vector<QORBaseUnknown*> plain(constraints.begin(), constraints.end());
    enumerator = (new QOREnumDisp(plain.data(), ZALVOConstraint::ClassId(), int(plain.size()), 0))->As<IEnumVARIANT>();
    return S_OK;
  });
}

HRESULT QORMmCstsExt::Find(const VARIANT& index, QORBaseUnknown_var& constraint) const {
  QORListValQORBaseUnknown_var constraints;
  long position = 0;
  if (List(constraints) || GetSpecObjectByVariantIndex(&constraints, index, position)) return E_INVALIDARG;
  constraint = constraints[int(position)];
  return S_OK;
}

HRESULT QORMmCstsExt::Item(const VARIANT& index, ZALVOConstraint*& constraint) {
  return scripts::Guarded("QORMmCstsExt::Item", [&] {
    QORBaseUnknown_var found;
    HRESULT status = Find(index, found);
    return status ? status : scripts::HandOut<ZALVOConstraint>(found, constraint);
  });
}

HRESULT QORMmCstsExt::Remove(const VARIANT& index) {
  return scripts::Guarded("QORMmCstsExt::Remove", [&] {
    QORBaseUnknown_var found;
    if (HRESULT status = Find(index, found)) return status;
    LifeCycleObject_var removable = found;
    if (!removable) return qor::FailCall("it cannot be removed", E_INVALIDARG);
    removable->remove(0);
    return S_OK;
  });
}

HRESULT QORMmCstsExt::CountByStatus(const char* operation, QORCstStatus first, QORCstStatus last, long& count) const {
  return scripts::Guarded(operation, [&] {
    QORListValQORBaseUnknown_var constraints;
    if (HRESULT status = List(constraints)) return status;
    QORMfStatic::TraceCst("nbCst", constraints.Size(), 0);
    count = 0;
    for (const QORICst_var constraint : constraints) {
      QORError* error = qor::Guard([&] {  // one that cannot tell does not count
        QORCstStatus status = constraint->ReadStatus();
        QORMfStatic::TraceCst("status", int(status), 0);
        count += status >= first && status <= last;
      });
      Flush(error);
    }
    return S_OK;
  });
}
