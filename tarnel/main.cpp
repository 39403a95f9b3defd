#include "common/gui/application.h"

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    application.setApplicationName("tarnel");
}
