#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/tools/internal.h"
#include "engine/files.h"

namespace {
bool isThere(const std::string& path) {
    const std::string file = path.starts_with("../") ? path.substr(3) : "data/script/" + path;
    const size_t slash = file.rfind('/');
    return slash == file.npos ? in_array(file, get_files(".", file))
                              : in_array(file.substr(slash + 1), get_files(file.substr(0, slash), ""));
}
}

std::optional<std::string> Tools::readWhole(const std::string& path) {
    if (File file = Files::Open(path)) return file.readText();
    if (isThere(path)) return {};
    return "";
}
bool Tools::replaceWhole(const std::string& path, std::string_view text) {
    File file = Files::Open(path, FILES_MODE_WRITE);
    return file.write(text) && file.close();
}
bool Tools::append(const std::string& path, std::string_view text) {
    const auto before = readWhole(path);
    return before && replaceWhole(path, *before + std::string(text));
}
