#include "neighbours/commands/find_parameter.h"

#include "PartKernel/interfaces/QORICst.h"
#include "knowledge/QORIParmPublisher.h"

QORICkeParm_var neighbours::FindParameter(const QORISpecObject_var& owner, const std::string& name) {
  if (QORICst_var constraint = owner)
    for (const QORICkeParm_var value : constraint->GetValues())
      if (value->Name() == name.c_str()) return value;
  if (QORISpecAttribute_var attribute = owner->GetAttribute(name.c_str())) return attribute->GetSpecObject();
  QORISpecAttribute_var ofUser = owner->GetAttribute("UserParameters");
  QORListValQORISpecObject_var parameters;
  if (QORIParmPublisher_var set = ofUser ? ofUser->GetSpecObject() : nullptr)
    set->GetDirectChildren(QORICkeParm::ClassName(), parameters);
  for (const QORICkeParm_var parameter : parameters)
    if (parameter->Name() == name.c_str()) return parameter;
  return nullptr;
}
