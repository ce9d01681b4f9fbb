#include "processing/processenginejob.h"
#include "support/testsuite.h"

#include <QTest>

#include <semaphore>

using namespace std::chrono_literals;

class TestGlobalTasksPool : public QObject
{
    Q_OBJECT

private slots:
    void init() { m_ran.clear(); }
    void order();
    void sameId();
    void deferredTasks();
    void cancelling();
    void stoppingWaits();
    void exceptionsEndOnlyTheirTask();
    void manyThreads();

private:
    std::unique_ptr<CBaseTask> task(const QString &id, unsigned type, FunctionTask::Work work = {});
    // Keeps the pool busy, so that what is added meanwhile has to wait.
    void occupy(CProcessEngineJob &job);

    std::vector<QString> m_ran; // written by the pool, read when it is idle
    std::binary_semaphore m_started{0};
    std::binary_semaphore m_goOn{0};
};

std::unique_ptr<CBaseTask> TestGlobalTasksPool::task(const QString &id, unsigned type,
                                                     FunctionTask::Work work)
{
    return std::make_unique<FunctionTask>(id, type, [=, this](Juv::Progress &progress) {
        m_ran.push_back(id);
        if (work)
            work(progress);
    });
}

void TestGlobalTasksPool::occupy(CProcessEngineJob &job)
{
    job.addTask(std::make_unique<FunctionTask>("busy", 0, [this](Juv::Progress &) {
        m_started.release();
        m_goOn.acquire();
    }));
    m_started.acquire();
}

void TestGlobalTasksPool::order()
{
    CProcessEngineJob job;
    occupy(job);
    job.addTask(task("first of 600", 600));
    job.addTask(task("500", 500));
    job.addTask(task("second of 600", 600));
    job.addTask(task("last", 0x80000000));
    m_goOn.release();
    job.wait();
    QCOMPARE(m_ran, (std::vector<QString>{"500", "first of 600", "second of 600", "last"}));
}

void TestGlobalTasksPool::sameId()
{
    CProcessEngineJob job;
    CProcessEngineJob other;
    occupy(job);
    job.addTask(task("replaced", 1));
    job.addTask(task("kept", 2));
    other.addTask(task("kept", 3));
    job.addTask(task("replaced", 4));
    job.addTask(task("kept", 5), SameId::KeepsWaiting);
    m_goOn.release();
    job.wait();
    other.wait();
    QCOMPARE(m_ran, (std::vector<QString>{"kept", "kept", "replaced"}));
}

void TestGlobalTasksPool::deferredTasks()
{
    CProcessEngineJob job;
    job.addDeferredTask(task("a", 1));
    job.addDeferredTask(task("b", 1));
    job.addDeferredTask(task("a", 1));
    QVERIFY(job.hasPendingTasks());
    QVERIFY(!CGlobalTasksPool::instance().hasTasksOfJob(&job));
    QTRY_VERIFY(!job.isActive());
    QVERIFY(m_ran.size() >= 2 && m_ran.back() == "a"); // the first "a" may have begun already

    job.addDeferredTask(task("dropped", 1));
    job.cancelPendingTasks();
    QVERIFY(!job.isActive());
}

void TestGlobalTasksPool::cancelling()
{
    CProcessEngineJob job;
    std::atomic<bool> cancelled = false;
    job.addTask(task("running", 1, [&](Juv::Progress &progress) {
        m_started.release();
        while (!progress.TestCancel())
            std::this_thread::sleep_for(1ms);
        cancelled = true;
    }));
    m_started.acquire();
    job.addTask(task("waiting", 1));
    job.addTask(task("spared", 2));

    const auto isType1 = [](const CBaseTask &task) { return task.taskType() == 1; };
    job.cancelPendingTasks(isType1);
    job.cancelRunningTask([](const CBaseTask &task) { return task.taskType() == 2; });
    QVERIFY(!cancelled);
    job.cancelRunningTask(isType1);
    job.wait();
    QVERIFY(cancelled);
    QCOMPARE(m_ran, (std::vector<QString>{"running", "spared"}));
}

void TestGlobalTasksPool::stoppingWaits()
{
    bool ended = false;
    {
        CProcessEngineJob job;
        job.addTask(task("running", 1, [&](Juv::Progress &progress) {
            m_started.release();
            while (!progress.TestCancel())
                std::this_thread::sleep_for(1ms);
            std::this_thread::sleep_for(20ms);
            ended = true;
        }));
        job.addTask(task("never", 2));
        m_started.acquire();
    }
    QVERIFY(ended);
    QCOMPARE(m_ran, std::vector<QString>{"running"});
}

void TestGlobalTasksPool::exceptionsEndOnlyTheirTask()
{
    CProcessEngineJob job;
    job.addTask(task("a", 1, [](Juv::Progress &) { throw std::bad_alloc(); }));
    job.addTask(task("b", 1, [](Juv::Progress &) { throw 1; }));
    job.addTask(task("c", 1));
    job.wait();
    QCOMPARE(m_ran, (std::vector<QString>{"a", "b", "c"}));
}

// Jobs come and go on several threads, with tasks that use what belongs to their job.
void TestGlobalTasksPool::manyThreads()
{
    std::vector<std::thread> clients;
    std::atomic<int> ran = 0;
    for (int client = 0; client < 4; ++client) {
        clients.emplace_back([&ran, client] {
            for (int round = 0; round < 200; ++round) {
                auto data = std::make_unique<int>(round);
                CProcessEngineJob job;
                for (unsigned i = 0; i < 4; ++i) {
                    job.addTask(std::make_unique<FunctionTask>(
                        QString::number(i % 3), i, [&](Juv::Progress &) { *data += ++ran; }));
                }
                if ((round + client) % 3 == 0)
                    CGlobalTasksPool::instance().waitForJob(&job);
                else
                    job.cancelRunningTask();
            }
        });
    }
    for (std::thread &client : clients)
        client.join();
    QVERIFY(ran > 0);
}

TEST_CLASS(TestGlobalTasksPool)
#include "tst_globaltaskspool.moc"
