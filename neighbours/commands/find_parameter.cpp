#include "neighbours/commands/find_parameter.h"

#include "PartKernel/interfaces/QORICst.h"

QORICkeParm_var neighbours::FindParameter(const QORISpecObject_var& owner, const std::string& name) {
  if (QORICst_var constraint = owner)
    for (const QORICkeParm_var value : constraint->GetValues())
      if (value->Name() == name.c_str()) return value;
  QORISpecAttribute_var attribute = owner->GetAttribute(name.c_str());
  return attribute ? attribute->GetSpecObject() : nullptr;
}
