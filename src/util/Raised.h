#pragma once

// Keeps a flag up for as long as it lives: "this is under way".
class Raised {
public:
    explicit Raised(bool& flag) : m_flag(flag) { flag = true; }
    ~Raised() { m_flag = false; }
    Raised(const Raised&) = delete;
    Raised& operator=(const Raised&) = delete;

private:
    bool& m_flag;
};
