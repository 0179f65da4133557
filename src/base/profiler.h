#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

namespace morvo {

// Measures which code uses the time of a frame. The developers' menu switches it on and shows the
// results over the game. While it is off, a sample only checks a flag.
//
//     auto sample = Profiler::BeginSample("TownSystem");  // until the end of the block
class Profiler {
  public:
    enum Modes {
        Normal,  // nested samples; outer ones include inner ones
        Unit,    // … and do not include them
        Flat,    // one row for each name
    };
    class [[nodiscard]] Controller {
      public:
        explicit Controller(bool enabled) : enabled_(enabled) {}
        Controller(const Controller&) = delete;
        ~Controller() {
            if (enabled_) EndSample();
        }

      private:
        bool enabled_;
    };

    static Controller BeginSample(std::string_view name) {
        if (enabled_) Begin(name);
        return Controller(enabled_);
    }
    static Controller BeginSample(const std::invocable auto& name) {  // not called while it is off
        if (enabled_) Begin(name());
        return Controller(enabled_);
    }
    static void FrameUpdate();  // call it once per frame; new rows appear every second
    static void SecondUpdate();
    static void Reset();  // removes all rows

    struct Row {
        int rank;  // nesting depth
        std::string name;
        int calls;      // per frame
        double millis;  // per frame
    };
    static const std::vector<Row>& Logs() { return logs_; }
    static bool Visible() { return visible_; }
    static bool Enabled() { return enabled_; }
    static Modes Mode() { return mode_; }
    static void SetVisible(bool on);
    static void SetEnabled(bool on);
    static void SetMode(Modes mode);
    static std::string Title();  // "Unit [stop]"
    // Changes the mode. Each mode needs two calls: the first one starts measuring, the second one
    // stops it, so that the rows can be read.
    static void ChangePattern();

  private:
    static void Begin(std::string_view name);
    static void EndSample();

    static inline Modes mode_ = Normal;
    static inline bool visible_ = false, enabled_ = false;
    static inline std::vector<Row> logs_;
};

}  // namespace morvo
