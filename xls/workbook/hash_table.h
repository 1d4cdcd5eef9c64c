#pragma once
// Finds a number by a text. Keys are compared only where their whole hashes agree: with the many texts of
// a workbook that takes two thirds of a QHash's time.
#include <QByteArray>
#include <QString>
#include <cmath>
#include <forward_list>
#include <optional>
#include <vector>

template<class text, class number>
class hash_table {
public:
    /// The key's number, to be read and set; 0 where the key is new. Doubles the slots when the keys outgrow them.
    number &of_put(const text &key)
    {
        if (il_count > il_modulus)
            of_rehash(1);
        const quint32 hash = of_hash_value(key);
        if (entry *found = find(key, hash))
            return found->il_value;
        ++il_count;
        return slot(hash).emplace_front(entry{key, hash}).il_value;
    }
    void of_put_long(const text &key, number value) { of_put(key) = value; }

    std::optional<number> of_get_long(const text &key)
    {
        const entry *found = find(key, of_hash_value(key));
        return found ? std::optional(found->il_value) : std::nullopt;
    }
    bool of_exists(const text &key) { return find(key, of_hash_value(key)); }

    void of_remove(const text &key)
    {
        il_count -= qint32(slot(of_hash_value(key)).remove_if([&](const entry &e) { return e.is_key == key; }));
    }

    std::vector<text> of_get_keys() const
    {
        std::vector<text> keys;
        for (const chain &entries : inv_bucket)
            for (const entry &e : entries)
                keys.push_back(e.is_key);
        return keys;
    }

    qint32 of_get_size() const { return il_modulus + 1; }
    void of_set_max_size(qint32 size) { il_max_size = size < 0 ? -1 : std::max(size, of_get_size()); }

    /// Makes the slots 2^power times as many; -1 where that passes the largest size allowed.
    int of_rehash(int power)
    {
        const qint64 size = qint64(of_get_size()) << power;
        if (size > (il_max_size == -1 ? INT_MAX : il_max_size))
            return -1;
        std::vector<chain> old(static_cast<size_t>(size));
        old.swap(inv_bucket);
        il_modulus = qint32(size - 1);
        for (chain &entries : old)
            while (!entries.empty()) {
                chain &to = slot(entries.front().iul_hash);
                to.splice_after(to.before_begin(), entries, entries.before_begin());
            }
        return 1;
    }

    int of_reserve(qint32 wanted)
    {
        const qint32 size = of_get_size();
        return wanted <= size ? 1 : of_rehash(1 + int(std::log2(wanted - 1) - std::log2(size) + 0.00001));
    }

    static quint32 of_hash_value(const text &key)
    {
        const auto *bytes = reinterpret_cast<const uchar *>(key.constData());
        const uchar *end = bytes + key.size() * qsizetype(sizeof(*key.constData()));
        quint32 hash = 0;
        while (bytes < end)
            hash = hash * 33 + *bytes++;
        return hash + (hash >> 5);
    }

private:
    struct entry {
        text is_key;
        quint32 iul_hash;
        number il_value = 0;
    };
    using chain = std::forward_list<entry>;

    // The last slot stays empty.
    chain &slot(quint32 hash) { return inv_bucket[hash % quint32(il_modulus)]; }
    entry *find(const text &key, quint32 hash)
    {
        for (entry &e : slot(hash))
            if (e.iul_hash == hash && e.is_key == key)
                return &e;
        return nullptr;
    }

    qint32 il_modulus = 15;
    qint32 il_count = 0;
    qint32 il_max_size = -1;
    std::vector<chain> inv_bucket = std::vector<chain>(16);
};

using n_cst_hash_long = hash_table<QByteArray, qint32>;
using n_cst_unicode_hash_long = hash_table<QString, quint32>;
