#pragma once
// Settings repositories: named sets of values by key. All repositories of one name share their values.
#include "system/component.h"
#include "system/text.h"

namespace qor {
struct SettingValues;
}

class QORSettingRepository : public qor::Object {
  QOR_CLASS(QORSettingRepository, QORBaseUnknown)
  explicit QORSettingRepository(const char* name);
  // The repository of this name, made on first use and kept.
  static QORSettingRepository* GetRepository(const char* name);

  // Answer the number of values read; a missing key, or values of another kind, leave the variable alone.
  int ReadSetting(const char* key, int* values, int count = 1) const;
  int ReadSetting(const char* key, unsigned int* values, int count = 1) const;
  int ReadSetting(const char* key, float* values, int count = 1) const;
  int ReadSetting(const char* key, double* values, int count = 1) const;
  int ReadSetting(const char* key, QORUnicodeString* values, int count = 1) const;
  int ReadSetting(const char* key, QORString* values, int count = 1) const;

  // Into memory only; answer 1 when written, 0 when the administrator has locked the key.
  int WriteSetting(const char* key, const int* values, int count = 1);
  int WriteSetting(const char* key, const unsigned int* values, int count = 1);
  int WriteSetting(const char* key, const float* values, int count = 1);
  int WriteSetting(const char* key, const double* values, int count = 1);
  int WriteSetting(const char* key, const QORUnicodeString* values, int count = 1);
  int WriteSetting(const char* key, const QORString* values, int count = 1);

  int SaveRepository();       // to the user's file; 1 when written
  void Commit();              // a new base for Rollback, without a file
  void Rollback();            // back to the last save or commit
  void ResetToAdminValues();  // the values of the administrator's file, but for keys that the user has locked

  // State of a key: 0 free, 1 locked.
  int GetLock(const char* key, char* state) const;
  int Lock(const char* key);
  int Unlock(const char* key);

 private:
  qor::SettingValues* shared;
};

// How the update commands behave.
class QORMMUpdateSettings : public QORSettingRepository {
 public:
  static QORMMUpdateSettings* GetUpdateSettings();
  int GetAutomaticUpdate() const;  // 1: every change updates the part at once
  int GetProcessUpdate() const;    // 1: an update goes on behind a feature that fails
  void SetAutomaticUpdate(int on);

 private:
  QORMMUpdateSettings();
};
