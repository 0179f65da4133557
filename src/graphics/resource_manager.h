#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <unordered_map>

#include "base/list.h"
#include "base/ref.h"

namespace morvo {

class Graphics;
class Image;
class Seb;
class SoundBase;

// One resource set: pictures, sprite sets and sounds of an archive, by index.
class ResourceManager {
  public:
    // Names of the lists inside the archive; null means the usual name, "" that there is none.
    struct Lists {
        const char* img = nullptr;
        const char* seb = nullptr;
        const char* snd = nullptr;
        const char* grp = nullptr;
    };

    List<Ref<Image>> img;
    List<Ref<Seb>> seb;
    List<Ref<SoundBase>> sound;
    List<List<std::string>> list;                      // the lines of each list
    std::unordered_map<int, Ref<Image>> CustomImages;  // stand in for pictures of this index

    ResourceManager();
    explicit ResourceManager(Lists lists);
    ~ResourceManager();
    ResourceManager(const ResourceManager&) = delete;

    void Load(std::span<const uint8_t> archive);
    void Load(const std::string& directory);
    void Load(int rsId, int rcId);
    // The two halves of Load, for a loader that shows its progress.
    void LoadReady(std::span<const uint8_t> archive);
    void LoadStart(std::span<const uint8_t> archive);
    int GetProgLevel() const;  // percent
    void Dispose(bool keepFileList = false);
    ResourceManager& SetRecordNameBits(int bits);

    // Without a frame the running one is drawn; a frame wraps at the number of frames.
    void DrawSeb(Graphics& g, float x, float y, int seb);
    void DrawSeb(Graphics& g, float x, float y, int seb, int frame, int layer = -1);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int anchor);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int frame, int anchor);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int frame, int layer, int anchor);

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace morvo
