#pragma once
#include <memory>
#include <tuple>
#include <vector>

namespace game {

// Methods to call when something happens, in the order in which they were added. Who adds or
// removes one while a call runs changes only the next call.
class Handlers {
  public:
    using Invoke = void (*)(void* receiver, void* arguments);

    bool Add(void* receiver, const void* method, Invoke invoke);  // false if it is there already
    bool Remove(void* receiver, const void* method);
    void Clear() { list_ = nullptr; }
    bool empty() const { return !list_ || list_->empty(); }

    template <auto Method, class... Argument, class Receiver>
    bool AddMethod(Receiver* receiver) {
        return Add(receiver, &kTag<Method>, [](void* self, void* arguments) {
            std::apply([&](const Argument&... a) { (static_cast<Receiver*>(self)->*Method)(a...); },
                       *static_cast<std::tuple<const Argument&...>*>(arguments));
        });
    }
    template <auto Method, class Receiver>
    bool RemoveMethod(Receiver* receiver) {
        return Remove(receiver, &kTag<Method>);
    }
    template <class... Argument>
    void Call(const Argument&... arguments) const {
        if (empty()) return;
        std::tuple<const Argument&...> all(arguments...);
        Run(&all);
    }

  private:
    template <auto Method>
    static constexpr char kTag = 0;  // pointers to methods do not compare reliably, this does

    struct Handler {
        void* receiver;
        const void* method;
        Invoke invoke;
    };
    void Run(void* arguments) const;

    std::shared_ptr<const std::vector<Handler>> list_;
};

// signal.Add<&TownSystem::EntityAdded>(this);
template <class... Argument>
class Signal {
  public:
    template <auto Method, class Receiver>
    bool Add(Receiver* receiver) {
        return handlers_.AddMethod<Method, Argument...>(receiver);
    }
    template <auto Method, class Receiver>
    bool Remove(Receiver* receiver) {
        return handlers_.RemoveMethod<Method>(receiver);
    }
    void operator()(const Argument&... arguments) const { handlers_.Call(arguments...); }
    bool empty() const { return handlers_.empty(); }

  private:
    Handlers handlers_;
};

}  // namespace game
