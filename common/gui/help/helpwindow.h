#pragma once

#include "common/core/host.h"

class QWidget;

// Opens the help on a topic: the page of that name in the help folder. Without a topic, the contents.
void AfficheAide(const QString &topic = {}, const QString &folder = Host::current().helpFolder());

// What F1 shows in this window and all that it holds. In a dialog "/" does the same, where nobody is typing
// text, unless it has a topic of its own. (F1 in a window without a topic opens the contents.)
void setHelpTopic(QWidget *window, const QString &topic, const QString &slashTopic = {});

// What F1 shows in the message boxes and choosers of a command, from here to the end of the block.
class HelpTopicScope
{
public:
    explicit HelpTopicScope(const QString &topic);
    ~HelpTopicScope();
    Q_DISABLE_COPY_MOVE(HelpTopicScope)

private:
    QString m_before;
};

// Makes these keys work in the whole program; the host does it once.
void installHelpKeys();
