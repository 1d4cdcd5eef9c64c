/*
 * Builds one collator at the first call and shares it afterwards.
 */
#include "runtime/value/collation.h"

const QCollator &pinyin()
{
    static const QCollator collator(QLocale(QLocale::Chinese, QLocale::China));
    return collator;
}
