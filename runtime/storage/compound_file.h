#pragma once
// The container of Excel 97-2003 files: a small file system in a file.
#include <QByteArrayList>
#include <QIODevice>

/// Writes a compound file that holds one stream, its bytes given in chunks. False when not all was taken.
bool write_compound_file(QIODevice &file, const QString &stream, const QByteArrayList &chunks);
