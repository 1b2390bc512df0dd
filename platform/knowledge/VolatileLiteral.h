#pragma once
// A parameter without feature: it lives as long as its handles and is neither stored nor undone.
#include <array>

#include "knowledge/literals.h"

class VolatileLiteral : public qor::Object, public cke::Memory {
  QOR_CLASS(VolatileLiteral, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  VolatileLiteral(const QORUnicodeString& name, const QORUnicodeString& type);

  cke::Value Get(cke::Slot slot) override { return state[int(slot)]; }

  void Set(cke::Slot slot, const cke::Value& value) override { state[int(slot)] = value; }

  QORUnicodeString name;

 private:
  std::array<cke::Value, int(cke::Slot::Count)> state;
};
