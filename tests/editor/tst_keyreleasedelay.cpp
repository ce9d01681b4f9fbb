#include "editor/keyreleasedelay.h"
#include "support/testsuite.h"

#include <QCoreApplication>
#include <QMouseEvent>
#include <QTest>
#include <QThread>

class TestKeyReleaseDelay : public QObject
{
    Q_OBJECT

private slots:
    void init() { m_releases = 0; }
    void heldKey();
    void pressBehindOtherWork();
    void nextInputComesAfterIt_data();
    void nextInputComesAfterIt();

private:
    void release(int key) { m_delay.start({QEvent::KeyRelease, key, Qt::NoModifier}); }
    void send(QEvent::Type type, int key)
    {
        QKeyEvent event(type, key, Qt::NoModifier);
        QCoreApplication::sendEvent(this, &event);
    }

    int m_releases = 0;
    KeyReleaseDelay m_delay{[this](QKeyEvent *) { ++m_releases; }};
};

void TestKeyReleaseDelay::heldKey()
{
    for (int i = 0; i < 3; ++i) {
        release(Qt::Key_Left);
        send(QEvent::ShortcutOverride, Qt::Key_Left);
        send(QEvent::KeyPress, Qt::Key_Left);
    }
    QTest::qWait(100);
    QCOMPARE(m_releases, 0);
    release(Qt::Key_Left);
    QTRY_COMPARE(m_releases, 1);
}

void TestKeyReleaseDelay::pressBehindOtherWork()
{
    release(Qt::Key_Left);
    QTimer::singleShot(60, this, [this] { send(QEvent::KeyPress, Qt::Key_Left); });
    QThread::msleep(100);
    QTest::qWait(100);
    QCOMPARE(m_releases, 0);
}

void TestKeyReleaseDelay::nextInputComesAfterIt_data()
{
    QTest::addColumn<QEvent::Type>("next");
    QTest::newRow("shortcut") << QEvent::ShortcutOverride;
    QTest::newRow("key") << QEvent::KeyPress;
    QTest::newRow("release of another key") << QEvent::KeyRelease;
    QTest::newRow("mouse") << QEvent::MouseButtonPress;
}

void TestKeyReleaseDelay::nextInputComesAfterIt()
{
    QFETCH(QEvent::Type, next);
    release(Qt::Key_Left);
    if (next == QEvent::MouseButtonPress) {
        QMouseEvent press(next, {}, {}, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        QCoreApplication::sendEvent(this, &press);
    } else {
        send(next, Qt::Key_Control);
    }
    QCOMPARE(m_releases, 1);
    QTest::qWait(100);
    QCOMPARE(m_releases, 1);
}

TEST_CLASS(TestKeyReleaseDelay)
#include "tst_keyreleasedelay.moc"
