// An axis system in scripts. What defines its origin and axes crosses as references, coordinates as arrays of three.
#include "FrameSet/interfaces/QORIMf3DAxisSystemManager.h"
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathVector.h"
#include "PartFacets/interfaces/ZALVOAxisSystem.h"
#include "PartFacets/interfaces/ZALVOAxisSystems.h"
#include "PartFacets/script_references.h"
#include "PartScript/tree/TreeObject.h"
#include "features/QORIContainer.h"
#include "features/notices/local_axis_system.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIParmAsStored.h"

class QORMmAxisSystemExt : public scripts::TreeObject<ZALVOAxisSystem, ZALVOAxisSystems, QORIGenTrac> {
  QOR_CLASS(QORMmAxisSystemExt, QORBaseObject)

  HRESULT get_Parent(QORBaseDispatch*& parent) override { return TreeObject::get_Parent(parent) ? E_FAIL : S_OK; }

  HRESULT get_IsCurrent(unsigned char& flag) override;
  HRESULT put_IsCurrent(unsigned char flag) override;

  HRESULT get_OriginType(long& type) override;
  HRESULT put_OriginType(long type) override;
  HRESULT get_OriginPoint(ZALVOReference*& point) override;
  HRESULT put_OriginPoint(ZALVOReference* point) override;

  HRESULT get_XAxisType(long& type) override { return GetAxisType(X, type); }

  HRESULT put_XAxisType(long type) override { return PutAxisType(X, type); }

  HRESULT get_YAxisType(long& type) override { return GetAxisType(Y, type); }

  HRESULT put_YAxisType(long type) override { return PutAxisType(Y, type); }

  HRESULT get_ZAxisType(long& type) override { return GetAxisType(Z, type); }

  HRESULT put_ZAxisType(long type) override { return PutAxisType(Z, type); }

  HRESULT get_XAxisDirection(ZALVOReference*& direction) override { return GetDirection(X, direction); }

  HRESULT put_XAxisDirection(ZALVOReference* direction) override { return PutDirection(X, direction); }

  HRESULT get_YAxisDirection(ZALVOReference*& direction) override { return GetDirection(Y, direction); }

  HRESULT put_YAxisDirection(ZALVOReference* direction) override { return PutDirection(Y, direction); }

  HRESULT get_ZAxisDirection(ZALVOReference*& direction) override { return GetDirection(Z, direction); }

  HRESULT put_ZAxisDirection(ZALVOReference* direction) override { return PutDirection(Z, direction); }

  HRESULT GetOrigin(SAFEARRAY& coordinates) override { return GetCoordinates(Origin, coordinates); }

  HRESULT PutOrigin(const SAFEARRAY& coordinates) override { return PutCoordinates(Origin, coordinates); }

  HRESULT GetXAxis(SAFEARRAY& coordinates) override { return GetCoordinates(X, coordinates); }

  HRESULT PutXAxis(const SAFEARRAY& coordinates) override { return PutCoordinates(X, coordinates); }

  HRESULT GetYAxis(SAFEARRAY& coordinates) override { return GetCoordinates(Y, coordinates); }

  HRESULT PutYAxis(const SAFEARRAY& coordinates) override { return PutCoordinates(Y, coordinates); }

  HRESULT GetZAxis(SAFEARRAY& coordinates) override { return GetCoordinates(Z, coordinates); }

  HRESULT PutZAxis(const SAFEARRAY& coordinates) override { return PutCoordinates(Z, coordinates); }

  HRESULT GetVectors(SAFEARRAY& x, SAFEARRAY& y) override;
  HRESULT PutVectors(const SAFEARRAY& x, const SAFEARRAY& y) override;
  QORICallTrac2* GiveTrace(QORBaseUnknown* object) override;  // null: it is found by its name

 private:
  enum Element { Origin, X, Y, Z };  // also the rows of the coordinates

  HRESULT GetAxisType(Element axis, long& type) const;
  HRESULT PutAxisType(Element axis, long type) const;
  HRESULT GetDirection(Element axis, ZALVOReference*& direction) const;
  HRESULT PutDirection(Element axis, ZALVOReference* direction) const;
  HRESULT GetCoordinates(Element element, SAFEARRAY& coordinates) const;
  HRESULT PutCoordinates(Element element, const SAFEARRAY& coordinates) const;

  template <class Work>
  HRESULT With(const char* operation, Work work) const {
    scripts::Trace("QORMmAxisSystemExt::", operation);
    QORIMf3DAxisSystem_var system = GetImpl();
    return system ? work(system) : E_INVALIDARG;
  }

  scripts::TracedLife life{ClassName()};
};
QOR_REGISTER(QORMmAxisSystemExt, DataExtension, "RidadudovaZavuzaz", "AxisSystem")
QOR_ANSWERS(QORMmAxisSystemExt, ZALVOAxisSystem)
QOR_ANSWERS(QORMmAxisSystemExt, QORIGenTrac)

// --- Numbers ---

static HRESULT WriteNumbers(const double (&numbers)[3], SAFEARRAY& array) {
  VARIANT values[3];
  for (int i = 0; i < 3; ++i)
    if (HRESULT status = ConvertAnyToVariant(CORBAAny(numbers[i]), values[i])) return status;
  return BuildFromVariantArray(values, 3, array);
}

static HRESULT ReadNumbers(const SAFEARRAY& array, double (&numbers)[3]) {
  VARIANT values[3];
  const char* wanted = "a list must hold three numbers";
  if (HRESULT status = ConvertSafeArrayVariant(array, values, 3)) return qor::FailCall(wanted, status);
  for (int i = 0; i < 3; ++i) {
    if (values[i].kind != VARIANT::Real && values[i].kind != VARIANT::Integer)
      return qor::FailCall(wanted, E_INVALIDARG);
    numbers[i] = values[i].kind == VARIANT::Real ? values[i].real : double(values[i].integer);
  }
  return S_OK;
}

HRESULT QORMmAxisSystemExt::GetCoordinates(Element element, SAFEARRAY& coordinates) const {
  scripts::Trace("QORMmAxisSystemExt::GetCoordinates iElement=", int(element));
  return With("GetParm", [&](auto& system) {
    QORICkeParm_var parameters[4][3];
    if (HRESULT status = system->GetParm(parameters)) return status;
    double numbers[3];
    for (int i = 0; i < 3; ++i) numbers[i] = QORIParmAsStored_var(parameters[element][i])->Get();
    return WriteNumbers(numbers, coordinates);
  });
}

// The type stays: an axis that follows an element takes its numbers back at the next update.
HRESULT QORMmAxisSystemExt::PutCoordinates(Element element, const SAFEARRAY& coordinates) const {
  scripts::Trace("QORMmAxisSystemExt::PutCoordinates iElement=", int(element));
  double numbers[3];
  if (HRESULT status = ReadNumbers(coordinates, numbers)) return status;
  return With("GetParm", [&](auto& system) {
    QORICkeParm_var parameters[4][3];
    if (HRESULT status = system->GetParm(parameters)) return status;
    for (int i = 0; i < 3; ++i) QORIParmAsStored_var(parameters[element][i])->Set(numbers[i]);
    return S_OK;
  });
}

HRESULT QORMmAxisSystemExt::GetVectors(SAFEARRAY& x, SAFEARRAY& y) {
  return With("GetVectors", [&](auto& system) {
    QORMathVector first, second;
    if (HRESULT status = system->GetVectors(first, second)) return status;
    if (HRESULT status = WriteNumbers({first.GetX(), first.GetY(), first.GetZ()}, x)) return status;
    return WriteNumbers({second.GetX(), second.GetY(), second.GetZ()}, y);
  });
}

HRESULT QORMmAxisSystemExt::PutVectors(const SAFEARRAY& x, const SAFEARRAY& y) {
  double first[3], second[3];
  if (HRESULT status = ReadNumbers(x, first)) return status;
  if (HRESULT status = ReadNumbers(y, second)) return status;
  return With("PutVectors", [&](auto& system) {
    return system->SetVectors(QORMathVector(first[0], first[1], first[2]),
                              QORMathVector(second[0], second[1], second[2]));
  });
}

// --- What defines it ---

HRESULT QORMmAxisSystemExt::get_OriginType(long& type) {
  return With("get_OriginType", [&](auto& system) {
    int stored = 0;
    if (HRESULT status = system->GetOriginType(stored)) return status;
    type = stored == QORAxisSystemCoordinatesPoint ? QORAxisSystemCoordinatesPoint : QORAxisSystemElementPoint;
    return S_OK;
  });
}

HRESULT QORMmAxisSystemExt::put_OriginType(long type) {
  return With("put_OriginType", [&](auto& system) {
    return system->SetOriginType(type == QORAxisSystemCoordinatesPoint ? QORAxisSystemCoordinatesPoint
                                                                       : QORAxisSystemElementPoint);
  });
}

HRESULT QORMmAxisSystemExt::get_OriginPoint(ZALVOReference*& point) {
  return With("get_OriginPoint", [&](auto& system) {
    QORBaseUnknown_var element;
    HRESULT status = system->GetOriginPoint(element);
    return status ? status : GetReferenceFromSpec(element, point);
  });
}

HRESULT QORMmAxisSystemExt::put_OriginPoint(ZALVOReference* point) {
  return With("put_OriginPoint", [&](auto& system) {
    QORBaseUnknown_var element;
    HRESULT status = GetObjectFromReference(point, element);
    return status ? status : system->SetOriginPoint(element);
  });
}

HRESULT QORMmAxisSystemExt::GetAxisType(Element axis, long& type) const {
  return With("GetAxisType", [&](auto& system) {
    QORAxisSystemDirectionType stored{};
    if (HRESULT status = system->GetAxisType(axis, stored)) return status;
    bool isKnown = stored == QORAxisSystemElementDirection || stored == QORAxisSystemCoordinatesDirection;
    type = isKnown ? stored : QORAxisSystemOppositeDirection;
    return S_OK;
  });
}

HRESULT QORMmAxisSystemExt::PutAxisType(Element axis, long type) const {
  return With("PutAxisType", [&](auto& system) { return system->SetAxisType(axis, QORAxisSystemDirectionType(type)); });
}

HRESULT QORMmAxisSystemExt::GetDirection(Element axis, ZALVOReference*& direction) const {
  return With("GetAxisDirection", [&](auto& system) {
    QORBaseUnknown_var element;
    HRESULT status = system->GetAxisDirection(axis, element);
    return status ? status : GetReferenceFromSpec(element, direction);
  });
}

HRESULT QORMmAxisSystemExt::PutDirection(Element axis, ZALVOReference* direction) const {
  return With("PutAxisDirection", [&](auto& system) {
    QORBaseUnknown_var element;
    HRESULT status = GetObjectFromReference(direction, element);
    return status ? status : system->SetAxisDirection(axis, element);
  });
}

// --- Whether people work in it ---

HRESULT QORMmAxisSystemExt::get_IsCurrent(unsigned char& flag) {
  return With("get_IsCurrent", [&](auto& system) {
    bool current = false;
    HRESULT status = system->IsCurrent(current);
    flag = current;
    return status;
  });
}

HRESULT QORMmAxisSystemExt::put_IsCurrent(unsigned char flag) {
  return With("put_IsCurrent", [&](auto& system) {
    bool current = false;
    if (HRESULT status = system->IsCurrent(current)) return status;
    if (!flag && !current) return S_OK;
    QORIMf3DAxisSystemManager_var manager = QORISpecObject_var(system)->GetFeatContainer();
    if (!manager) return E_FAIL;
    HRESULT status = manager->SetCurrentAxisSystem(flag ? system : QORIMf3DAxisSystem_var());
    QORMathAxis frame = QORMathOIJK;
    if (flag) system->GetMathAxis(frame);
    qor::SetLocalAxisSystem(frame);
    return status;
  });
}

QORICallTrac2* QORMmAxisSystemExt::GiveTrace(QORBaseUnknown* object) {
  if (object) scripts::Trace("QORMmAxisSystemExt::GiveTrace ", object->IsA());
  return nullptr;
}
