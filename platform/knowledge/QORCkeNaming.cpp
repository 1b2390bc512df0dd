#include "knowledge/QORCkeNaming.h"

#include "features/QORIProperty.h"
#include "knowledge/literals.h"

QOR_REGISTER(QORCkeNaming, DataExtension, "KnowledgeItf")
QOR_REGISTER(QORCkeFeature, DataExtension, "KnowledgeItf")

static QORISpecObject_var Feature(QORBaseUnknown* extended) { return extended; }

QORUnicodeString QORCkeNaming::Name() { return Feature(GetImpl())->GetName(); }

void QORCkeNaming::Rename(const QORUnicodeString& name) { Feature(GetImpl())->SetName(name); }

QORUnicodeString QORCkeNaming::Show() { return Feature(GetImpl())->GetDisplayName(); }

QORICkeType_var QORCkeNaming::Type() {
  QORICkeFeature_var feature = GetImpl();
  return !feature ? QORICkeType_var() : feature->GetType();
}

QORUnicodeString QORCkeNaming::Comment() {
  return QORIProperty_var(GetImpl())->get_property_value("CkeComment").GetText();
}

void QORCkeNaming::SetComment(const QORUnicodeString& comment) {
  QORIProperty_var(GetImpl())->define_property("CkeComment", comment);
}

int QORCkeNaming::UserAccess() {
  QORIProperty_var properties = GetImpl();
  return properties->is_property_defined("CkeUserAccess") ? properties->get_property_value("CkeUserAccess").GetShort()
                                                          : 4;
}

void QORCkeNaming::SetUserAccess(int level) {
  QORIProperty_var(GetImpl())->define_property("CkeUserAccess", short(level));
}

QORICkeType_var QORCkeFeature::GetType() { return nullptr; }

QORICkeParm_var QORCkeFeature::SelectedLiteral() { return nullptr; }

QORUnicodeString QORCkeFeature::GetVariableName() { return Feature(GetImpl())->GetName(); }

void QORCkeFeature::SetVariableName(const QORUnicodeString& name) { Feature(GetImpl())->SetName(name); }

QORUnicodeString QORCkeFeature::Pathname() { return cke::PathBelow(GetImpl(), nullptr); }

QORUnicodeString QORCkeFeature::Function() { return ""; }
