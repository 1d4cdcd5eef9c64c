#include "finance/application.h"

int main(int argc, char **argv)
{
    finance application(argc, argv);
    return application.open() ? application.exec() : 1;
}
