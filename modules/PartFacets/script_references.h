#pragma once
// Helpers of all scripting objects: elements by index or name, references to features and back, and the scripting
// object that stands for a feature. They clear their output first and report failure only by their result.
#include "scripting/variant.h"
#include "system/lists.h"
#include "system/traces.h"

QOR_DECLARE(QORISpecObject)
QOR_DECLARE(ZALVOPart)
QOR_DECLARE(ZALVOReference)
class ZALVOBase;

extern QORTrace& QORMmItfTrace;

// Position of the element that the index picks: an integer counts from 1, a text is a name or an alias. Otherwise -1
// and E_INVALIDARG or E_FAIL.
HRESULT GetSpecObjectByVariantIndex(const QORListValQORISpecObject_var* list, VARIANT index, long& position);
HRESULT GetSpecObjectByVariantIndex(const QORListValQORBaseUnknown_var* list, VARIANT index, long& position);

// References carry one reference for the caller. The part's scripting object makes them.
HRESULT GetReferenceFromSpec(const QORISpecObject_var& feature, ZALVOReference*& reference);
HRESULT GetReferenceFromObject(const QORBaseUnknown_var& object, ZALVOReference*& reference);
HRESULT GetNullReference(const ZALVOPart_var& part, ZALVOReference*& reference);
HRESULT GetSpecFromReference(ZALVOReference* reference, QORISpecObject_var& feature);
HRESULT GetObjectFromReference(ZALVOReference* reference, QORBaseUnknown_var& object);

HRESULT GetZALVOBaseAccessFromSpec(const QORISpecObject_var& feature, ZALVOBase** object);
HRESULT GetZALVOBaseAccessFromSpec(const QORISpecObject_var& feature, QORBaseDispatch** object);
