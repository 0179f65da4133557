#pragma once

#include <functional>
#include <string>
#include <vector>

namespace morvo {

class Image;

// Saves pictures of the running game as PNG files. To be started by FormManagerBase::Capture. No
// form is updated meanwhile, and each picture is taken some frames after the change of size.
class ScreenCapture {
  public:
    using OnCaptureCompleted = std::function<void(const std::vector<std::string>& paths)>;

    // Each table is "WIDTH:HEIGHT,NAME": pixels (none: as the screen is), and what the name of its
    // file says after the date. Without tables: the sizes that app shops ask for. A temporary
    // picture goes where it can be cleared away.
    ScreenCapture(std::vector<std::string> tables, OnCaptureCompleted method, bool temporary);
    ~ScreenCapture();

    bool Update();  // once a frame; true when all pictures are taken
    void Finish() const;

  private:
    struct Entry {
        int width = 0, height = 0;
        std::string name;
    };
    static Entry Parse(const std::string& table);
    void Take(const Entry& entry);

    std::vector<Entry> entries_;
    OnCaptureCompleted method_;
    bool temporary_;
    size_t next_ = 0;
    int frames_ = 0;
    std::vector<std::string> paths_;
};

namespace SNSShareUtil {

// Gives a text and a link to other programs of the player, with or without a picture of the screen.
void ShareText(const std::string& text, const std::string& url);
void ShareScreenshot(const std::string& text, const std::string& url,
                     std::function<void()> captured = {});

}  // namespace SNSShareUtil
}  // namespace morvo
