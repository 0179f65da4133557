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

// A resource set: the pictures, sprites and sounds of an archive, by index. If one cannot be read,
// its place stays empty and the error is logged.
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
    // The names of the lists inside the archive. Null means the default name, "" means that there
    // is none.
    using ListNames = std::array<const char*, RES_MAX>;

    List<Ref<Image>> img;
    List<Ref<Seb>> seb;
    List<Ref<SoundBase>> sound;
    std::array<List<std::string>, RES_MAX> list;       // the line for each index
    std::unordered_map<int, Ref<Image>> CustomImages;  // replace the pictures with this index

    ResourceManager() : ResourceManager(ListNames{}) {}
    explicit ResourceManager(const ListNames& names);
    ~ResourceManager();
    ResourceManager(const ResourceManager&) = delete;
    static std::span<ResourceManager* const> All();  // those that have started to load

    void Load(std::vector<uint8_t> archive);
    void Load(std::string_view directory);  // a folder of the content
    // Loads an archive from a record. Pictures are read from there again whenever necessary.
    void Load(int rsId, int rcId);
    // The two parts of Load. Step loads for some milliseconds and tells whether everything is
    // loaded.
    void LoadReady(std::vector<uint8_t> archive);
    void LoadStart(std::vector<uint8_t> archive);
    bool Step(int milliseconds);
    int GetProgTotal() const { return total_; }
    int GetProgNow() const { return done_; }
    int GetProgLevel() const { return total_ ? done_ * 100 / total_ : 0; }  // in percent
    void Dispose(bool keepFileList = false);
    void SetLoadFileList(int type, const List<std::string>& lines);  // replaces the one read
    // The types of things that get the names of their files: 1 pictures, 2 sprites, 4 sounds
    ResourceManager& SetRecordNameBits(int bits) {
        recordNameBits_ = bits;
        return *this;
    }
    int GetRecordNameBits() const { return recordNameBits_; }

    // For single things. For a sound pass the file and its type; only SOUND_OGG has a file.
    static Ref<Image> LoadImage(std::span<const uint8_t> data,
                                Image::Format format = Image::Format::Default,
                                Image::Filter filter = Image::Filter::Default);
    static Ref<Seb> LoadSeb(std::span<const uint8_t> data);
    static Ref<SoundBase> LoadSound(std::string_view file, int format);

    const Ref<Image>& GetImage(int texId) const;

    // Without `frame` the current frame is drawn. After the last frame the first one follows.
    void DrawSeb(Graphics& g, float x, float y, int seb);
    void DrawSeb(Graphics& g, float x, float y, int seb, int frame, int layer = -1);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int anchor);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int frame, int anchor);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int frame, int layer, int anchor);
    // Sorts the layers by the depths in the sprite.
    void RenderSeb(Graphics& g, float x, float y, float depth, int seb);
    void RenderSeb(Graphics& g, float x, float y, float depth, int seb, int frame, int layer = -1);
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int seb, int anchor);
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int seb, int frame,
                         int anchor);
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int seb, int frame, int layer,
                         int anchor);

    // Draws all parts with another picture; and a frame with another scale in percent
    void DrawSebImg(Graphics& g, int x, int y, int seb, int img, int frame, int layer = -1);
    void DrawSebScale(Graphics& g, int x, int y, int seb, int frame, int scale);
    void DrawSebScaleLine(Graphics& g, int x, int y, int seb, int frame, int layer, int scale);

    void UseAllImages();
    void UnuseAllImages();
    // Loads the pictures of a record in encoded form, or those of other sets completely.
    // DisposeJarImages frees them again.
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
