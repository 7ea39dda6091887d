// clang-19 calls a main that takes arguments by another name than this emscripten expects.
int __main_argc_argv(int count, char** words);
int main(int count, char** words) { return __main_argc_argv(count, words); }
