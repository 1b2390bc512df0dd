#include "NumKit/sorting/QORZRKCountHashTable.h"

#include <algorithm>
#include <cstdint>

int QORZRKCountHashTable::UpToNiceModulo(int m) {
  static constexpr int primes[] = {2, 3, 5, 7, 11, 13, 17, 19};
  auto divided = [&] {
    return std::any_of(std::begin(primes), std::end(primes), [&](int p) { return p < m && m % p == 0; });
  };
  while (divided()) ++m;
  return m;
}

// An insertion needs a bucket, whatever size was asked for.
QORZRKCountHashTable::QORZRKCountHashTable(int size) : buckets(std::max(1, UpToNiceModulo(size)), -1) {}

int& QORZRKCountHashTable::BucketOf(void* key) {
  return buckets[reinterpret_cast<std::uintptr_t>(key) / 4 % buckets.size()];
}

void QORZRKCountHashTable::Link(int entry) {
  int* end = &BucketOf(entries[entry].key);
  while (*end >= 0) end = &entries[*end].next;
  *end = entry;
}

QORZRKCountHashTable::Entry* QORZRKCountHashTable::Locate(void* key) {
  for (int at = BucketOf(key); at >= 0; at = entries[at].next)
    if (entries[at].key == key) return &entries[at];
  return nullptr;
}

int QORZRKCountHashTable::Insert(void* key, int count) {
  if (Entry* known = Locate(key)) {
    ++known->count;
    return 0;
  }
  if (entries.size() >= buckets.size()) ReAllocate(0);
  entries.push_back({key, count, -1});
  Link(Size() - 1);
  return 1;
}

void QORZRKCountHashTable::ReAllocate(int size) {
  buckets.assign(std::max(1, UpToNiceModulo(size > 0 ? size : 3 * GetBucketCount())), -1);
  for (Entry& entry : entries) entry.next = -1;
  for (int i = 0; i < Size(); ++i) Link(i);
}

void* QORZRKCountHashTable::Next(void* key) {
  if (!key) return Get(0);
  Entry* entry = Locate(key);
  return entry ? Get(int(entry - entries.data()) + 1) : nullptr;
}

void* QORZRKCountHashTable::Get(int index) const { return index >= 0 && index < Size() ? entries[index].key : nullptr; }

int* QORZRKCountHashTable::GetCount(int index) {
  return index >= 0 && index < Size() ? &entries[index].count : nullptr;
}

int* QORZRKCountHashTable::GetCount(void* key) {
  Entry* entry = Locate(key);
  return entry ? &entry->count : nullptr;
}

QORZRKCountHashTable::Entry* QORZRKCountHashTable::SetCount(void* key, int count) {
  Entry* entry = Locate(key);
  if (entry) entry->count = count;
  return entry;
}
