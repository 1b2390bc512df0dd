#pragma once
// Counts how often addresses are met. Entries keep their order of insertion.
#include <vector>

class QORZRKCountHashTable {
 public:
  struct Entry {
    void* key;
    int count;
    int next;  // number of the next entry of the same bucket, -1 at the end
  };

  explicit QORZRKCountHashTable(int size = 0);

  int Insert(void* key, int count);  // 1: a new entry with that count; 0: one more of a known key
  Entry* Locate(void* key);          // null when absent, like all that follows
  void* Next(void* key);             // the key inserted after this one; after null the first
  void* Get(int index) const;        // from 0
  int* GetCount(int index);
  int* GetCount(void* key);
  Entry* SetCount(void* key, int count);

  int Size() const { return int(entries.size()); }

  int GetBucketCount() const { return int(buckets.size()); }

  void ReAllocate(int size);  // 0: three times as many buckets

  // The smallest number from m on that no small prime below it divides.
  static int UpToNiceModulo(int m);

 private:
  int& BucketOf(void* key);
  void Link(int entry);

  std::vector<int> buckets;  // number of the first entry, -1 when empty
  std::vector<Entry> entries;
};
