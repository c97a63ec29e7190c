// The floor of startup_bench.cpp: it links the shared libraries that lumo does, and does nothing with them.

#include <cstdio>

int main() { std::puts("started"); }
