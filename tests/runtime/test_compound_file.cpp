#include "runtime/storage/compound_file.h"
#include "support/xls_reader.h"
#include <QCryptographicHash>
#include <QFile>
#include <QTemporaryDir>

// Sizes around each border of the format: small streams, the first sector, lists of the allocation table.
TEST(compound_file, holds_streams_of_any_size)
{
    const QTemporaryDir folder;
    QJsonObject written;
    for (int size : {0, 1, 64, 65, 4095, 4096, 4097, 65000, 7'081'984, 7'082'000, 7'200'000, 15'500'000}) {
        QByteArray bytes(size, '\0');
        for (int i = 0; i < size; ++i)
            bytes[i] = char(i * 7 + i / 512);
        QFile file(folder.filePath(QString::number(size)));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        EXPECT_TRUE(write_compound_file(file, "Workbook", {bytes.left(size / 3), bytes.mid(size / 3)}));
        written[QString::number(size)] = QString(QCryptographicHash::hash(bytes, QCryptographicHash::Md5).toHex());
    }
    const QJsonObject read = run_python(R"(
import hashlib, json, os, sys
from xlrd.compdoc import CompDoc
read = {}
for name in os.listdir(sys.argv[1]):
    with open(os.path.join(sys.argv[1], name), 'rb') as file:
        stream = CompDoc(file.read(), logfile=sys.stderr).get_named_stream('Workbook')
    read[name] = hashlib.md5(stream).hexdigest()
json.dump(read, sys.stdout)
)",
                                        folder.path());
    EXPECT_EQ(read, written) << QJsonDocument(read).toJson().constData();
}
