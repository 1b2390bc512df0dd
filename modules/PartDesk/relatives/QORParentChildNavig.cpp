#include "PartDesk/relatives/QORParentChildNavig.h"

#include <filesystem>

#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "PartVerbs/interfaces/QORIIcon.h"
#include "PartVerbs/interfaces/QORIVisuGraph.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "knowledge/QORICkeParm.h"
#include "system/catalogs.h"

QOR_REGISTER(QORParentChildNavig, Implementation, "RidadudovaZavuzazUI", "QORNull")
QOR_ANSWERS(QORParentChildNavig, QORINavigateObject)
QOR_ANSWERS(QORParentChildNavig, QORINavigateObjectParentChildren)

// ---- label

static QORUnicodeString GraphText(const char* key) { return QORMsgCatalog::BuildMessage("QORParentChildGraph", key); }

static QORUnicodeString FileOf(const QORBaseUnknown_var& object) {
  QORDocument* document = QORDocument::Of(object);
  return document ? std::filesystem::path(document->GetStorageName().ToUtf8()).filename().string().c_str() : "";
}

static const char* NameOfKind(TCKind kind) {
  switch (kind) {
    case tk_integer:
      return "Integer";
    case tk_double:
      return "Double";
    case tk_boolean:
      return "Boolean";
    case tk_string:
      return "String";
    case tk_octet:
      return "Char";
    case tk_specobject:
      return "Spec";
    case tk_component:
      return "Component";
    case tk_list:
      return "List";
    default:
      return "";
  }
}

static QORListValQORUnicodeString DescribeAttribute(const QORISpecAttribute_var& attribute) {
  QORAttrInOut quality = attribute->GetQuality();
  const char* flow = quality == sp_IN ? "(Attr-In)" : quality == sp_OUT ? "(Attr-Out)" : "(Attr-Neutral)";
  QORUnicodeString kind = NameOfKind(attribute->GetType());
  TCKind elements = attribute->GetType() == tk_list ? attribute->GetElementType() : TCKind();
  if (elements == tk_specobject || elements == tk_component) kind = kind + " of " + NameOfKind(elements);
  return {QORUnicodeString(flow) + attribute->GetName(), kind,
          QORUnicodeString("owner: ") + qor::AliasOf(attribute->GetOwner())};
}

QORListValQORUnicodeString* QORParentChildNavig::GetIdentificators() {
  auto lines = std::make_unique<QORListValQORUnicodeString>();
  if (QORISpecObject_var feature = object) {
    QORINavigateObject_var own = QORICkeParm_var(object) ? object : QORBaseUnknown_var();
    if (std::unique_ptr<QORListValQORUnicodeString> label{own ? own->GetIdentificators() : nullptr})
      lines->Append(*label);
    else
      lines->Append(qor::AliasOf(object));
    if (otherDocument) lines->Append(GraphText("Document") + FileOf(object));
    if (context) lines->Append(GraphText("Context") + qor::AliasOf(context));
  }
  if (QORISpecAttribute_var attribute = object) *lines = DescribeAttribute(attribute);
  if (auto* document = dynamic_cast<QORDocument*>(object->GetImpl())) *lines = {document->GetStorageName()};
  if (!lines->Size()) lines->Append("toto");
  return lines.release();
}

// ---- look

void QORParentChildNavig::GetNodeIcon(QORUnicodeString& icon) {
  icon = "";
  if (QORIIcon_var drawn = object) drawn->GetIconName(icon);
}

void QORParentChildNavig::GetNodeMask(QORUnicodeString& mask) {
  mask = "";
  QORIVisuGraph_var look = QORMmuLevelManager::PARENTCHILDREN_MULTIDOC() ? object : QORBaseUnknown_var();
  if (!look) return;
  look->GetMaskName(mask);
  for (const char* known : {"I_MaskMMLOK", "I_MaskMMLKO", "I_MaskPublishedOK", "I_MaskPublishedKO"})
    if (mask == known) return;
  mask = "";
}

// ---- children

QORListValQORBaseUnknown_var* QORParentChildNavig::GetChildren() {
  auto* all = new QORListValQORBaseUnknown_var;
  if (children)
    for (QORBaseUnknown* child : *children) all->Append(child);
  return all;
}

int QORParentChildNavig::AddChild(const QORBaseUnknown_var& node) {
  if (!children) children = std::make_unique<QORListPtrQORBaseUnknown>();
  children->AppendOnce(node->GetImpl());
  return S_OK;
}

int QORParentChildNavig::RemoveChild(const QORBaseUnknown_var& node) {
  if (children) children->RemoveValue(node->GetImpl());
  return S_OK;
}
