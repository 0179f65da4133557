#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

#include "base/list.h"
#include "base/ref.h"
#include "graphics/image.h"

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
    enum { SOUND_MLD, SOUND_MMF, SOUND_SPF, SOUND_MIDI, SOUND_WAVE, SOUND_JET, SOUND_OGG };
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
    static std::span<ResourceManager* const> All();  // that have begun to load

    void Load(std::vector<uint8_t> archive);
    void Load(std::string_view directory);  // of the content
    // A record that holds an archive; pictures are read from there whenever they are drawn again.
    void Load(int rsId, int rcId);
    // The two halves of Load; Step loads for some milliseconds and says whether all is there.
    void LoadReady(std::vector<uint8_t> archive);
    void LoadStart(std::vector<uint8_t> archive);
    bool Step(int milliseconds);
    int GetProgTotal() const { return total_; }
    int GetProgNow() const { return done_; }
    int GetProgLevel() const { return total_ ? done_ * 100 / total_ : 0; }  // percent
    void Dispose(bool keepFileList = false);
    void SetLoadFileList(int type, const List<std::string>& lines);  // instead of the one read
    // Which things get the names of their files: 1 pictures, 2 sprite sets, 4 sounds
    ResourceManager& SetRecordNameBits(int bits) {
        recordNameBits_ = bits;
        return *this;
    }
    int GetRecordNameBits() const { return recordNameBits_; }

    // Single things; a sound needs the file and its kind, and only SOUND_OGG has one.
    static Ref<Image> LoadImage(std::span<const uint8_t> data,
                                Image::Format format = Image::Format::Default,
                                Image::Filter filter = Image::Filter::Default);
    static Ref<Seb> LoadSeb(std::span<const uint8_t> data);
    static Ref<SoundBase> LoadSound(std::string_view file, int format);

    const Ref<Image>& GetImage(int texId) const;

    // Without a frame the running one is drawn. After the last frame the first one follows.
    void DrawSeb(Graphics& g, float x, float y, int seb);
    void DrawSeb(Graphics& g, float x, float y, int seb, int frame, int layer = -1);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int anchor);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int frame, int anchor);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int frame, int layer, int anchor);
    // Sorts the layers by the depths that the sprite set holds.
    void RenderSeb(Graphics& g, float x, float y, float depth, int seb);
    void RenderSeb(Graphics& g, float x, float y, float depth, int seb, int frame, int layer = -1);
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int seb, int anchor);
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int seb, int frame,
                         int anchor);
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int seb, int frame, int layer,
                         int anchor);

    // All pieces cut from one picture; and a frame at another size, in percent
    void DrawSebImg(Graphics& g, int x, int y, int seb, int img, int frame, int layer = -1);
    void DrawSebScale(Graphics& g, int x, int y, int seb, int frame, int scale);
    void DrawSebScaleLine(Graphics& g, int x, int y, int seb, int frame, int layer, int scale);

    void UseAllImages();
    void UnuseAllImages();
    // Loads the pictures of a record, still encoded, or those of other sets ready to be drawn; and
    // drops them again.
    void LoadJarImages();
    void DisposeJarImages();
    // Archives of records stay open until the end of the frame.
    static const JarInflater& OpenJarCache(int rsId, int rcId);
    static void CloseJarCache();

  private:
    struct Loading;

    void ReadLists(const JarInflater& archive);
    void Start(JarInflater archive);
    void Finish();
    void LoadImage(size_t index, const std::string& line);
    void LoadSeb(size_t index, const std::string& line);
    void LoadSound(size_t index, const std::string& line);
    void LoadPieces();
    std::vector<uint8_t> ReadImage(size_t index) const;  // from the record
    void GroupImages();
    Seb& GetSeb(int index) const;

    std::array<std::string, RES_MAX> listFile_;
    std::unique_ptr<Loading> loading_;
    int total_ = 0, done_ = 0, recordNameBits_ = 255;
    int rsId_ = -1, rcId_ = -1;  // of the record
    bool loaded_ = false;
};

}  // namespace morvo
