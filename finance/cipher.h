#pragma once
#include <QByteArray>
#include <QString>

/// Scrambles a text's GBK bytes under a key; no protection for secrets. A null key gives "".
QByteArray f_encrypt(const QString &text, const QString &key);
QString f_decrypt(const QByteArray &scrambled, const QString &key);
