#include "common/gui/application/appearance.h"

#include <QApplication>
#include <QIcon>
#include <QMenuBar>
#include <QPalette>
#include <QProxyStyle>

namespace
{

class ProgramStyle : public QProxyStyle
{
public:
    int styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
        QStyleHintReturn *details) const override
    {
        if (hint == SH_DialogButtonBox_ButtonsHaveIcons)
            return false;
        // Alt alone, hit in place of the space bar, would send the next letters to the menus. It still closes
        // an open one, which asks for the same hint.
        if (hint == SH_MenuBar_AltKeyNavigation && qobject_cast<const QMenuBar *>(widget))
            return false;
        return QProxyStyle::styleHint(hint, option, widget, details);
    }

    QIcon standardIcon(StandardPixmap icon, const QStyleOption *option, const QWidget *widget) const override
    {
        switch (icon) {
        case SP_MessageBoxInformation:
            return QIcon(":/icons/information.svg");
        case SP_MessageBoxQuestion:
            return QIcon(":/icons/question.svg");
        case SP_MessageBoxWarning:
            return QIcon(":/icons/warning.svg");
        case SP_MessageBoxCritical:
            return QIcon(":/icons/error.svg");
        default:
            return QProxyStyle::standardIcon(icon, option, widget);
        }
    }
};

} // namespace

void keepPaletteLight()
{
    const QPalette desktop = QApplication::palette();
    if (desktop.window().color().lightness() >= desktop.windowText().color().lightness())
        return;
    QPalette light(QColor(0xEF, 0xEF, 0xEF));
    light.setColor(QPalette::PlaceholderText, Qt::darkGray);
    light.setColor(QPalette::Link, Qt::blue);
    QApplication::setPalette(light);
    QIcon::setThemeName("hicolor"); // a dark theme's icons, as in the file chooser, are drawn in white
}

void installProgramStyle()
{
    QApplication::setStyle(new ProgramStyle);
}
