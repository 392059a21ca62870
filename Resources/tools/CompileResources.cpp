// resource-compiler OUTPUT [NAME=NUMBER] FILE ...
#include "Resources/tools/ResourceCompiler.h"

#include <cstdio>

int main(int argc, char** argv) {
    // Wrong usage ends with 2, a failure further down with 1.
    if (argc < 3) {
        std::fprintf(stderr, "usage: %s OUTPUT [NAME=NUMBER] FILE ...\n", argv[0]);
        return 2;
    }
    try {
        ResourceCompiler compiler;
        for (int i = 2; i < argc; i++) {
            const std::string argument = argv[i];
            // An argument with an equals sign is a definition, not a file: SIZE=16 defines SIZE as
            // 16. Arguments are handled in the order given.
            const size_t equals = argument.find('=');
            if (equals == argument.npos)
                compiler.AddFile(argument);
            else
                compiler.Define(argument.substr(0, equals), std::stoll(argument.substr(equals + 1)));
        }
        const std::string bytes = compiler.GetResources().Write();
        if (bytes.empty()) throw std::runtime_error("more than a resource file can hold");
        // The output is replaced only after everything is compiled, so an error before this leaves
        // the old file as it was.
        if (platform::ReplaceFile(platform::FileRef(argv[1]), bytes.data(), bytes.size()))
            throw std::runtime_error(std::string(argv[1]) + " can't be written");
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
