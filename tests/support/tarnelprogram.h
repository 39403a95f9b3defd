#pragma once

#include "common/core/markup/rtfdocument.h"
#include "common/core/text.h"
#include "tarnel/docwindow/text/uniteditor.h"
#include "tarnel/shell/basecommands.h"
#include "tarnel/shell/mainform.h"
#include "tests/support/programdriver.h"

#include <QTreeView>

// The whole composer, with its real main window and its bases on disk.
class Composer : public ProgramDriver
{
public:
    Composer() { start(); }

    tarnel::Session &session() { return *m_session; }
    tarnel::Base &base() { return m_session->base(); }
    tarnel::MainForm &mainWindow() { return *m_window; }
    tarnel::Workspace &workspace() { return m_window->workspace(); }
    // Of the Document in front.
    tarnel::EditionForm &window() { return *workspace().activeWindow(); }
    tarnel::DocumentSession &document() { return window().document(); }
    QString unitText() { return editorText(document().text()); }

    // Quits, which may ask, and starts again with the settings that were left and `file` on the command
    // line. False when the program stayed as it was.
    bool restart(const QString &file = {})
    {
        if (!m_window->close())
            return false;
        start();
        tarnel::openBaseAtStart(workspace(), file);
        QApplication::processEvents();
        return true;
    }

    // The base `name`/`name`.tvq with its first Document open. Gives the path of its description.
    QString newBase(const QString &name = "Notes", const QString &firstDocument = "Essai")
    {
        host.folders << path(name);
        enterTitleNext(firstDocument);
        click("MenuBaseNouvelle");
        QApplication::processEvents();
        return session().descriptionPath();
    }

    // Its window is in front afterwards.
    RecordId newDocument(const QString &title)
    {
        enterTitleNext(title);
        click("MenuDocumentNouveau");
        QApplication::processEvents();
        return document().id();
    }

    // Picks this row of the next list of Documents.
    void pickDocumentNext(int row)
    {
        inDialog([this, row](QDialog &) {
            auto *grid = find<QAbstractItemView>("DBGridData");
            grid->setCurrentIndex(grid->model()->index(row, 0));
            click("cmdOpen");
        });
    }

    // The last child of `parent` in the Document in front, put there without the menus.
    RecordId addNode(const QString &title, const QString &text = {}, RecordId parent = tarnel::noNode)
    {
        const QByteArray rtf = text.isEmpty() ? QByteArray() : writeRtf(QTextDocument(text));
        return *document().tree().add({ .titre = title, .rtf = rtf }, tarnel::Place::LastChild, parent);
    }

    // As a click on the node does.
    void selectNode(RecordId node)
    {
        window().treeView().setFocus(); // as a click does
        window().treeView().setCurrentIndex(document().tree().indexOf(node));
        QApplication::processEvents();
    }

    // The plain text that the base holds for a node of the Document in front.
    QString storedText(RecordId node)
    {
        QTextDocument text;
        const Result<QByteArray> rtf = document().tree().loadUnit(node);
        return rtf && loadRtf(*rtf, text) ? editorText(text) : "<unreadable>";
    }

private:
    void start()
    {
        m_window.reset();
        m_session.reset();
        m_session = std::make_unique<tarnel::Session>(host.settings());
        m_window = std::make_unique<tarnel::MainForm>(*m_session);
        showMainWindow(*m_window);
    }

    void enterTitleNext(const QString &title)
    {
        inDialog([this, title](QDialog &) {
            fill("txtFields_0", title);
            click("cmdAdd");
        });
    }

    std::unique_ptr<tarnel::Session> m_session;
    std::unique_ptr<tarnel::MainForm> m_window;
};
