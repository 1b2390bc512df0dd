#pragma once
// What converters read before they begin. The path is the caller's to free.
void WriteProESettings(char*& path);
void WriteUGSettings(char*& path);
