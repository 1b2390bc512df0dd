#include "PartKernel/clipboard/associations_dump.h"

#include "features/QORISpecObject.h"
#include "features/clipboard/QORBaseUnknown_Associations.h"

QOR_CCP_TRACE(associationsTrace);

static QORUnicodeString Described(const QORISpecObject_var& feature, const char* role) {
  if (!feature) return TraceLines::Compose(role, "NULL_var");
  return TraceLines::Compose(role, feature->GetName(), " a pour nom complet : ", feature);
}

void DumpAssociations(const QORBaseUnknown_Associations& associations) {
  const std::string separator(80, '&');
  associationsTrace(separator.c_str());
  if (associations.Size()) associationsTrace("\n\t\tDUMP DES ASSOCIATIONS");
  for (int i = 1; i <= associations.Size(); ++i) {
    QORISpecObject_var source = associations.WasAssociatedTo(i), made = associations.IsAssociatedTo(i);
    associationsTrace(" Element de la table d association numero ", i);
    associationsTrace([&] { return Described(source, "\t\tfeature de depart : "); });
    associationsTrace([&] { return Described(made, "\t\tfeature associe : "); });
    if (bool(source) != bool(made))
      associationsTrace("                => Warning : Les features de depart et associe ne correspondent pas");
    associationsTrace("");
  }
  associationsTrace("\n\t\tFIN DE DUMP DES ASSOCIATIONS");
  associationsTrace(separator.c_str());
}
