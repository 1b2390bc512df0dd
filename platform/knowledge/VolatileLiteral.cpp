#include "knowledge/VolatileLiteral.h"

QOR_REGISTER(VolatileLiteral, Implementation, "KnowledgeItf")

VolatileLiteral::VolatileLiteral(const QORUnicodeString& name, const QORUnicodeString& type) : name(name) {
  for (int slot = 0; slot < int(cke::Slot::Count); ++slot) {
    TCKind kind = cke::RecordOf(cke::Slot(slot)).kind;
    if (kind == tk_double) state[slot] = 0.0;
    if (kind == tk_integer) state[slot] = 0L;
    if (kind == tk_string) state[slot] = QORUnicodeString();
    if (kind == tk_specobject) state[slot] = QORBaseUnknown_var();
  }
  Set(cke::Slot::Type, type);
  Set(cke::Slot::Access, 4L);
}
