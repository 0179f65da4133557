#pragma once
#include <exception>
#include <memory>
#include <string_view>
#include <tuple>
#include <vector>

namespace game {

// Methods to call when something happens, in the order in which they were added. Changes to this
// list during a call take effect with the next call.
class Handlers {
  public:
    using Invoke = void (*)(void* receiver, void* arguments);
    using OnFault = void (*)(std::string_view method, const std::exception& fault);

    struct Handler {
        void* receiver;
        const void* method;
        Invoke invoke;
        std::string_view name;  // "GrowSystem::OnPlaceMapChips"
    };
    bool Add(const Handler& handler);  // false: it was there already
    bool Remove(void* receiver, const void* method);
    void Clear() { list_ = nullptr; }
    bool empty() const { return !list_ || list_->empty(); }

    template <auto Method, class... Argument, class Receiver>
    bool AddMethod(Receiver* receiver) {
        Invoke invoke = [](void* self, void* arguments) {
            std::apply([&](const Argument&... a) { (static_cast<Receiver*>(self)->*Method)(a...); },
                       *static_cast<std::tuple<const Argument&...>*>(arguments));
        };
        return Add({receiver, &kTag<Method>, invoke, NameOf<Method>()});
    }
    template <auto Function, class... Argument>
    bool AddFunction() {
        Invoke invoke = [](void*, void* arguments) {
            std::apply(Function, *static_cast<std::tuple<const Argument&...>*>(arguments));
        };
        return Add({nullptr, &kTag<Function>, invoke, NameOf<Function>()});
    }
    template <auto Method, class Receiver>
    bool RemoveMethod(Receiver* receiver) {
        return Remove(receiver, &kTag<Method>);
    }
    // With `onFault` the other handlers still run if one of them throws.
    template <class... Argument>
    void Call(OnFault onFault, const Argument&... arguments) const {
        if (empty()) return;
        std::tuple<const Argument&...> all(arguments...);
        Run(&all, onFault);
    }

  private:
    template <auto Method>
    // Its address identifies the method. Pointers to methods do not compare reliably.
    static constexpr char kTag = 0;

    template <auto Method>
    static constexpr std::string_view NameOf() {
        constexpr std::string_view kBefore = "Method = ";
        std::string_view name = __PRETTY_FUNCTION__;  // … Method = &game::GrowSystem::OnPlace]
        name.remove_prefix(name.find(kBefore) + kBefore.size());
        name.remove_prefix(name.find_first_not_of("(& "));
        name = name.substr(0, name.find_first_of(")];"));
        return name.starts_with("game::") ? name.substr(6) : name;
    }
    void Run(void* arguments, OnFault onFault) const;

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
    void operator()(const Argument&... arguments) const { handlers_.Call(nullptr, arguments...); }
    bool empty() const { return handlers_.empty(); }

  private:
    Handlers handlers_;
};

}  // namespace game
