#include "engine/core.h"

int main() {
    Program program(ProgramOptions::ForPlayer());
    program.Step(0);
}
