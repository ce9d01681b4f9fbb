#include "opened.h"
#include "processing/juvimageloadertask.h"
#include "processing/processenginejob.h"
#include "support/testsuite.h"

#include <QFileInfo>

class TestJuvImageLoaderTask : public QObject
{
    Q_OBJECT

private slots:
    void picturesAreUpright();
    void failures();
};

namespace {

struct Outcome
{
    QImage image;
    QStringList errors;
};

class Loader : public CJuvImageLoaderTask
{
public:
    Loader(QString path, Outcome &outcome)
        : CJuvImageLoaderTask(path), m_path(std::move(path)), m_outcome(outcome)
    {
    }
    unsigned taskType() const override { return 905; }

protected:
    QFileInfo sourceFileInfo() override { return QFileInfo(m_path); }
    CJuvImageWrapper::LoadKind loadKind() const override
    {
        return CJuvImageWrapper::LoadKind::Full;
    }
    unsigned scale() const override { return 2; }
    void sendResult(const PixelDataPtr &pixels) override { m_outcome.image = pixels.qImageRef(); }
    void reportProcessingError(bool cancelled, int code) override
    {
        m_outcome.errors << QString("%1, %2").arg(cancelled).arg(code);
    }

private:
    const QString m_path;
    Outcome &m_outcome;
};

Outcome load(const QString &path)
{
    Outcome outcome;
    CProcessEngineJob job;
    job.addTask(std::make_unique<Loader>(path, outcome));
    job.wait();
    return outcome;
}

} // namespace

void TestJuvImageLoaderTask::picturesAreUpright()
{
    const Opened opened(6);
    const Outcome outcome = load(opened.path);
    QCOMPARE(outcome.errors, QStringList());
    QCOMPARE(outcome.image.size(), QSize(200, 300));
    QVERIFY(isNear(Opened::placeOf(outcome.image, {0.1, 0.3}), {0.3, 0.9}, 0.02));
}

void TestJuvImageLoaderTask::failures()
{
    QTemporaryDir folder;
    const QString text = folder.filePath("text.jpg");
    TestPictures::write(text, "no picture");
    QCOMPARE(load(text).errors, QStringList("0, 0"));
    QCOMPARE(load(folder.filePath("nothing.jpg")).errors, QStringList("0, 0"));
}

TEST_CLASS(TestJuvImageLoaderTask)
#include "tst_juvimageloadertask.moc"
