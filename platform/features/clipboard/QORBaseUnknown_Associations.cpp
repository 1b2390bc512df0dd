#include "features/clipboard/QORBaseUnknown_Associations.h"

void QORBaseUnknown_Associations::AddAssociation(const QORBaseUnknown_var& source, const QORBaseUnknown_var& copy) {
  sources.Append(source);
  made.Append(copy);
  if (source) bySource.emplace(source->GetImpl(), Size());
  if (copy) byMade.emplace(copy->GetImpl(), Size());
}

static QORBaseUnknown_var Partner(const std::unordered_map<const QORBaseUnknown*, int>& positions,
                                  const QORListValQORBaseUnknown_var& partners, const QORBaseUnknown_var& object) {
  auto found = object ? positions.find(object->GetImpl()) : positions.end();
  return found != positions.end() ? partners[found->second] : QORBaseUnknown_var();
}

QORBaseUnknown_var QORBaseUnknown_Associations::IsAssociatedTo(const QORBaseUnknown_var& source) const {
  return Partner(bySource, made, source);
}

QORBaseUnknown_var QORBaseUnknown_Associations::WasAssociatedTo(const QORBaseUnknown_var& copy) const {
  return Partner(byMade, sources, copy);
}
