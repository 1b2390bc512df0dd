#pragma once
// A document: containers under the name of a file. Open documents belong to the session until they are removed.
// New: Create, then QORInit::Init. Stored: Create, QORIPersistent::Load, then QORInit::Init.
// Whoever keeps one that may close meanwhile holds a QORDocument_var: using that is an error then, never a crash.
#include "features/records/Document.h"
#include "system/lists.h"

QOR_DECLARE(QORDocument)

class QORDocument : public features::Document {
 public:
  using Super = QORBaseUnknown;
  static QORMetaClass* MetaObject();

  static const GUID& ClassId() { return MetaObject()->id; }

  static const char* ClassName() { return "QORDocument"; }

  static QORBaseUnknown* CreateItself();
  static constexpr bool CreatedByName = false;

  // An empty document. The type is a late type, such as "QORPart"; when none is given, it is the suffix of the name.
  static QORDocument* Create(const QORUnicodeString& storageName, const QORUnicodeString& type = {});
  static QORDocument* FindOpen(const std::string& place);  // by GetPlace, null when it is not open
  // The document in which an object lies, a document itself included; null when there is none.
  static QORDocument* Of(const QORBaseUnknown_var& object);

  QORMetaClass* GetMetaObject() const override { return type; }

  int IsNull() const override { return closed; }

  const QORUnicodeString& GetStorageName() const { return storageName; }

  void SetStorageName(const QORUnicodeString& name);

  const std::string& GetPlace() const { return place; }  // the absolute path of its file

  std::string GetFolder() const;  // in which that lies

  // A file below this folder is named from there, so that both can move together; others keep their whole path.
  std::string NameFromHere(const std::string& file) const;

  // A document is called as its file; a new one has a name of its own until then.
  QORUnicodeString GetDisplayName() const { return storageName.IsEmpty() ? displayName : storageName; }

  void SetDisplayName(const QORUnicodeString& name) { displayName = name; }

  bool HasFile() const { return !fileHead.empty(); }  // it was read or saved

  int IsReadOnly() const;      // its file cannot be written
  int IsFileReplaced() const;  // it holds what was neither read nor saved here
  void AcceptFile();           // people agree that the next save replaces that
  bool IsFileGone() const;     // somebody has deleted it since

  bool IsForeign() const { return !foreignState.empty(); }  // the file of another program

  // Files of other programs are only looked at. Whoever reads one for this document notes it first; when it was
  // replaced since, all who show it see what it holds now.
  void NoteForeignFile();
  void FollowForeignFile();
  // What stands there is the same as when this one was read or saved.
  bool IsSameAs(const std::string& file) const;

  QORBaseUnknown_var GetCompoundContainer() const;
  // The container marked as root, as that interface: one reference for the caller; null when there is none.
  QORBaseUnknown* GetRootContainer(const char* interfaceName) const;

  void SetRootContainer(features::Container* container) { root = container; }

  // What a document shows, as an assembly its parts, is saved with it. Whoever knows that enters here what a document
  // shows itself; what these show in turn is found by asking again.
  using Documents = std::vector<features::Ref<QORDocument>>;
  static void EnterContents(Documents (*contents)(QORDocument& document));
  // What is in a document may be called as that is, without the ending. Whoever knows it enters here how it gets
  // another name: before that is written, and when a file is opened that was copied or renamed. False when nothing was
  // called so.
  using Naming = bool (*)(QORDocument& document, const QORUnicodeString& from, const QORUnicodeString& to);
  static void EnterNaming(Naming naming);
  Documents ListShown();                 // at any depth; each comes after those below it
  bool Shows(const QORDocument& other);  // at any depth
  // These, and new documents that links need: nobody would find them without a file. An assembly in which a part was
  // drawn is none of them. Nor is what only those show that are left, as their files stay as they are.
  Documents ListBelow(const Documents& left = {});
  int HasChanges();  // that a save would keep

  // The rules in file_rules.h tell what else is written. New documents get a file in the same folder. Those that are
  // left keep theirs as it is: people discarded their changes, or leave what somebody else wrote there.
  void Save(QORUnicodeString storageName, const Documents& left = {});
  void Load(QORUnicodeString storageName);
  void BeginWork();  // by whoever prepares it for work, which is done once, when its file has been read
  void Close();      // at once, or when the last lock is gone

  int IsLocked() const { return locks > 0; }

  static constexpr char Closing[] = "QORDocumentClosing";  // its event as long as all is there
  static constexpr char Closed[] = "QORDocumentClosed";    // and once it is not

  // A new container in the document or in one of its containers.
  features::Container& AddContainer(features::Container& parent, const QORUnicodeString& type,
                                    const QORUnicodeString& supertype);

 private:
  friend int QORLockDocument(QORDocument* document);
  friend int QORUnLockDocument(QORDocument* document);
  explicit QORDocument(QORMetaClass* type);
  static Naming naming;  // null where nobody knows any
  bool PassName(const QORUnicodeString& from, const QORUnicodeString& to);
  bool MustBeWritten() const;
  bool WasCopied() const;
  void WriteFile(const QORUnicodeString& name);
  void WriteWithNew(const QORUnicodeString& name, const std::string& beside, const Documents& left);
  void RefuseReplaced() const;
  void LeaveNewFile(const QORUnicodeString& formerName);
  void GiveUpFile();
  void LoseFile(const QORUnicodeString& name);
  // Its place, and what it looks for from there.
  struct Standing;
  using Moves = std::vector<std::pair<features::Ref<QORDocument>, Standing>>;
  Standing GetStanding() const;
  void StandAgain(const Standing& former);
  void StandAt(const QORUnicodeString& name);
  void MoveTo(const QORUnicodeString& name);
  Moves GoOnWithCopies(const std::string& formerFile);
  void Discard(const std::vector<features::Ref<features::Container>>& containers);
  void RememberFile();  // among the former ones
  std::string Write();
  void RequireReadable(const std::string& content) const;
  // Answers how the file was called when it was written; empty for older ones, which do not tell.
  std::string Read(const std::string& path, const std::string& content);

  QORMetaClass* const type;
  QORUnicodeString storageName, displayName;
  std::string place, fileHead;  // what the file began with when it was last read or written
  std::string foreignState;     // of a file of another program, when it was last read
  features::Ref<features::Container> root;
  int lastContainer = 0, locks = 0;
  bool closed = false, closeLater = false, atWork = false;
};

// A container of the document that is its root from now on.
QORBaseUnknown_var ZALVOCreateRootContainer(QORDocument* document, const QORUnicodeString& type,
                                            const char* interfaceName, const QORUnicodeString& supertype);
QORDocument* GetDocumentFromStorageName(const QORUnicodeString& storageName);  // null when it is not open

// A locked document does not close. Each answers the number of locks.
int QORLockDocument(QORDocument* document);
int QORUnLockDocument(QORDocument* document);
