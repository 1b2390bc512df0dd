// Values are kept as texts, one line a key; numbers are written so that they read back exactly, in any locale.
#include "system/settings.h"

#include <cstdio>
#include <fstream>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "system/environment.h"
#include "system/files.h"
#include "system/numbers.h"
#include "system/places.h"
#include "system/whole_files.h"

QOR_REGISTER(QORSettingRepository, Implementation, "SysKernel")

using Values = std::map<std::string, std::vector<std::string>>;

struct qor::SettingValues {
  std::string file;
  Values now, saved;  // saved: what Rollback comes back to
  std::set<std::string> locked, savedLocked, lockedByAdministrator;
};

// Tabulators separate values, so they and line ends are escaped inside one.
static std::string Escape(const std::string& text) {
  std::string out;
  for (char c : text) {
    const char* escaped = c == '\\' ? "\\\\" : c == '\t' ? "\\t" : c == '\n' ? "\\n" : c == '\r' ? "\\r" : nullptr;
    if (escaped)
      out += escaped;
    else
      out += c;
  }
  return out;
}

// Reads one escaped field and stops behind the tabulator that ends it.
static std::string Field(const std::string& line, size_t& at) {
  std::string out;
  for (; at < line.size() && line[at] != '\t'; ++at) {
    char c = line[at];
    if (c == '\\' && at + 1 < line.size()) {
      c = line[++at];
      c = c == 't' ? '\t' : c == 'n' ? '\n' : c == 'r' ? '\r' : c;
    }
    out += c;
  }
  ++at;
  return out;
}

// A line is "key<tab>value<tab>value…"; the empty key lists the locked ones.
static void Read(const std::string& path, Values& values, std::set<std::string>& locked) {
  std::ifstream file(path);
  for (std::string line; std::getline(file, line);) {
    size_t at = 0;
    std::string key = Field(line, at);
    std::vector<std::string> fields;
    while (at <= line.size()) fields.push_back(Field(line, at));
    if (key.empty())
      locked.insert(fields.begin(), fields.end());
    else
      values[key] = fields;
  }
}

static std::string Name(const std::string& repository) {  // a repository never names a file elsewhere
  std::string name = repository;
  for (char& c : name)
    if (c == '/' || c == '\\') c = '_';
  return "/" + name + ".txt";
}

// The administrator's values: the folder in "QORAdminPath" holds files as users have them.
static void ReadAdministrator(const std::string& file, Values& values, std::set<std::string>& locked) {
  if (const char* folder = QORGetEnv("QORAdminPath")) Read(folder + file, values, locked);
}

static qor::SettingValues* Shared(const std::string& name) {
  static auto* all = new std::map<std::string, qor::SettingValues*>;
  auto& values = (*all)[name];
  if (!values) {
    values = new qor::SettingValues{Name(name), {}, {}, {}, {}, {}};
    ReadAdministrator(values->file, values->now, values->lockedByAdministrator);
    Values own;
    Read(qor::UserFolder("settings") + values->file, own, values->locked);
    for (auto& [key, value] : own)
      if (!values->lockedByAdministrator.count(key)) values->now[key] = value;
    values->saved = values->now;
    values->savedLocked = values->locked;
  }
  return values;
}

QORSettingRepository::QORSettingRepository(const char* name) : shared(Shared(name ? name : "")) {}

QORSettingRepository* QORSettingRepository::GetRepository(const char* name) {
  static auto* all = new std::map<std::string, QORSettingRepository*>;
  auto& repository = (*all)[name ? name : ""];
  if (!repository) repository = new QORSettingRepository(name);
  return repository;
}

template <class Number>
static bool Parse(const std::string& text, Number& value) {
  return qor::ReadNumber(text, value);
}

// The same 32 bits are read as int and as unsigned int.
static bool Parse(const std::string& text, int& value) {
  long long wide = 0;
  if (!Parse(text, wide)) return false;
  value = int(wide);
  return true;
}

static bool Parse(const std::string& text, unsigned int& value) { return Parse(text, reinterpret_cast<int&>(value)); }

static bool Parse(const std::string& text, QORUnicodeString& value) {
  value = text;
  return true;
}

static bool Parse(const std::string& text, QORString& value) {
  value = text;
  return true;
}

template <class Number>
static std::string Text(Number value) {
  return qor::WriteNumber(value);
}

static std::string Text(const QORUnicodeString& value) { return value.ToUtf8(); }

static std::string Text(const QORString& value) { return value.Characters(); }

template <class Value>
static int ReadValues(const Values& from, const char* key, Value* values, int count) {
  auto found = from.find(key);
  if (found == from.end()) return 0;
  std::vector<Value> read;
  for (const std::string& text : found->second) {
    Value value{};
    if (int(read.size()) == count || !Parse(text, value)) break;
    read.push_back(value);
  }
  std::copy(read.begin(), read.end(), values);
  return int(read.size());
}

template <class Value>
static int WriteValues(qor::SettingValues& to, const char* key, const Value* values, int count) {
  if (to.locked.count(key) || to.lockedByAdministrator.count(key)) return 0;
  std::vector<std::string> texts;
  for (int i = 0; i < count; ++i) texts.push_back(Text(values[i]));
  to.now[key] = texts;
  return 1;
}

#define QOR_SETTING(TYPE)                                                                  \
  int QORSettingRepository::ReadSetting(const char* key, TYPE* values, int count) const {  \
    return ReadValues(shared->now, key, values, count);                                    \
  }                                                                                        \
  int QORSettingRepository::WriteSetting(const char* key, const TYPE* values, int count) { \
    return WriteValues(*shared, key, values, count);                                       \
  }
QOR_SETTING(int)
QOR_SETTING(unsigned int)
QOR_SETTING(float)
QOR_SETTING(double)
QOR_SETTING(QORUnicodeString)
QOR_SETTING(QORString)

int QORSettingRepository::SaveRepository() {
  std::string lines;
  for (auto& [key, values] : shared->now) {
    lines += Escape(key);
    for (const std::string& value : values) lines += '\t' + Escape(value);
    lines += '\n';
  }
  for (const std::string& key : shared->locked) lines += '\t' + Escape(key) + '\n';
  std::string path = qor::UserFolder("settings") + shared->file;
  if (qor::ReadFile(path.c_str()) != lines && !qor::ReplaceFile(path, {lines})) return 0;  // most only start with it
  Commit();
  return 1;
}

void QORSettingRepository::Commit() {
  shared->saved = shared->now;
  shared->savedLocked = shared->locked;
}

void QORSettingRepository::Rollback() {
  shared->now = shared->saved;
  shared->locked = shared->savedLocked;
}

// What people have locked stays as they left it.
void QORSettingRepository::ResetToAdminValues() {
  Values locked = std::exchange(shared->now, {});
  std::erase_if(locked, [&](const auto& value) { return !shared->locked.count(value.first); });
  shared->lockedByAdministrator.clear();
  ReadAdministrator(shared->file, shared->now, shared->lockedByAdministrator);
  for (auto& [key, value] : locked)
    if (!shared->lockedByAdministrator.count(key)) shared->now[key] = value;
}

int QORSettingRepository::GetLock(const char* key, char* state) const {
  *state = shared->locked.count(key) || shared->lockedByAdministrator.count(key);
  return 1;
}

int QORSettingRepository::Lock(const char* key) {
  shared->locked.insert(key);
  return 1;
}

int QORSettingRepository::Unlock(const char* key) {
  shared->locked.erase(key);
  return !shared->lockedByAdministrator.count(key);
}

static int Flag(const QORSettingRepository& settings, const char* key, int value) {
  settings.ReadSetting(key, &value);
  return value;
}

QORMMUpdateSettings::QORMMUpdateSettings() : QORSettingRepository("UpdateSettings") {}

QORMMUpdateSettings* QORMMUpdateSettings::GetUpdateSettings() {
  static auto* only = new QORMMUpdateSettings;
  return only;
}

int QORMMUpdateSettings::GetAutomaticUpdate() const { return Flag(*this, "AutomaticUpdate", 1); }

int QORMMUpdateSettings::GetProcessUpdate() const { return Flag(*this, "ProcessUpdate", 0); }

void QORMMUpdateSettings::SetAutomaticUpdate(int on) { WriteSetting("AutomaticUpdate", &on); }
