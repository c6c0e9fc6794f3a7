#pragma once

#include "util/Exceptions.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace OrvelMobile {

// The system refuses, for now or for good, which says nothing about what is in the file.
struct Unavailable : IOException {
    using IOException::IOException;
};
struct AccessDenied : Unavailable {
    using Unavailable::Unavailable;
};

// An open file. Any number of threads may read it at once. What fails is an IOException that names the file.
class File {
public:
    enum class Mode { Read, Write, Create, OpenOrCreate }; // Create empties one that is there
    explicit File(std::string path, Mode mode = Mode::Read);
    File(const File&) = delete;
    ~File();

    const std::string& path() const { return m_path; }
    std::int64_t size() const;
    std::size_t read(char* to, std::size_t count, std::int64_t offset) const; // less only at the end

    void write(std::string_view data, std::int64_t offset);
    void sync(); // returns when what was written is on the disk
    void lock(); // no other process, and no other File, may write it until the unlock
    void unlock();

private:
    std::string m_path;
    int m_descriptor;
};

// Some of the bytes of a file.
struct FileRange {
    std::shared_ptr<const File> file;
    std::int64_t offset = 0, length = 0;

    static FileRange wholeOf(const std::string& path);
    std::string read() const { return read(0, length); }
    std::string read(std::int64_t from, std::int64_t count) const; // all of it, or an IOException
    void
    readBlocks(const std::function<void(std::string_view block, std::int64_t at)>& take) const; // likewise
};

// A file that is written beside the old one and takes its place once it is complete.
class FileReplacement {
public:
    explicit FileReplacement(std::string path);
    ~FileReplacement();

    File& file() { return m_file; }
    void finish();

private:
    std::string m_path;
    File m_file;
    bool m_isFinished = false;
};

void replaceFile(const std::string& path, std::string_view content);
void syncFolder(const std::string& path); // returns when the names in it are on the disk
void deleteFile(const std::string& path); // one that isn't there is no failure

} // namespace OrvelMobile
