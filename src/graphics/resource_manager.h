#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

#include "base/list.h"
#include "base/ref.h"

namespace morvo {

class Graphics;
class Image;
class JarInflater;
class Seb;
class SoundBase;

// One resource set: pictures, sprite sets and sounds of an archive, by index. What cannot be read
// leaves its place empty and is named in the log.
class ResourceManager {
  public:
    enum {
        RES_IMAGE,
        RES_SEB,
        RES_SOUND,
        RES_FIGURE,
        RES_ACT_TABLE,
        RES_TEXTURE,
        RES_GROUP,
        RES_MAX
    };
    // Names of the lists inside the archive; null means the usual name, "" that there is none.
    using ListNames = std::array<const char*, RES_MAX>;

    List<Ref<Image>> img;
    List<Ref<Seb>> seb;
    List<Ref<SoundBase>> sound;
    std::array<List<std::string>, RES_MAX> list;       // the line of each index
    std::unordered_map<int, Ref<Image>> CustomImages;  // stand in for pictures of this index

    ResourceManager() : ResourceManager(ListNames{}) {}
    explicit ResourceManager(const ListNames& names);
    ~ResourceManager();
    ResourceManager(const ResourceManager&) = delete;

    void Load(std::vector<uint8_t> archive);
    void Load(std::string_view directory);  // of the content
    void Load(int rsId, int rcId);          // a record that holds an archive
    // The two halves of Load; Step loads for some milliseconds and says whether all is there.
    void LoadReady(std::vector<uint8_t> archive);
    void LoadStart(std::vector<uint8_t> archive);
    bool Step(int milliseconds);
    int GetProgTotal() const { return total_; }
    int GetProgNow() const { return done_; }
    int GetProgLevel() const { return total_ ? done_ * 100 / total_ : 0; }  // percent
    void Dispose(bool keepFileList = false);

    const Ref<Image>& GetImage(int texId) const;

    // Without a frame the running one is drawn; a frame wraps at the number of frames.
    void DrawSeb(Graphics& g, float x, float y, int seb);
    void DrawSeb(Graphics& g, float x, float y, int seb, int frame, int layer = -1);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int anchor);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int frame, int anchor);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int frame, int layer, int anchor);
    // Sorts the layers by the depths that the sprite set holds.
    void RenderSeb(Graphics& g, float x, float y, float depth, int seb, int frame, int layer = -1);
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int seb, int frame,
                         int anchor);

    // All pieces cut from one picture; and a frame at another size, in percent
    void DrawSebImg(Graphics& g, int x, int y, int seb, int img, int frame, int layer = -1);
    void DrawSebScale(Graphics& g, int x, int y, int seb, int frame, int scale);
    void DrawSebScaleLine(Graphics& g, int x, int y, int seb, int frame, int layer, int scale);

    void UseAllImages();
    void UnuseAllImages();

  private:
    struct Loading;

    void ReadLists(const JarInflater& archive);
    void Start(JarInflater archive);
    void Finish();
    void LoadImage(size_t index, const std::string& line);
    void LoadSeb(size_t index, const std::string& line);
    void LoadSound(size_t index, const std::string& line);
    void LoadPieces();
    Seb& GetSeb(int index) const;

    std::array<std::string, RES_MAX> listFile_;
    std::unique_ptr<Loading> loading_;
    int total_ = 0, done_ = 0;
    bool loaded_ = false;
};

}  // namespace morvo
