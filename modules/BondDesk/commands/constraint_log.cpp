#include "BondDesk/commands/constraint_log.h"

#include <functional>

#include "PartDesk/dimensions/placing/dimension_log.h"
#include "PartDesk/services/updating.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/ZALVOConstraint.h"
#include "PartFacets/interfaces/ZALVOConstraints.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartFacets/script_references.h"
#include "PartScript/constraints/QORMmCstExt.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/ZALVORealParam.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DImportOperator.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "scripting/QORIBaseAccess.h"
#include "scripting/QORIExecLogEnv.h"
#include "scripting/ZALVOGeometricElement.h"
#include "scripting/ZALVOReference.h"
#include "system/errors.h"

namespace {
// Who is called: all are there, or nothing is written.
struct Receivers {
  explicit Receivers(const QORBaseUnknown_var& object) : constraint(object) {
    QORI2DConstraint_var drawn = object;
    QORBaseUnknown_var found = qor::PartOf(object);
    part = found;
    constraints = drawn ? QORBaseUnknown_var(drawn->GetSketch()) : found;
  }

  explicit operator bool() const { return part && constraints && constraint; }

  ZALVOPart_var part;
  ZALVOConstraints_var constraints;
  ZALVOConstraint_var constraint;
};

// What was begun by others is written first.
bool StartLog() {
  QORICallTrac2* pending = QORIExecLogEnv::QueryActiveLog2();
  if (pending) QORIExecLogEnv::InsertLogItem(pending);
  return pending;
}

// Sketches bring in what lies outside by themselves.
QORBaseUnknown_var SourceOf(const QORBaseUnknown_var& element) {
  QORI2DImportedGeometry_var imported = element;
  QORI2DImportOperator_var projection = imported ? imported->GetImportOperator() : nullptr;
  QORListValQORBaseUnknown_var inputs = projection ? projection->GetInputs() : QORListValQORBaseUnknown_var();
  return inputs.Size() ? inputs[1] : element;
}

int CodeOf(const QORICst_var& constraint) {
  QORI2DConstraint_var drawn = constraint;
  return drawn ? QORMmCstExt::GetExternalSketchCstType(drawn->GetType2D())
               : QORMmCstExt::GetExternalCstType(constraint->GetCstType());
}

void WriteCreation(const Receivers& receivers, const QORICst_var& constraint) {
  static const char* const methods[] = {"AddMonoEltCst", "AddBiEltCst", "AddTriEltCst"};
  std::vector<ZALVOReference_var> references;
  for (int number = 1; number <= 3; ++number) {
    ZALVOReference* reference = nullptr;
    if (GetScriptingReference(SourceOf(constraint->GetElement(number)), receivers.part, &reference) < 0) break;
    references.push_back(qor::Take(reference));
  }
  int count = int(references.size()), code = CodeOf(constraint);
  if (!count || code < 0) return;
  qor::LogCall(methods[count - 1], count + 2, receivers.constraints, [&](QORICallTrac2& call) {
    call.SetInteger(1, code);
    for (int i = 0; i < count; ++i) call.SetObject(i + 2, references[i], 1);
    call.SetObject(count + 2, receivers.constraint, 0);
  });
}

template <class Value>
long Code(Value (*map)(const QORUnicodeString&), const QORUnicodeString& value) {
  return map(value);
}

const struct {
  const QORUnicodeString& attribute;
  const char* method;
  long (*codeOf)(const QORUnicodeString&);
} settings[] = {
    {QORCstAttr_Side, "put_Side", [](auto& value) { return Code(&QORMmCstExt::GetExternalCstSide, value); }},
    {QORCstAttr_Orientation, "put_Orientation",
     [](auto& value) { return Code(&QORMmCstExt::GetExternalCstOrient, value); }},
    {QORCstAttr_Parallelism, "put_DistanceConfig",
     [](auto& value) { return Code(&QORMmCstExt::GetExternalCstDistConfig, value); }},
    {QORCstAttr_Mode, "put_Mode", [](auto& value) { return Code(&QORMmCstExt::GetExternalCstMode, value); }},
};
}  // namespace

void JournalCstCreation(const QORBaseUnknown_var& object, int options) {
  if (!StartLog()) return;
  QORICst_var constraint = object;
  Receivers receivers(object);
  if (!constraint || !receivers) return;
  WriteCreation(receivers, constraint);
  if (options & LogAttributes)
    for (const auto* attribute : {&QORCstAttr_Side, &QORCstAttr_Orientation, &QORCstAttr_Parallelism})
      JournalCstAttrChange(constraint, *attribute, "");
  QORUnicodeString mode = constraint->GetCstMode();
  ZALVORealParam_var value = constraint->GetValue();
  if (options & LogValue && value && mode == QORCstVal_Mode_Constrained)
    qor::LogCall("put_Value", 0, value, [&](QORICallTrac2& call) { call.SetReal(1, constraint->GetRealValue()); });
  JournalCstAttrChange(constraint, QORCstAttr_Mode, mode);
  LogUpdateAfterChange(constraint);
}

void JournalCstAttrChange(const QORICst_var& constraint, const QORUnicodeString& attribute,
                          const QORUnicodeString& given) {
  QORUnicodeString value = given.IsEmpty() ? constraint->GetCstAttrValue(attribute) : given;
  if (value.IsEmpty() || !StartLog()) return;
  Receivers receivers(constraint);
  if (!receivers) return;
  for (const auto& setting : settings)
    if (setting.attribute == attribute)
      qor::LogCall(setting.method, 0, receivers.constraint,
                   [&](QORICallTrac2& call) { call.SetInteger(1, setting.codeOf(value)); });
}

void JournalCstVisuLocation(const QORBaseUnknown_var& constraint) {
  if (StartLog() && Receivers(constraint)) qor::LogDimensionPlace(constraint);
}

HRESULT GetScriptingObject(const QORISpecObject_var& element, ZALVOBase** object) {
  *object = nullptr;
  if (QORIBaseAccess_var access = element) return access->GetZALVOBase(*object);
  ZALVOBase_var own = element;
  if (!own) return E_NOINTERFACE;
  own->AddRef();
  *object = own;
  return S_OK;
}

HRESULT GetScriptingReference(const QORISpecObject_var& element, ZALVOPart* part, ZALVOReference** reference) {
  *reference = nullptr;
  if (!element) return E_FAIL;
  if (ZALVOReference_var own = element) {
    own->AddRef();
    *reference = own;
    return S_OK;
  }
  ZALVOBase* object = nullptr;
  if (GetScriptingObject(element, &object) < 0 || !object) return GetReferenceFromSpec(element, *reference);
  ZALVOGeometricElement_var geometry = qor::Take(static_cast<QORBaseUnknown*>(object));
  return geometry ? part->CreateReferenceFromGeometry(geometry, *reference) : E_NOINTERFACE;
}
