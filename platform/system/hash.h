#pragma once
// Tables of plain pointers, found by a key and walked in the order of their insertion, which repeats from run to run.
#include <cstdint>
#include <functional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

class QORHashTable {
 public:
  using Hash = std::function<std::uintptr_t(void*)>;
  using Compare = std::function<std::intptr_t(void*, void*)>;  // 0: the same
  // Without functions an element is its address.
  explicit QORHashTable(int size = 0);
  QORHashTable(Hash, Compare, int size = 0);

  int Size() const { return int(items.size()); }

  void* operator[](int position) const { return items[position - 1].second; }

  void* Get(int position) const { return operator[](position); }

  int Insert(void* element);          // 0 when an equal one is there already, which stays
  void* Locate(void* element) const;  // the equal element of the table, else null
  void* Remove(void* element);        // the one removed, else null
  void RemoveAll();

 private:
  struct Entry {
    unsigned long serial;
    void* element;
  };

  using Entries = std::unordered_multimap<std::uintptr_t, Entry>;
  Entries::const_iterator Find(void* element) const;

  Hash hash;
  Compare compare;
  Entries entries;
  std::vector<std::pair<unsigned long, void*>> items;  // by serial
  unsigned long last = 0;
};

// Pointers by name.
class QORHashDico {
 public:
  explicit QORHashDico(int size = 0);

  ~QORHashDico() { RemoveAll(); }

  QORHashDico(const QORHashDico&) = delete;
  QORHashDico& operator=(const QORHashDico&) = delete;

  int Size() const { return names.Size(); }

  void* operator[](int position) const { return At(position)->second; }

  const char* GetName(int position) const { return At(position)->first.c_str(); }

  int Insert(const char* name, void* element);  // 0 when the name is taken; its element stays
  void* Locate(const char* name) const;
  void* Remove(const char* name);
  void RemoveAll();

 private:
  using Named = std::pair<std::string, void*>;

  Named* At(int position) const { return static_cast<Named*>(names[position]); }

  QORHashTable names;
};
