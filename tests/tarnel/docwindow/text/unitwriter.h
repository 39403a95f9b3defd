#pragma once

#include "tests/support/tarnelprogram.h"

// The composer with a base whose first node is current, and holds this RTF.
class UnitWriter : public Composer
{
public:
    explicit UnitWriter(const QByteArray &body = {})
    {
        description = newBase();
        const QByteArray rtf
            = body.isEmpty() ? body : R"({\rtf1{\fonttbl{\f0 Arial;}{\f1 Courier;}})" + body + '}';
        node
            = *document().tree().add({ .titre = "Un", .rtf = rtf }, tarnel::Place::LastChild, tarnel::noNode);
        other = addNode("Deux");
        selectNode(node);
    }

    RichTextEdit &editor() { return window().editor(); }
    RichText unit() { return richTextOf(document().text()); }
    bool isModified() { return document().text().isModified(); }

    void select(int from, int to)
    {
        QTextCursor cursor(&document().text());
        cursor.setPosition(from);
        cursor.setPosition(to, QTextCursor::KeepAnchor);
        editor().setTextCursor(cursor);
    }

    // The format buttons that are pressed, parted by blanks.
    QString pressed()
    {
        QStringList keys;
        for (const char *key : { "gras", "italique", "souligner", "barrer", "gauche", "centrer", "droite" })
            if (find<QAction>(key)->isChecked())
                keys += key;
        return keys.join(' ');
    }

    // Does `act` in the dialog that the command opens.
    void use(const QString &command, const std::function<void(QDialog &)> &act)
    {
        inDialog(act);
        QVERIFY(click(command));
    }

    QString description;
    RecordId node, other;
};
