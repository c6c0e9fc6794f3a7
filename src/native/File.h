#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

namespace OrvelMobile {

// An open file that any number of threads may read at once. What fails is an IOException that names the file.
class File {
public:
    explicit File(std::string path);
    File(const File&) = delete;
    ~File();

    const std::string& path() const { return m_path; }
    std::int64_t size() const;

    std::size_t read(char* to, std::size_t count, std::int64_t offset) const; // less only at the end
    std::string read(std::int64_t offset, std::int64_t length) const;         // all of it, or an exception
    std::string readAll() const { return read(0, size()); }

private:
    std::string m_path;
    int m_descriptor;
};

} // namespace OrvelMobile
