#include "tests/support/resourcechecks.h"

class TestResources : public QObject
{
    Q_OBJECT

    ResourceChecks m_checks{ "tarnel", TEST_DATA "/../../.." };

private slots:
    void everyTopicOfTheCodeHasItsPage() { m_checks.everyTopicOfTheCodeHasItsPage(); }
    void everyLinkArrivesAndEveryPageIsReached() { m_checks.everyLinkArrivesAndEveryPageIsReached(); }
    void everyIconShows() { m_checks.everyIconShows(); }
};

QTEST_MAIN(TestResources)
#include "tst_resources.moc"
