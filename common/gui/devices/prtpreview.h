#pragma once

#include "common/gui/devices/pagewriter.h"

#include <QPageLayout>
#include <QString>
#include <optional>

class QWidget;
struct Table;

// How a text is printed. What is left out stays as it is set for the document.
struct PrtText {
    int style = 0; // a sum of 1 for bold, 3 for italic and 5 for underlined
    Qt::Alignment alignment = Qt::AlignLeft;
    int fontSize = 0;
    QString fontName = {};
    QColor colour = {};
};

// How a document is set up, by the first Display operation of it.
struct PrtPage {
    QString note = {}; // at the foot of every page
    std::optional<QPageLayout::Orientation> orientation = {};
    int fontSize = 0;
    QString fontName = {};
};

struct PrtItem {
    QString label, text;
};

// Describes a document page by page and shows it in a preview, from which the user prints it. Positions
// count from the margins, in centimetres or in twips ("Co").
class PrtPreview
{
public:
    explicit PrtPreview(QWidget *parent = nullptr);

    // These present a whole document.
    void DisplayGrid(const Table &grid, const QString &title = {}, const PrtPage &page = {});
    void DisplayGridLandscape(const Table &grid, const QString &title = {}, const PrtPage &page = {});
    void DisplayGridPortrait(const Table &grid, const QString &title = {}, const PrtPage &page = {});
    void DisplayImage(const QString &path, const PrtPage &page = {}, double x = 0, double y = 0);
    void DisplayTextBox(const QString &text, const QString &heading = {}, const PrtText &look = {},
        std::optional<QPageLayout::Orientation> orientation = {});
    void DisplayTextBoxLandscape(const QString &text, const QString &heading = {}, const PrtText &look = {});
    void DisplayTextBoxPortrait(const QString &text, const QString &heading = {}, const PrtText &look = {});
    // A grid with records of a base is a table like any other.
    void DisplayDBGrid(const Table &grid, const QString &title = {}, const PrtPage &page = {});
    void DisplayDBGridLandscape(const Table &grid, const QString &title = {}, const PrtPage &page = {});
    void DisplayDBGridPortrait(const Table &grid, const QString &title = {}, const PrtPage &page = {});

    // These describe one, which Display shows. Texts wrap, and go on on the next page.
    void PutString(const QString &text, const PrtText &look = {});
    void PutStringWithCrlfNext(const QString &text, const PrtText &look = {}); // an empty line below
    void PutStringWithCrlfPrev(const QString &text, const PrtText &look = {}); // an empty line above
    void PutTextBox(const QString &text, const QString &heading = {}, const PrtText &look = {});
    // Up to three on one line, their labels in bold.
    void PutItemsString(const QList<PrtItem> &items, const PrtText &look = {});
    void PutItemsStringCmXY(
        const PrtItem &item, double x, std::optional<double> y = {}, const PrtText &look = {});
    void PutLine(double x1, double y1, std::optional<double> x2 = {}, std::optional<double> y2 = {},
        const QColor &colour = {});
    void PutImage(const QString &path, double x, double y);
    void PutNewPage();
    void Display();

    void SetFontName(const QString &name);
    void SetFontSize(int size);
    void SetCurrentCmXY(std::optional<double> x, std::optional<double> y = {});
    void SetCurrentCoXY(std::optional<int> x, std::optional<int> y = {});
    double GetCurrentCmX() const;
    double GetCurrentCmY() const;
    int GetCurrentCoX() const { return int(m_pages.position.x()); }
    int GetCurrentCoY() const { return int(m_pages.position.y()); }

private:
    using Operation = std::function<void(PageWriter &)>;

    void startDocument(const PrtPage &page);
    void describe(const Operation &operation);
    void show(const QString &title);
    QFont fontOr(const QString &name, double size) const;
    TextLook lookOf(const PrtText &text) const;

    QWidget *m_parent;
    QPageLayout::Orientation m_orientation = QPageLayout::Portrait;
    // All that was described, since each paper that the user chooses is laid out anew. Until then `m_pages`,
    // on the usual paper, tells the current position.
    std::vector<Operation> m_operations;
    PageWriter m_pages;
    QString m_fontName;
    int m_fontSize = 0;
    QString m_note;
    bool m_isStarted = false;
};
