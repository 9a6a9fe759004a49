#include <gmock/gmock.h>

#include <cstdlib>

int main(int count, char** arguments)
{
    setenv("ALSOFT_DRIVERS", "null", 1); // even an offline mix would otherwise call the machine's sound server
    testing::InitGoogleMock(&count, arguments);
    return RUN_ALL_TESTS();
}
