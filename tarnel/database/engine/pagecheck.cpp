#include "tarnel/database/engine/pagecheck.h"

#include <algorithm>
#include <span>
#include <sqlcipher/sqlite3.h>

namespace tarnel
{

namespace
{

constexpr int smallestPage = 512; // shorter reads are of the file's start

const sqlite3_io_methods *systemMethods = nullptr;

int readPage(sqlite3_file *file, void *bytes, int length, sqlite3_int64 place)
{
    const int code = systemMethods->xRead(file, bytes, length, place);
    const std::span page(static_cast<const char *>(bytes), size_t(length));
    const bool isLost = code == SQLITE_OK && length >= smallestPage
        && std::ranges::all_of(page, [](char byte) { return byte == 0; });
    return isLost ? SQLITE_CORRUPT : code;
}

} // namespace

void refuseLostPages(sqlite3 *engine)
{
    sqlite3_file *file = nullptr;
    sqlite3_file_control(engine, "main", SQLITE_FCNTL_FILE_POINTER, &file);
    static const sqlite3_io_methods checkedMethods = [file] {
        systemMethods = file->pMethods;
        sqlite3_io_methods methods = *systemMethods;
        methods.xRead = readPage;
        return methods;
    }();
    file->pMethods = &checkedMethods;
}

} // namespace tarnel
