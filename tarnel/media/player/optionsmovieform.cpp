#include "tarnel/media/player/optionsmovieform.h"

#include "common/gui/help/helpwindow.h"
#include "ui_optionsmovieform.h"

#include <QScreen>

namespace tarnel
{

namespace
{

// A number that names no option selects the last.
void offerChoice(const QList<QRadioButton *> &group, int chosen, const std::function<void(int)> &choose)
{
    group.value(chosen, group.last())->setChecked(true);
    for (int i = 0; i < group.size(); ++i)
        QObject::connect(group[i], &QRadioButton::toggled, [choose, i](bool checked) {
            if (checked)
                choose(i);
        });
}

} // namespace

std::optional<MovieOptions> askMovieOptions(
    MovieOptions options, const std::function<void(const MovieOptions &)> &preview, QWidget *parent)
{
    QDialog dialog(parent);
    Ui::OptionsMovieForm ui;
    ui.setupUi(&dialog);
    setHelpTopic(&dialog, "Lecteur");

    const auto offerSwitch = [&](QCheckBox *box, bool MovieOptions::*option) {
        box->setChecked(options.*option);
        QObject::connect(box, &QCheckBox::toggled, [&, option](bool checked) {
            options.*option = checked;
            preview(options);
        });
    };
    offerSwitch(ui.CheckPlay, &MovieOptions::playAtOnce);
    offerSwitch(ui.CheckRembobine, &MovieOptions::rewind);
    offerSwitch(ui.CheckStop, &MovieOptions::pauseWhenInactive);
    offerChoice({ ui.OptionPosit_0, ui.OptionPosit_1, ui.OptionPosit_2 }, options.place, [&](int place) {
        options.place = place;
        preview(options);
    });
    offerChoice({ ui.OptionTaille_0, ui.OptionTaille_1, ui.OptionTaille_2, ui.OptionTaille_3 },
        int(options.size), [&](int size) {
            options.size = MovieSize(size);
            preview(options);
        });
    QObject::connect(ui.Valider, &QPushButton::clicked, &dialog, &QDialog::accept);
    dialog.adjustSize(); // in the middle of the screen, not over the film whose changes it shows
    dialog.move(windowCorner(MovieOptions::Centre, dialog.size(), parent->screen()->availableGeometry()));
    return dialog.exec() == QDialog::Accepted ? std::optional(options) : std::nullopt;
}

} // namespace tarnel
