/*
 * Loads a set of pictures, sprites and sounds from an archive, step by step, and draws the sprites
 * by index. ReadLists turns the text lists of the archive into lines by index, Start sizes the
 * item lists from them, and Step walks the lines and fills the places until its time is up. The
 * position of that walk is in loading_, which exists only while a load is under way. Once loaded_
 * is set, another Start is a second pass: it takes from the new archive just the entries that
 * begin with "../". The drawing methods look up the sprite and pass the work on to Seb or
 * Graphics.
 */
#include "graphics/resource_manager.h"

#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>

#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/image_atlas.h"
#include "graphics/image_pieces.h"
#include "graphics/picture_codec.h"
#include "graphics/renderer.h"
#include "graphics/seb.h"
#include "graphics/sound.h"
#include "host/host.h"
#include "io/jar_inflater.h"
#include "io/record_store.h"
#include "language/language.h"

namespace morvo {

namespace {

using Strings = List<std::string>;

constexpr std::array<const char*, ResourceManager::RES_MAX> kUsualLists = {
    "img.inf", "seb.inf", "snd.inf", "fig.inf", "act.inf", "tex.inf", "grp.inf"};

// Converts lines "index TAB entry" to a list by index. Lines without an index fill the gaps in
// their order.
Strings Arrange(const Strings& lines) {
    // The result has at least one place for each line, so the search for a gap further down cannot
    // run past the end. For "A", "3 TAB B" and "C" the length is 4: A gets 0, C gets 1, B gets 3,
    // and 2 stays empty.
    std::vector<int> indices;
    size_t length = lines.size();
    Strings entries;
    for (const std::string& line : lines) {
        size_t tab = line.find('\t');
        int index = tab == line.npos ? -1 : ParseInt(Trim(line.substr(0, tab)));
        if (index > 100'000) throw std::runtime_error(fmt::format("\"{}\": index too large", line));
        // A negative index counts as none, like a line without a tab.
        indices.push_back(std::max(index, -1));
        length = std::max(length, size_t(index + 1));
        std::string_view rest =
            tab == line.npos ? std::string_view(line) : std::string_view(line).substr(tab + 1);
        entries.emplace_back(Trim(rest.substr(0, rest.find('\t'))));
    }
    std::vector<bool> taken(length);
    // All given indices are marked before a gap is filled, so that a line without an index cannot
    // take a place that a later line claims.
    for (int index : indices)
        if (index >= 0) taken[index] = true;
    Strings result(length);
    size_t gap = 0;
    for (size_t i = 0; i < lines.size(); i++) {
        if (indices[i] < 0) {
            while (taken[gap]) gap++;
            indices[i] = int(gap);
            taken[gap] = true;
        }
        // If two lines give the same index, the later one wins.
        result[indices[i]] = entries[i];
    }
    return result;
}

// With language packs the list is read a second time, with the resource language off, to fill the
// places that are still empty. An error in the first reading reaches the caller; one in the second
// is only logged.
Strings ReadList(const JarInflater& archive, const std::string& name) {
    auto read = [&] {
        auto bytes = archive.GetData(name);
        return bytes ? Arrange(StringUtil::ToLines(AsText(*bytes))) : Strings();
    };
    Strings entries = read();
    if (Language::GetLanguagePackFolders().empty()) return entries;
    // The list of a language contains only the entries that differ from the normal list.
    struct Usual {
        Usual() { Language::SetUseResourceLanguage(false); }
        // This also runs when the reading throws; otherwise later files would be read without the
        // language.
        ~Usual() { Language::SetUseResourceLanguage(true); }
    } usual;
    try {
        Strings all = read();
        entries.resize(std::max(entries.size(), all.size()));
        for (size_t i = 0; i < all.size(); i++)
            if (entries[i].empty()) entries[i] = all[i];
    } catch (const std::exception& error) {
        Log::Error(name, error);
    }
    return entries;
}

bool IsFromSecondArchive(std::string_view entry) {
    return entry.starts_with("../") || entry.starts_with("..\\");
}

std::string FileName(std::string_view entry) {
    // The folders are dropped along with the "../": "../b/x.png,24" becomes "x.png,24". Other
    // entries keep their path.
    if (IsFromSecondArchive(entry)) entry.remove_prefix(entry.find_last_of("/\\") + 1);
    return std::string(entry);
}

struct ImageOptions {
    Image::Format format = Image::Format::Default;
    Image::Filter filter = Image::Filter::Default;
    int width = 0, height = 0, atlas = -1, queue = 0;
    bool box = false;
    std::string palette;
};

// Reads the options after the file name, which is parts[0]. The order of the tests matters: "box"
// and a palette with an x in its name must be recognized before the test for a size such as
// 320x240. An unknown option is only reported.
ImageOptions ReadOptions(const Strings& parts, const std::string& line) {
    ImageOptions options;
    for (size_t i = 1; i < parts.size(); i++) {
        std::string option = ToLower(parts[i]);
        size_t by = option.find('x');
        bool all = option.find_first_not_of("0123456789", 1) == option.npos;
        if (option == "bin" || option == "res") continue;  // no effect: decoded when first drawn
        if (option == "box")
            options.box = true;  // it is only a placeholder
        else if (option == "pt")
            options.filter = Image::Filter::Point;
        else if (option == "bi")
            options.filter = Image::Filter::Bilinear;
        else if (option == "tri")
            options.filter = Image::Filter::Trilinear;
        else if (option == "24")
            options.format = Image::Format::RGB24;
        else if (option == "565")
            options.format = Image::Format::RGB565;
        else if (option == "32")
            options.format = Image::Format::ARGB32;
        else if (option == "4444")
            options.format = Image::Format::ARGB4444;
        else if (option.ends_with(".pal"))
            options.palette = parts[i];
        else if (option.starts_with("q+") || option.starts_with("q-"))
            options.queue =
                ParseInt(std::string_view(option).substr(2)) * (option[1] == '-' ? -1 : 1);
        else if (option.starts_with("@"))
            options.atlas = option == "@" ? 0 : ParseInt(std::string_view(option).substr(1));
        else if (option.starts_with("a") && all)
            continue;  // movement of a picture in a balloon; read by the system for balloons
        else if (by != option.npos) {
            // A size with a leading e counts only in English, and the flag is also the number of
            // characters to skip: in e640x480 the x is at 4, and substr(1, 4 - 1) gives 640. It
            // must follow the normal size, as the last one read wins.
            bool english = option.starts_with("e");
            int width = ParseInt(std::string_view(option).substr(english, by - english));
            int height = ParseInt(std::string_view(option).substr(by + 1));
            if (!english || Language::English()) options.width = width, options.height = height;
        } else {
            ReportOnce(fmt::format("unknown picture option: {}", line));
        }
    }
    return options;
}

}  // namespace

// The state between two calls of Step: kind and index name the next line to load. secondPass is
// the value of loaded_ at the start and selects the entries to take.
struct ResourceManager::Loading {
    JarInflater archive;
    bool secondPass = false;
    int kind = 0;
    size_t index = 0;
};

ResourceManager::ResourceManager(const ListNames& names) {
    for (size_t i = 0; i < RES_MAX; i++) {
        listFile_[i] = names[i] ? names[i] : kUsualLists[i];
        if (!listFile_[i].empty() && listFile_[i].find('.') == std::string::npos)
            listFile_[i] += ".inf";
    }
}

ResourceManager::~ResourceManager() { Dispose(); }

// --- Loading

void ResourceManager::Load(std::vector<uint8_t> bytes) {
    JarInflater archive(std::move(bytes));
    // The lists are read first, because Start sizes img, seb and sound from them and the archive
    // is moved away.
    ReadLists(archive);
    Start(std::move(archive));
    Finish();
}
void ResourceManager::Load(std::string_view directory) {
    // The part from the last dot on is cut off, so "set.jar" opens the folder "set".
    JarInflater archive = JarInflater::OpenDirectory(directory.substr(0, directory.rfind('.')));
    ReadLists(archive);
    Start(std::move(archive));
    Finish();
}
void ResourceManager::Load(int rsId, int rcId) {
    const JarInflater& archive = OpenJarCache(rsId, rcId);
    ReadLists(archive);
    // ReadLists may call Dispose, which resets both numbers to -1, so they are set after it.
    // LoadImage needs them to give each picture its source, so they are set before Finish.
    rsId_ = rsId, rcId_ = rcId;
    Start(archive);
    Finish();
}

// The lines go through Arrange like those of a file, and the total for the progress is corrected.
// Call it before LoadStart, which sizes the item lists. A type out of range throws
// std::out_of_range.
void ResourceManager::SetLoadFileList(int type, const List<std::string>& lines) {
    auto& entries = list.at(size_t(type));
    total_ -= int(entries.size());
    entries = Arrange(lines);
    total_ += int(entries.size());
}

// Start adds a manager once, and Dispose, which the destructor also calls, removes it. A span from
// All is valid only until this list changes.
static std::vector<ResourceManager*> all;
std::span<ResourceManager* const> ResourceManager::All() { return all; }

void ResourceManager::LoadReady(std::vector<uint8_t> archive) {
    ReadLists(JarInflater(std::move(archive)));
}
void ResourceManager::LoadStart(std::vector<uint8_t> archive) {
    Start(JarInflater(std::move(archive)));
}
void ResourceManager::Finish() {
    while (!Step(1000)) {
    }
}

void ResourceManager::ReadLists(const JarInflater& archive) {
    // In a second pass the lists and items of the first one stay in use.
    if (loaded_) return;
    Dispose();
    for (size_t i = 0; i < RES_MAX; i++) {
        if (listFile_[i].empty() || !archive.Exist(listFile_[i])) continue;
        list[i] = ReadList(archive, listFile_[i]);
        total_ += int(list[i].size());
    }
}

void ResourceManager::Start(JarInflater archive) {
    if (std::ranges::find(all, this) == all.end()) all.push_back(this);
    img.resize(list[RES_IMAGE].size());
    seb.resize(list[RES_SEB].size());
    sound.resize(list[RES_SOUND].size());
    loading_ = std::make_unique<Loading>(Loading{std::move(archive), loaded_});
    done_ = 0;
}

// Returns false when the time is up and true when everything is done or no load was started. The
// time is checked only between lines, so one large file can exceed it.
bool ResourceManager::Step(int milliseconds) {
    if (!loading_) return true;
    int64_t end = Renderer::Now() + milliseconds;
    for (Loading& l = *loading_; l.kind < RES_MAX; l.kind++, l.index = 0)
        for (auto& lines = list[l.kind]; l.index < lines.size(); done_++) {
            // This check stands before index is advanced and leaves the loop without done_++, so
            // the next call resumes with the same line.
            if (Renderer::Now() > end) return false;
            size_t index = l.index++;
            const std::string& line = lines[index];
            // Skipped lines count in done_ too, through the increment of the loop, so that the
            // progress can reach total_.
            if (line.empty() || IsFromSecondArchive(line) != l.secondPass) continue;
            // If an option is wrong, the whole set fails. If a file is wrong, only that file fails.
            if (l.kind == RES_IMAGE) LoadImage(index, line);
            if (l.kind == RES_SEB) LoadSeb(index, line);
            if (l.kind == RES_SOUND) LoadSound(index, line);
        }
    // Both need the finished pictures, and LoadPieces also the archive, so they run before
    // loading_ is released.
    LoadPieces();
    GroupImages();
    loading_.reset();
    loaded_ = true;
    return true;
}

void ResourceManager::LoadImage(size_t index, const std::string& line) {
    Strings parts = StringUtil::Split(FileName(line), ",");
    ImageOptions options = ReadOptions(parts, line);
    auto bytes = loading_->archive.GetData(parts[0]);
    if (!bytes) return ReportOnce(fmt::format("loadImageに失敗:{}", parts[0]));
    if (!options.palette.empty())
        if (auto palette = loading_->archive.GetData(options.palette))
            OverwritePaletteData(*bytes, *palette);
    img[index] = Image::Create(std::move(*bytes), options.format, options.filter);
    img[index]->SetStandardResolution(options.width, options.height);
    if (recordNameBits_ & 1) img[index]->SetName(parts[0]);
    img[index]->RenderQueue = options.queue;
    // The function keeps only the address of the manager and the index. ReadImage looks up the
    // line and the record again, so these must stay in place as long as the picture may call it.
    if (rsId_ != -1) img[index]->SetSource([this, index] { return ReadImage(index); });
    img[index]->ImageAtlasId = options.atlas;
    img[index]->SetPlaceholder(options.box);
}

void ResourceManager::LoadSeb(size_t index, const std::string& line) {
    Strings parts = StringUtil::Split(FileName(line), ",");
    bool u = false, v = false;
    for (size_t i = 1; i < parts.size(); i++) {
        if (parts[i].empty()) throw std::runtime_error(fmt::format("\"{}\": empty option", line));
        u |= parts[i][0] == 'u';
        v |= parts[i][0] == 'v';
    }
    try {
        Ref<Seb>& set = seb[index];
        // The same file again. Only its frames are shared.
        for (size_t i = 0; i < index && !set; i++)
            if (seb[i] && StringUtil::Split(FileName(list[RES_SEB][i]), ",")[0] == parts[0])
                set = std::make_shared<Seb>(seb[i]);
        if (!set) {
            auto bytes = loading_->archive.GetData(parts[0]);
            if (!bytes) throw std::runtime_error("no such file");
            set = std::make_shared<Seb>(*bytes);
        }
        if (recordNameBits_ & 2) set->SetName(parts[0]);
        set->SetManager(this);
        // The mirroring belongs to this object and not to the shared frames, so one file can
        // appear plain and mirrored under two indices.
        set->Reverse(u, v);
    } catch (const std::exception& error) {
        ReportOnce(fmt::format("loadSebに失敗:{}: {}", parts[0], error.what()));
    }
}

// The sound does not come out of the archive but from a file under the content folder. "A.mld" is
// looked up as "a.ogg"; any other ending leaves the place null without a report.
void ResourceManager::LoadSound(size_t index, const std::string& line) {
    std::string name = ToLower(line);
    if (name.ends_with(".mld")) name.replace(name.size() - 4, 4, ".ogg");
    if (!name.ends_with(".ogg")) return;
    auto path = Host::Get().ContentDir() / loading_->archive.GetDirectory() / name;
    sound[index] = SoundBase::Load(path.string());
    if (recordNameBits_ & 4) sound[index]->SetName(name);
    if (sound[index]->GetState() == SoundBase::NO_DATA)
        ReportOnce(fmt::format("loadSoundに失敗:{}", name));
}

// Reads the extra file of each picture if the archive has one. LoadOptimize gets the whole list
// img, so all pictures must have been created before.
void ResourceManager::LoadPieces() {
    for (size_t i = 0; i < img.size(); i++) {
        if (!img[i]) continue;
        std::string name = GetOptionFile(FileName(list[RES_IMAGE][i]));
        if (!loading_->archive.Exist(name)) continue;
        try {
            img[i]->LoadOptimize(loading_->archive.GetData(name).value(), img);
        } catch (const std::exception& error) {
            ReportOnce(fmt::format("{}: {}", name, error.what()));
        }
    }
}

void ResourceManager::GroupImages() {
    std::map<int, std::vector<Ref<Image>>> groups;
    for (const auto& image : img)
        if (image && image->ImageAtlasId != -1) groups[image->ImageAtlasId].push_back(image);
    for (const auto& [id, images] : groups)
        ImageAtlasManager::GetInstance().ImageToAtlas(id, -1, images, nullptr);
}

// Items are disposed explicitly, since others may still hold references to them; the pictures in
// CustomImages are only released. With keepFileList the lines remain for a new LoadStart, whereas
// LoadReady would clear them.
void ResourceManager::Dispose(bool keepFileList) {
    std::erase(all, this);
    rsId_ = rcId_ = -1;
    for (auto& item : sound)
        if (item) item->Dispose();
    for (auto& item : seb)
        if (item) item->Dispose();
    for (auto& item : img)
        if (item) item->Dispose();
    sound.clear(), seb.clear(), img.clear();
    CustomImages.clear();
    loading_.reset();
    loaded_ = false;
    total_ = done_ = 0;
    if (!keepFileList)
        for (auto& lines : list) lines.clear();
}

void ResourceManager::UseAllImages() {
    for (auto& image : img)
        if (image) image->Use();
}
void ResourceManager::UnuseAllImages() {
    for (auto& image : img)
        if (image) image->Unuse();
}

// --- Archives of records

namespace {
struct JarCache {
    int rsId, rcId;
    // A separate allocation, so a reference from OpenJarCache stays valid when the vector grows.
    // It ends with CloseJarCache.
    std::unique_ptr<JarInflater> jar;
};
std::vector<JarCache> jars;
}  // namespace

const JarInflater& ResourceManager::OpenJarCache(int rsId, int rcId) {
    for (const JarCache& open : jars)
        if (open.rsId == rsId && open.rcId == rcId) return *open.jar;
    auto jar = std::make_unique<JarInflater>(RecordStore::ReadRecord(rsId, rcId));
    return *jars.emplace_back(rsId, rcId, std::move(jar)).jar;
}
void ResourceManager::CloseJarCache() { jars.clear(); }

// Repeats the palette step of LoadImage, without which the picture would come back in other
// colours. A missing file throws here, while LoadImage only reports it.
std::vector<uint8_t> ResourceManager::ReadImage(size_t index) const {
    const std::string& line = list[RES_IMAGE][index];
    Strings parts = StringUtil::Split(FileName(line), ",");
    const JarInflater& jar = OpenJarCache(rsId_, rcId_);
    auto bytes = jar.GetData(parts[0]);
    if (!bytes) throw std::runtime_error("no such file");
    std::string palette = ReadOptions(parts, line).palette;
    if (!palette.empty())
        if (auto colors = jar.GetData(palette)) OverwritePaletteData(*bytes, *colors);
    return std::move(*bytes);
}

void ResourceManager::LoadJarImages() {
    for (size_t i = 0; i < img.size(); i++) {
        if (!img[i]) continue;
        if (rsId_ != -1) {
            // Hands over the encoded bytes now; DisposeJarImages puts back the function that reads
            // them on demand.
            img[i]->SetSource(ReadImage(i));
        } else {
            img[i]->Use();
            img[i]->SetExpiration(false);
        }
    }
}
void ResourceManager::DisposeJarImages() {
    for (size_t i = 0; i < img.size(); i++) {
        if (!img[i]) continue;
        img[i]->Unuse();
        if (rsId_ != -1) img[i]->SetSource([this, i] { return ReadImage(i); });
        img[i]->SetExpiration(false);
    }
}

// --- Single things

Ref<Image> ResourceManager::LoadImage(std::span<const uint8_t> data, Image::Format format,
                                      Image::Filter filter) {
    return Image::Load(data, format, filter);
}
Ref<Seb> ResourceManager::LoadSeb(std::span<const uint8_t> data) {
    return std::make_shared<Seb>(data);
}
Ref<SoundBase> ResourceManager::LoadSound(std::string_view file, int format) {
    return format == SOUND_OGG ? SoundBase::Load(std::string(file)) : nullptr;
}

// --- Drawing

const Ref<Image>& ResourceManager::GetImage(int texId) const {
    // A custom picture counts only while it is set and not disposed; after that the normal one
    // shows again. The normal place can be null if its file was missing.
    auto custom = CustomImages.find(texId);
    if (custom != CustomImages.end() && custom->second && !custom->second->IsDisposed())
        return custom->second;
    return img[texId];
}

Seb& ResourceManager::GetSeb(int index) const {
    const Ref<Seb>& set = seb[index];
    if (!set) throw std::out_of_range(fmt::format("sprite set {} is empty", index));
    return *set;
}

// Here the frame number can be any number and is repeated. Only Seb itself has mirrored frames,
// starting with 10000.
static int Reduce(const Seb& set, int frame) { return frame % std::max(set.GetMaxFrame(), 1); }

void ResourceManager::DrawSeb(Graphics& g, float x, float y, int index) {
    GetSeb(index).Draw(g, x, y);
}
void ResourceManager::DrawSeb(Graphics& g, float x, float y, int index, int frame, int layer) {
    Seb& set = GetSeb(index);
    // Reduce turns frame 12 of 10 into 2. It also removes the offset of mirrored frames: 10003
    // with 8 frames is 3.
    set.Draw(g, x, y, Reduce(set, frame), layer);
}
void ResourceManager::DrawSebAnchor(Graphics& g, float x, float y, int index, int anchor) {
    GetSeb(index).DrawAnchor(g, x, y, anchor);
}
// The number of integers alone selects the overload: two are sprite and anchor, three put the
// frame between them, and four add the layer before the anchor.
void ResourceManager::DrawSebAnchor(Graphics& g, float x, float y, int index, int frame,
                                    int anchor) {
    Seb& set = GetSeb(index);
    set.DrawAnchor(g, x, y, Reduce(set, frame), anchor);
}
void ResourceManager::DrawSebAnchor(Graphics& g, float x, float y, int index, int frame, int layer,
                                    int anchor) {
    Seb& set = GetSeb(index);
    set.DrawAnchor(g, x, y, Reduce(set, frame), layer, anchor);
}
void ResourceManager::RenderSeb(Graphics& g, float x, float y, float depth, int index) {
    RenderSeb(g, x, y, depth, index, GetSeb(index).GetCurFrame());
}
void ResourceManager::RenderSeb(Graphics& g, float x, float y, float depth, int index, int frame,
                                int layer) {
    Seb& set = GetSeb(index);
    set.RenderLayer(g, x, y, depth, Reduce(set, frame), layer);
}
void ResourceManager::RenderSebAnchor(Graphics& g, float x, float y, float depth, int index,
                                      int anchor) {
    RenderSebAnchor(g, x, y, depth, index, GetSeb(index).GetCurFrame(), -1, anchor);
}
void ResourceManager::RenderSebAnchor(Graphics& g, float x, float y, float depth, int index,
                                      int frame, int anchor) {
    RenderSebAnchor(g, x, y, depth, index, frame, -1, anchor);
}
void ResourceManager::RenderSebAnchor(Graphics& g, float x, float y, float depth, int index,
                                      int frame, int layer, int anchor) {
    Seb& set = GetSeb(index);
    set.RenderAnchor(g, x, y, depth, Reduce(set, frame), layer, anchor);
}

void ResourceManager::DrawSebImg(Graphics& g, int x, int y, int index, int picture, int frame,
                                 int layer) {
    Seb& set = GetSeb(index);
    const Ref<Image>& image = img[picture];
    for (int i = 0; i < set.GetLayersNum(); i++) {
        auto s = set.GetSprite(Reduce(set, frame), i);
        if (!s || s->texId < 0 || (layer != -1 && layer != i)) continue;
        g.SetFlipMode(s->reverseU ? Graphics::FLIP_HORIZONTAL : Graphics::FLIP_NONE);
        g.DrawImage(image, x + s->transX, y + s->transY, s->u, s->v, s->w, s->h);
        // The flip mode belongs to g and would otherwise mirror whatever is drawn next.
        g.SetFlipMode(Graphics::FLIP_NONE);
    }
}

void ResourceManager::DrawSebScale(Graphics& g, int x, int y, int index, int frame, int scale) {
    DrawSebScaleLine(g, x, y, index, frame, -1, scale);
}
void ResourceManager::DrawSebScaleLine(Graphics& g, int x, int y, int index, int frame, int layer,
                                       int scale) {
    Seb& set = GetSeb(index);
    for (int i = 0; i < set.GetLayersNum(); i++) {
        auto s = set.GetSprite(Reduce(set, frame), i);
        // Zero sizes must be skipped, because the sizes are divisors below.
        if (!s || s->texId < 0 || !s->w || !s->h || (layer != -1 && layer != i)) continue;
        // The offset uses the scale that remains after rounding. With w 15, transX 20 and scale
        // 50, w becomes 7, 7 * 100 / 15 is 46, and the offset is 46 * 20 / 100 = 9, not 10.
        int w = s->w * scale / 100, h = s->h * scale / 100;
        g.DrawScaledImage(GetImage(s->texId), x + w * 100 / s->w * s->transX / 100,
                          y + h * 100 / s->h * s->transY / 100, w, h, s->u, s->v, s->w, s->h);
    }
}

}  // namespace morvo
