#include "platform/silentshares.h"
#include "platform/volumes.h"
#include "support/testsuite.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

#include <future>

class TestShares : public QObject
{
    Q_OBJECT

private slots:
    void linksLeadToShares();
    void silenceIsFoundOutOnce();
};

// Nothing exists below these mount points, so it can't have been touched.
void TestShares::linksLeadToShares()
{
    const QTemporaryDir folder;
    const QString root = QDir(folder.path()).canonicalPath();
    const QByteArray mounts = QByteArray("22 1 8:1 / / rw - ext4 /dev/sda1 rw\n"
                                         "23 22 0:50 / ROOT/nas rw - nfs4 nas:/photos rw\n"
                                         "24 22 0:51 / ROOT/gvfs rw - fuse.gvfsd-fuse gvfsd rw\n"
                                         "25 22 0:52 / ROOT/usb rw - autofs systemd-1 rw\n"
                                         "26 25 8:17 / ROOT/usb rw - fuseblk /dev/sdb1 rw\n"
                                         "27 22 0:53 / ROOT/kio rw - fuse.kio-fuse kio-fuse rw")
                                  .replace("ROOT", root.toUtf8());
    QVERIFY(QDir(root).mkpath("own/sub"));
    QVERIFY(QFile::link("../nas/2024", root + "/own/link"));
    QVERIFY(QFile::link(root + "/own/link", root + "/second"));
    QVERIFY(QFile::link("round", root + "/round"));
    const auto shareAt = [&](const QString &path) {
        return shareOf(root + path, mounts).remove(root);
    };
    QCOMPARE(shareAt("/nas"), "/nas");
    QCOMPARE(shareAt("/own/sub/../../nas/a/b.jpg"), "/nas");
    QCOMPARE(shareAt("/second/a.jpg"), "/nas");
    QCOMPARE(shareAt("/gvfs/smb-share:server=nas/a.jpg"), "/gvfs/smb-share:server=nas");
    QCOMPARE(shareAt("/kio/sftp/nas/a.jpg"), "/kio/sftp/nas");
    QCOMPARE(shareAt("/kio/smb/nas/photos/a.jpg"), "/kio/smb/nas/photos");
    for (const char *own : {"", "/own", "/own/missing/a.jpg", "/nas2", "/usb/a.jpg", "/round/a"})
        QCOMPARE(shareAt(own), "");
}

void TestShares::silenceIsFoundOutOnce()
{
    std::promise<void> back;
    std::atomic<int> questions = 0;
    const auto ask = [&questions, isBack = back.get_future().share()] {
        ++questions;
        isBack.wait();
    };
    QVERIFY(!isAnswering("/nas", ask));
    QVERIFY(!isAnswering("/nas", ask));
    QCOMPARE(questions, 1);
    QTRY_VERIFY(isAnswering("/other", [] {}));
    back.set_value();
    QTRY_VERIFY(isAnswering("/nas", ask));
    QTRY_VERIFY(isAnswering("/home", [] {}));
}

TEST_CLASS(TestShares)
#include "tst_shares.moc"
