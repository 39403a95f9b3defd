#pragma once

#include <QWidget>

class QRadioButton;

namespace tarnel
{

struct MediaElement;

// Channel, sampling rate and sample size, of a sound or of a film's sound track.
class SoundOptions : public QWidget
{
public:
    explicit SoundOptions(QWidget *parent = nullptr);

    // A stored text that is none of a group's captions selects its last option.
    void display(const MediaElement &element);
    void read(MediaElement &element) const;

    // The frames stay enabled.
    void setOptionsEnabled(bool enabled);

private:
    struct Group {
        QString MediaElement::*field;
        QStringList captions;
        QList<QRadioButton *> options;
    };
    QList<Group> m_groups;
};

} // namespace tarnel
