#pragma once
// Files of representations: a form of our own, which keeps bags with their places, faces, lines, points and colours,
// and VRML, in which everything lies side by side.

class QOR3DBagRep;
class QORColormap;
class QORRep;
class QORUnicodeString;
class QORViewer;

// New for the caller; null when the file cannot be read.
QORRep* QORReadFgr(const char* path, int = 7);
QORRep* QORReadVrml(const char* path);
// 0: done.
int QORWriteFgr(QOR3DBagRep* bag, const char* path, int = 0, QORColormap* = nullptr, int = 0);
int QORWriteVrml(QORRep** reps, int count, QORViewer* viewer, const QORUnicodeString& path, int = 1);
