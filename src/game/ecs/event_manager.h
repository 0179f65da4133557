#pragma once
#include <type_traits>
#include <vector>

#include "game/ecs/signal.h"

namespace game {

// The events of a world stand in event_type.h:
//
//     world.AddEventHandler<&MapSystem::OnGrowNature>(EventType::GrowNature, this);
//     world.AddEventHandler<&Ai::OnAttack>(EventType::Attack);  // a free function
//     world.Send(EventType::CellChange, entity, oldCellKey);
template <class... Payload>
struct Event {
    int id;
};

// Sends events to the systems of a world, immediately and in the order in which the handlers were
// added. If a handler throws, the others still run.
class EventManager {
  public:
    EventManager();

    template <auto Method, class Receiver, class... Payload>
    void AddEventHandler(const Event<Payload...>& event, Receiver* receiver) {
        if (!handlers_[event.id].template AddMethod<Method, Payload...>(receiver))
            LogDuplicate(event.id);
    }
    template <auto Function, class... Payload>
    void AddEventHandler(const Event<Payload...>& event) {
        if (!handlers_[event.id].template AddFunction<Function, Payload...>())
            LogDuplicate(event.id);
    }
    template <auto Method, class Receiver, class... Payload>
    void RemoveEventHandler(const Event<Payload...>& event, Receiver* receiver) {
        handlers_[event.id].template RemoveMethod<Method>(receiver);
    }
    template <class... Payload>
    void Send(const Event<Payload...>& event, const std::type_identity_t<Payload>&... payload) {
        handlers_[event.id].Call(Report, payload...);
    }
    void RemoveAllEventHandlers();

  private:
    static void LogDuplicate(int eventId);
    static void Report(std::string_view handler, const std::exception& fault);

    std::vector<Handlers> handlers_;  // index: event
};

}  // namespace game
