#pragma once

#include <any>
#include <memory>
#include <mutex>
#include <vector>

namespace KORV {

class Observable;

struct Observer {
    virtual ~Observer() = default;
    virtual void update(Observable& o, const std::any& arg) = 0;
};

// Tells its observers that it has changed. Any thread may use it, and so may an observer that is being told.
class Observable {
public:
    void addObserver(std::shared_ptr<Observer> o); // once, however often it is added
    void deleteObserver(const std::shared_ptr<Observer>& o);
    void deleteObservers();
    int countObservers() const;

    bool hasChanged() const;
    void notifyObservers(const std::any& arg = {}); // if it has; the last one added first

protected:
    ~Observable() = default;
    void setChanged();

private:
    mutable std::mutex m_lock;
    std::vector<std::shared_ptr<Observer>> m_observers;
    bool m_hasChanged = false;
};

} // namespace KORV
