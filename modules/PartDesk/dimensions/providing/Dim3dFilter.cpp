#include "PartDesk/dimensions/providing/Dim3dFilter.h"

#include "PartDesk/dimensions/drawing/QORCstDimRep.h"
#include "PartDesk/dimensions/placing/QORCstDimType.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/constraint_codes.h"
#include "PartPrefs/settings/QORVisuCstSettings.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"
#include "products/QORIProduct.h"

QOR_REGISTER(Dim3dFilter, Implementation, "RidadudovaZavuzazUI")
QOR_ANSWERS(Dim3dFilter, QORIDimFilter)

Dim3dFilter* qor::GetDimFilter() {
  static auto* filter = new Dim3dFilter;
  return filter;
}

// --- What lasts ---

// Bits 0 and 1 hold the mode, 2 and 3 the status, the flags their own; the last tells the rest from a missing setting.
static constexpr char FilterKey[] = "Dim3dFilterStatus";
static constexpr int AllFilterFlags = Dim3dFilter::OnlyOfRoot | Dim3dFilter::HidesMeasured | Dim3dFilter::HidesDriving,
                     IsStored = 0x1000;

static QORSettingRepository* FilterRepository() { return QORVisuCstSettings::GetVisuCstSettings()->GetRepository(); }

Dim3dFilter::Dim3dFilter() {
  int stored = 0;
  FilterRepository()->ReadSetting(FilterKey, &stored);
  if (stored) {
    mode = stored & 3;
    status = stored >> 2 & 3;
    flags = stored & AllFilterFlags;
  }
  if (QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout())
    AddCallback(this, layout, QORFrmEditor::EDITOR_ACTIVATED, &Dim3dFilter::OnEditor);
  WatchEditor();
  FollowProduct();
}

void Dim3dFilter::Store() const {
  int stored = mode | status << 2 | IsStored | flags;
  FilterRepository()->WriteSetting(FilterKey, &stored);
  FilterRepository()->SaveRepository();
}

void Dim3dFilter::SetFilterMode(int newMode) {
  mode = newMode;
  Store();
}

void Dim3dFilter::SetStatusFilter(int newStatus) {
  status = newStatus;
  Store();
}

void Dim3dFilter::SetFilterFlags(int newFlags) {
  flags = newFlags;
  FollowProduct();
}

// --- What people work in ---

void Dim3dFilter::SetRoot(const QORBaseUnknown_var& newRoot) {
  root = newRoot;
  container = newRoot;
}

void Dim3dFilter::WatchEditor() {
  constexpr auto& event = QORFrmEditor::UIACTIVEOBJECT_CHANGECOMPLETED;
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (editor && !IsSubscribed(qor::Unknown(this), editor, event))
    AddCallback(this, editor, event, &Dim3dFilter::OnActiveObject);
}

// True when the root is another one now.
bool Dim3dFilter::FollowProduct() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!(flags & OnlyOfRoot) || !editor) return false;
  QORPathElement path(editor->GetUIActiveObject());
  path.InitToTopElement();
  QORIProduct_var product;
  for (QORBaseUnknown* next = path.NextChildElement(); next && !product; next = path.NextChildElement()) product = next;
  QORBaseUnknown_var found = product ? product->ReferenceOf() : nullptr;
  if (found == root) return false;
  SetRoot(found);
  return true;
}

void Dim3dFilter::OnEditor(const char*, void*, QORNotification*, void*, long) {
  WatchEditor();
  if (FollowProduct()) Refresh();
}

void Dim3dFilter::OnActiveObject(const char*, void*, QORNotification*, void*, long) {
  if (FollowProduct()) Refresh();
}

// --- What it shows ---

void Dim3dFilter::Refresh() { QORCstDimRep::TouchAll(); }

// Parts are edited alone, so the constraints of a part show under any product; those between products do not.
bool Dim3dFilter::IsUnderRoot(const QORIDimCst_var& dimension) const { return qor::IsWithin(dimension, root); }

bool Dim3dFilter::IsShown(const QORIDimCst_var& dimension) {
  QORCstDimCache cache(dimension);
  if (cache.GetStatus() == CstStatus_False_Broken || mode == None) return false;
  if (mode == All) return true;
  if (cache.GetType()->IsTypeFiltered()) return false;
  QORUnicodeString kind = dimension->GetCstMode();
  if (flags & HidesMeasured && kind == QORCstVal_Mode_Measured) return false;
  if (flags & HidesDriving && kind == QORCstVal_Mode_Constrained) return false;
  if (flags & OnlyOfRoot) {
    QORISpecObject_var feature = dimension;
    if (container) {
      if (!feature || !(feature->GetFeatContainer() == container)) return false;
    } else if (root) {
      if (!dimension->GetImpl()->IsAKindOf("ConstraintASM")) return true;
      if (!IsUnderRoot(dimension)) return false;
    }
  }
  if (status == OnlySatisfied) return cache.GetStatus() == CstStatus_True;
  if (status == OnlyUnsatisfied) return cache.GetStatus() == CstStatus_False;
  return true;
}
