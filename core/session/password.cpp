#include "core/session/password.h"

#include "runtime/database/transaction.h"
#include "runtime/value/format.h"
#include <sodium.h>

static constexpr char alphabet[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

QString nvo_encrypt::of_encode(const QString &text) const
{
    const QByteArray bytes = to_gbk(text);
    QString encoded;
    for (qsizetype at = 0; at < bytes.size(); at += 3) {
        const qsizetype taken = std::min(qsizetype(3), bytes.size() - at);
        quint32 group = 0;
        for (qsizetype each = 0; each < 3; ++each)
            group = group << 8 | (each < taken ? quint8(bytes[at + each]) : 0);
        for (qsizetype each = 0; each <= taken; ++each)
            if (const quint32 six = group >> (18 - 6 * each) & 63)
                encoded += alphabet[six];
        encoded += QString(3 - taken, '=');
    }
    return encoded;
}

std::optional<QString> nvo_encrypt::of_decode(const QString &text) const
{
    QString digits = text;
    while (digits.endsWith('='))
        digits.chop(1);
    const auto six = [&](qsizetype at) -> int {
        if (at >= digits.size())
            return 0;
        const char *found = strchr(alphabet, digits[at].toLatin1());
        return found && *found ? int(found - alphabet) : 0;
    };
    QByteArray bytes;
    const auto append = [&](int byte) {
        if (byte)
            bytes += char(byte);
    };
    for (QChar digit : digits)
        if (digit.unicode() > 127)
            return {};
    for (qsizetype at = 0; at < digits.size(); at += 4) {
        append(4 * six(at) + six(at + 1) / 16);
        append(six(at + 1) % 16 * 16 + six(at + 2) / 4);
        if (at + 4 <= digits.size())
            append(six(at + 2) % 4 * 64 + six(at + 3));
    }
    return from_gbk(bytes);
}

static QString hashed(const QString &typed)
{
    char text[crypto_pwhash_STRBYTES];
    const QByteArray bytes = typed.toUtf8();
    if (sodium_init() < 0
        || crypto_pwhash_str(text, bytes.constData(), size_t(bytes.size()), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                             crypto_pwhash_MEMLIMIT_INTERACTIVE)
               != 0)
        throw std::runtime_error("not enough memory to store a password");
    return text;
}

// One name may stand in several sets; an entry that has a password counts before one that has none.
static value stored_form(const QString &empname)
{
    return SQLCA.get("SELECT emppass FROM operators WHERE empname = ? ORDER BY emppass DESC LIMIT 1", empname);
}

bool check_password(const QString &empname, const QString &typed)
{
    const value stored = stored_form(empname);
    if (stored.is_null())
        return false;
    const QByteArray form = stored.text().toUtf8(), bytes = typed.toUtf8();
    if (form.startsWith('$'))
        return sodium_init() >= 0 && crypto_pwhash_str_verify(form, bytes.constData(), size_t(bytes.size())) == 0;
    if (stored.text() != (typed.isEmpty() ? QString() : nvo_encrypt().of_encode(typed)))
        return false;
    if (!typed.isEmpty())
        set_password(empname, typed);
    return true;
}

bool is_without_password(const QString &empname)
{
    return SQLCA.get("SELECT count(*) > 0 AND ifnull(max(emppass), '') = '' FROM operators WHERE empname = ?", empname)
        .integer();
}

void set_password(const QString &empname, const QString &typed)
{
    SQLCA.execute("UPDATE operators SET emppass = ? WHERE empname = ?", typed.isEmpty() ? QString() : hashed(typed),
                  empname);
}
