// What scripts can call on every object, collection, document and reference.
#include "scripting/ZALVOCollection.h"
#include "scripting/ZALVODocument.h"
#include "scripting/ZALVOGeometricElement.h"
#include "scripting/ZALVOReference.h"
#include "scripting/dispatch.h"

QOR_OPERATIONS(ZALVOBase, &I::get_Application, &I::get_Parent, &I::get_Name, &I::put_Name, &I::GetItem)
QOR_OPERATIONS(ZALVOCollection, &I::get_Application, &I::get_Parent, &I::GetItem, &I::get_Name, &I::get_Count,
               &I::get__NewEnum)
QOR_OPERATIONS(ZALVODocument, &I::get_FullName, &I::get_Path, &I::get_ReadOnly, &I::get_Saved,
               &I::get_SeeHiddenElements, &I::put_SeeHiddenElements, &I::get_Cameras, &I::get_Selection,
               &I::CreateReferenceFromName, &I::NewWindow, &I::Activate, &I::Save, &I::SaveAs, &I::ExportData,
               &I::Close, &I::GetWorkbench)
QOR_OPERATIONS(ZALVOGeometricElement)
QOR_OPERATIONS(ZALVOReference, &I::get_DisplayName, &I::ComposeWith)
