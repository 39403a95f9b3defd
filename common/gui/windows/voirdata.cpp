#include "common/gui/windows/voirdata.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/gui/devices/printing.h"
#include "common/gui/windowparts/modeless.h"
#include "ui_listeinfos.h"
#include "ui_voirdata.h"

#include <QApplication>
#include <QClipboard>
#include <QFontDatabase>
#include <QPointer>
#include <QTextCursor>
#include <algorithm>

namespace
{

constexpr int printedWidth = 75;

} // namespace

void showTextWindow(const QString &text)
{
    static QPointer<Lib_VoirData> window;
    if (!window || !window->isVisible() || window->isChanged())
        window = new Lib_VoirData;
    window->setText(text);
    showModeless(window);
}

Lib_VoirData::Lib_VoirData()
    : m_ui(std::make_unique<Ui::Lib_VoirData>())
{
    m_ui->setupUi(this);
    setWindowFlags(Qt::Window | Qt::WindowMinimizeButtonHint | Qt::WindowCloseButtonHint);
    setAttribute(Qt::WA_DeleteOnClose);
    connect(m_ui->Imprimer, &QAbstractButton::clicked, this, &Lib_VoirData::print);
    connect(m_ui->Fermer, &QAbstractButton::clicked, this, &QWidget::close);
    connect(m_ui->PressePapier, &QAbstractButton::clicked, this, &Lib_VoirData::takeClipboard);
    connect(m_ui->VersPressePapier, &QAbstractButton::clicked, this, &Lib_VoirData::giveClipboard);
}

Lib_VoirData::~Lib_VoirData() = default;

void Lib_VoirData::setText(const QString &text)
{
    m_ui->ZoneData->setPlainText(text);
}

bool Lib_VoirData::isChanged() const
{
    return m_ui->ZoneData->document()->isModified();
}

void Lib_VoirData::print()
{
    const QString text = editorText(*m_ui->ZoneData->document());
    if (text.trimmed().isEmpty())
        InfoMessage("Impression impossible car le champ de consultation est vide");
    else
        printText(sWrapText(text, printedWidth, {}, paperTabColumns), windowTitle(), this);
}

void Lib_VoirData::takeClipboard()
{
    QTextCursor all(m_ui->ZoneData->document()); // an edit that can be undone
    all.select(QTextCursor::Document);
    all.insertText(QApplication::clipboard()->text());
}

void Lib_VoirData::giveClipboard() const
{
    QApplication::clipboard()->setText(editorText(*m_ui->ZoneData->document()));
}

ListeInfos::ListeInfos(const QStringList &lines, QWidget *parent)
    : QDialog(parent)
    , m_ui(std::make_unique<Ui::ListeInfos>())
{
    m_ui->setupUi(this);
    QStringList sorted = lines;
    std::stable_sort(sorted.begin(), sorted.end(), frenchLess);
    QListWidget *list = m_ui->ListeDesInfos;
    list->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    QPalette colours = list->palette();
    colours.setColor(QPalette::Base, Qt::white);
    colours.setColor(QPalette::Text, QColor(0, 0, 0xC0));
    list->setPalette(colours);
    list->addItems(sorted);
}

ListeInfos::~ListeInfos() = default;
