#include "loggedlines.h"
#include "support/testsuite.h"
#include "utils/serialization.h"

#include <QCheckBox>
#include <QTest>

namespace {

class Check : public QCheckBox, public SerializableUiImpl
{
    Q_OBJECT
    Q_INTERFACES(SerializableUiImpl ISerializableInterface)

public:
    explicit Check(const char *id, QWidget *parent = nullptr) : QCheckBox(parent)
    {
        setProperty("GUID", id);
    }

    QByteArray serializeExclusive() override { return isChecked() ? "1" : "0"; }
    void deserializeExclusive(const QByteArray &data, bool, const QString &) override
    {
        setChecked(data == "1");
    }
    QWidget *formWidget() override { return this; }
};

} // namespace

class TestSerialization : public QObject
{
    Q_OBJECT

private slots:
    void bringsBackWholeForms();
    void damagedStateChangesNothing();
    void sharedKeysAreReported();
};

void TestSerialization::bringsBackWholeForms()
{
    Check form("form");
    QWidget group(&form);
    Check inner("inner", &group);
    Check left("left out", &group);
    left.markNotSerializable();
    form.setChecked(true);
    inner.setChecked(true);
    const QByteArray state = form.serialize();

    Check added("added later", &group);
    for (Check *check : {&form, &inner, &left, &added})
        check->setChecked(!check->isChecked());
    form.deserialize(state, false, {});
    QVERIFY(form.isChecked());
    QVERIFY(inner.isChecked());
    QVERIFY(left.isChecked());
    QVERIFY(added.isChecked());
}

void TestSerialization::damagedStateChangesNothing()
{
    Check form("form");
    const QByteArray state = form.serialize();
    form.setChecked(true);
    for (const QByteArray &damaged : {QByteArray(), state.chopped(1), QByteArray("\xff\xff\xff")}) {
        form.deserialize(damaged, false, {});
        QVERIFY(form.isChecked());
    }
    form.deserialize(state, false, {});
    QVERIFY(!form.isChecked());
}

void TestSerialization::sharedKeysAreReported()
{
    Check form("form");
    Check first("twin", &form);
    Check second("twin", &form);
    loggedLines();
    form.serialize();
    const QStringList lines = loggedLines();
    QCOMPARE(lines.size(), 1);
    QVERIFY(lines.first().endsWith(
        "GUID already exists. Property in form need to be changed. GUID: twin"));
}

TEST_CLASS(TestSerialization)
#include "tst_serialization.moc"
