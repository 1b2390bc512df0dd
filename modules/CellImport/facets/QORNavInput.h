#pragma once
// Reads the words and numbers of text files, from a file or from memory. Every operation answers 0 when it finds
// something else, and then leaves the source where it was, but for a number that breaks off.
#include <cstdio>
#include <string>

class QORNavCommonInput {
 public:
  virtual ~QORNavCommonInput() = default;
  virtual int Get(char& ch) = 0;  // 0 at the end, which the character 0xFF stands for
  virtual void PutBack(const char* text) = 0;
  virtual void PutBack(char ch) = 0;
  virtual int IsEof() const = 0;

  int SkipWhiteSpace();
  int SkipLine();                // 0 when nothing follows the line
  std::string ReadRestOfLine();  // without its end

  int Read(char& ch);
  int ReadToken(char ch);
  int ReadToken(const char* keyword);        // a word that begins with it is enough
  int ReadTokenUpCase(const char* keyword);  // in capitals or not

  // A word, or what stands in double quotes. The text lives until the next one is read.
  int Read(const char*& text);
  // All up to the first of the keywords.
  int Read(int count, const char* const keywords[], const char*& text, int& index);

  int Read(int& number);
  int Read(unsigned int& number);
  int Read(double& number);

  int GetCurrentLineNumber() const { return line; }

 protected:
  void StartLines() { line = 1; }

  int _readChar(std::string& out, char expected);
  int _readDigits(std::string& out);
  int _readHexDigits(std::string& out);
  int _readUnsignedIntegerString(std::string& out);
  int _readInteger(long& number);
  int _readUnsignedInteger(unsigned long& number);
  int _readReal(double& number);

 private:
  int Match(const char* keyword, int (*change)(int));
  int Collect(std::string& out, int (*belongs)(int));

  int line = 1;
  std::string word;
};

// The stream stays the caller's.
class QORNavFileInput : public QORNavCommonInput {
 public:
  void SetFileDescriptor(FILE* given);

  FILE* GetCurFileDescriptor() const { return stream; }

  int Get(char& ch) override;
  void PutBack(const char* text) override;
  void PutBack(char ch) override;

  int IsEof() const override { return pushed.empty() && unread.empty() && std::feof(stream); }

 private:
  FILE* stream = stdin;
  std::string pushed, unread;  // a text, then characters of the stream: both are read next, from their ends
};

// The text stays the caller's.
class QORNavStringInput : public QORNavCommonInput {
 public:
  explicit QORNavStringInput(const char* text, int length = 0) { SetInputString(text, length); }

  void SetInputString(const char* given, int size = 0);  // 0: up to its zero byte

  const char* GetInputString() const { return text; }

  int GetInputStringLength() const { return length; }

  int Get(char& ch) override;
  void PutBack(const char* text) override;
  void PutBack(char ch) override;

  int IsEof() const override { return position >= length; }

 private:
  const char* text = "";
  int length = 0, position = 0;
};
