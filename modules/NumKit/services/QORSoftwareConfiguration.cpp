#include "NumKit/services/QORSoftwareConfiguration.h"

#include <algorithm>
#include <iostream>
#include <map>

static std::map<GUID, const QORSoftwareModification*>& Modifications() {
  static std::map<GUID, const QORSoftwareModification*> modifications;
  return modifications;
}

QORSoftwareModification::QORSoftwareModification(const GUID& identifier, short currentLevel)
    : identifier(identifier), currentLevel(currentLevel) {
  if (!Modifications().emplace(identifier, this).second)
    std::cout << " QORSoftwareModification Constructor : INVALID MODIFICATION ID" << std::endl;
}

const QORSoftwareModification* QORSoftwareModification::GetModification(const GUID& identifier) {
  auto at = Modifications().find(identifier);
  return at == Modifications().end() ? nullptr : at->second;
}

// --- Stored form: a mark of the byte order, then records of 20 bytes, the last two of them unused ---

static constexpr int recordSize = 20;
static constexpr char littleEndian = 'N';

template <class Number>
static Number Read(const char* bytes, bool little) {
  Number number = 0;
  for (size_t i = 0; i < sizeof(Number); ++i)
    number = Number(number | Number(static_cast<unsigned char>(bytes[i])) << 8 * (little ? i : sizeof(Number) - 1 - i));
  return number;
}

template <class Number>
static void Write(Number number, char* bytes) {
  for (size_t i = 0; i < sizeof(Number); ++i) bytes[i] = char(number >> 8 * i);
}

QORSoftwareConfiguration::QORSoftwareConfiguration(const char* data, int length, int) : current(false) {
  for (int i = 0, count = (length - 1) / recordSize; i < count; ++i) {
    const char* bytes = data + 1 + i * recordSize;
    bool little = *data == littleEndian;
    GUID id{Read<std::uint32_t>(bytes, little),
            Read<std::uint16_t>(bytes + 4, little),
            Read<std::uint16_t>(bytes + 6, little),
            {}};
    std::copy_n(bytes + 8, 8, id.d);
    records.push_back({id, short(Read<std::uint16_t>(bytes + 16, little))});
  }
}

void QORSoftwareConfiguration::Stream(char*& data, int& length, int) const {
  length = records.empty() ? 0 : 1 + recordSize * GetModificationNb();
  data = length ? new char[length]() : nullptr;
  if (!data) return;
  *data = littleEndian;
  char* bytes = data + 1;
  for (auto& [id, level] : records) {
    Write(id.a, bytes);
    Write(id.b, bytes + 4);
    Write(id.c, bytes + 6);
    std::copy_n(id.d, 8, bytes + 8);
    Write(std::uint16_t(level), bytes + 16);
    bytes += recordSize;
  }
}

// --- Levels ---

const QORSoftwareConfiguration::Record* QORSoftwareConfiguration::Find(const GUID& identifier) const {
  auto at = std::ranges::find(records, identifier, &Record::identifier);
  return at == records.end() ? nullptr : &*at;
}

void QORSoftwareConfiguration::AddModification(const QORSoftwareModification& modification) {
  if (current && !Find(*modification.GetModificationId()))
    records.push_back({*modification.GetModificationId(), modification.GetCurrentLevel()});
}

short QORSoftwareConfiguration::GetModificationLevel(const QORSoftwareModification& modification) const {
  if (current) return modification.GetCurrentLevel();
  const Record* record = Find(*modification.GetModificationId());
  return record ? record->level : 0;
}

int QORSoftwareConfiguration::IsSupported() const {
  return std::ranges::all_of(records, [](const Record& record) {
    auto* known = QORSoftwareModification::GetModification(record.identifier);
    return known ? known->GetCurrentLevel() >= record.level : record.level == 0;
  });
}

static const QORSoftwareModification kernel("dde6260b-e55d-11d3-a787-0004ac5bfa4c"_id, 1);

const QORSoftwareModification* GetZRKSoftwareModification() { return &kernel; }

void QORZRKUpdateConfiguration(QORSoftwareConfiguration* configuration, char*) {
  configuration->AddModification(kernel);
}

short GetZRKLevel(QORSoftwareConfiguration* configuration, char*) {
  return configuration->GetModificationLevel(kernel);
}
