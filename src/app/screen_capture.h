#pragma once

#include <functional>
#include <string>
#include <vector>

namespace morvo {

// Saves pictures of the running game as PNG files. FormManagerBase::Capture starts it. Meanwhile no
// form is updated. Each picture is taken some frames after the change of the size.
class ScreenCapture {
  public:
    using OnCaptureCompleted = std::function<void(const std::vector<std::string>& paths)>;

    // Each table is "WIDTH:HEIGHT,NAME": the size in pixels (none: that of the screen), and the end
    // of the file name, after the date. Without tables it uses the sizes that app stores require. A
    // temporary picture is stored in a folder that can be deleted.
    ScreenCapture(std::vector<std::string> tables, OnCaptureCompleted method, bool temporary);
    ~ScreenCapture();

    bool Update();  // once per frame; true: all pictures were taken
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

// Passes a text and a link to other programs of the player, with or without a picture of the
// screen.
void ShareText(const std::string& text, const std::string& url);
void ShareScreenshot(const std::string& text, const std::string& url,
                     std::function<void()> captured = {});

}  // namespace SNSShareUtil
}  // namespace morvo
