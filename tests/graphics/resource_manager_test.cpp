/*
 * Builds small archives in memory, loads them into a ResourceManager and checks the pictures and
 * sprites by their numbers and by what they draw. The sprite files are written byte by byte, so
 * the helpers here also show the format that Seb reads. Text lists in an archive, img.inf and
 * seb.inf, decide which file goes to which place of the set, and a sprite finds its pictures by
 * their place. Further tests cover sets in records, animation, damaged input and the packed
 * content. Some settings are static and are put back at the end of a test, because they would
 * reach the tests after it.
 */
#include "graphics/resource_manager.h"

#include <doctest/doctest.h>

#include <cstdlib>
#include <filesystem>
#include <functional>

#include "expected_errors.h"
#include "graphics/fixture/screen.h"
#include "graphics/image.h"
#include "graphics/seb.h"
#include "host/host.h"
#include "host/png.h"
#include "io/asset_reader.h"
#include "io/jar_inflater.h"
#include "io/record_store.h"
#include "language/language.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

// Writes the high byte first. The size is already counted down when the shift uses it, so two
// bytes are shifted by 8 and then by 0: -3 becomes FF FD.
void Put(Bytes& out, int64_t value, int size) {
    while (size-- > 0) out.push_back(uint8_t(value >> 8 * size));
}

Bytes Text(std::string_view text) { return {text.begin(), text.end()}; }

Bytes Picture(int width, int height) {
    return EncodePng({width, height, std::vector<uint32_t>(size_t(width * height), 0xFF0000FF)});
}

// One layer: a piece of 4 x 2 that moves from x 0 to x 8 within 4 frames and then is mirrored.
Bytes Walker() {
    Bytes out;
    Put(out, 0xFF, 1);
    // Six frames need only three keys, because the place is interpolated between keys.
    for (int value : {1, 6, 3}) Put(out, value, 2);  // layers, frames, keys
    for (auto [frame, x, mirror] :
         {std::tuple(0, 0, 0), std::tuple(4, 8, 1), std::tuple(5, 8, 1)}) {
        // The y of -3 puts the piece above its origin, so the tests draw at y 3 to get it into the
        // top row.
        for (int value : {frame, 0, x, -3}) Put(out, value, 2);  // frame, picture, place
        Put(out, 0, 1);                                          // no blending
        for (int value : {1, 0, 4, 2}) Put(out, value, 2);       // source rectangle
        Put(out, mirror, 1);
    }
    return out;
}

}  // namespace

TEST_CASE("a set is loaded from its archive") {
    Screen screen(8, 4);
    ResourceManager set;
    // A number before the tab gives the place: a.png goes to 2, and b.png without a number goes to
    // 0. Place 1 stays empty. The u in seb.inf mirrors the sprite while it is loaded.
    set.Load(PackArchive({{"img.inf", Text("2\ta.png,bin\nb.png,bin,6x2")},
                          {"seb.inf", Text("1\twalker.seb\n3\twalker.seb,u")},
                          {"a.png", Picture(5, 4)},
                          {"b.png", Picture(3, 1)},
                          {"walker.seb", Walker()}}));
    // The lines below index into the list, so the test must stop here if it has another size.
    REQUIRE(set.img.size() == 3);
    CHECK(set.img[2]->GetWidth() == 5);
    CHECK(set.img[0]->GetHeight() == 1);  // uses the first free place
    CHECK_FALSE(set.img[1]);

    const Seb& walker = *set.seb[1];
    CHECK(walker.GetMaxFrame() == 6);
    // A quarter of the way from 0 to 8, for frame 1 of 4.
    CHECK(walker.GetSprite(1, 0)->transX == 2);
    CHECK(walker.GetSprite(5, 0)->reverseU);
    CHECK_FALSE(walker.GetSprite(6, 0));
    // This covers all frames: x from 0 to 8 + 4 = 12, and y from -3 to -1.
    CHECK(walker.GetBoundingRect() == Rect{0, -3, 12, 2});
    // In frame 1 the piece covers x 2 to 6; mirrored, that is -6 to -2.
    CHECK(walker.GetBoundingRect(10001) == Rect{-6, -3, 4, 2});  // mirrored about its middle
    CHECK(set.seb[3]->GetSprite(1, 0)->transX == -6);
    // A frame past the end throws here, while GetSprite gives null for it.
    CHECK_THROWS(walker.GetBoundingRect(6));
    CHECK_THROWS(set.seb[9]);
    // After the last frame the first one follows. Only the sprite itself has mirrored frames, with
    // numbers from 10000.
    auto look = [&](auto draw) { return screen.Draw(draw).substr(0, 8); };
    CHECK(look([&](Graphics& g) { set.DrawSeb(g, -1, 3, 1, 0); }) == "rrr.....");
    // 10002 is 1667 * 6, so DrawSeb comes back to frame 0 and does not mirror.
    CHECK(look([&](Graphics& g) { set.DrawSeb(g, -1, 3, 1, 10002); }) == "rrr.....");
    // Mirrored frame 0 covers x -4 to 0, and drawn at 5 that is 1 to 4.
    CHECK(look([&](Graphics& g) { set.seb[1]->Draw(g, 5, 3, 10000, -1); }) == ".rrrr...");

    set.Dispose();
    CHECK(set.img.empty());
}

TEST_CASE("a set can be loaded step by step, with another list, or one file at a time") {
    Screen screen(8, 4);
    Bytes archive = PackArchive(
        {{"img.inf", Text("a.png\nb.png")}, {"a.png", Picture(5, 4)}, {"b.png", Picture(3, 1)}});
    ResourceManager set;
    set.LoadReady(archive);
    CHECK(set.GetProgTotal() == 2);
    // The list is replaced between LoadReady and LoadStart, so a.png is not loaded although the
    // archive contains it.
    set.SetLoadFileList(ResourceManager::RES_IMAGE, {"b.png"});
    CHECK(set.GetProgTotal() == 1);
    // LoadStart loads nothing yet. The work is done by Step, which must be called until it returns
    // true.
    set.LoadStart(archive);
    CHECK(set.GetProgLevel() == 0);
    while (!set.Step(1000)) continue;
    CHECK(set.GetProgNow() == 1);
    CHECK(set.GetProgLevel() == 100);
    REQUIRE(set.img.size() == 1);
    set.UseAllImages();
    CHECK(set.img[0]->GetWidth() == 3);

    CHECK(ResourceManager::LoadImage(Picture(5, 4))->GetHeight() == 4);
    CHECK(ResourceManager::LoadSeb(Walker())->GetMaxFrame() == 6);
    CHECK_FALSE(ResourceManager::LoadSound("tune.mid", ResourceManager::SOUND_MIDI));
}

TEST_CASE("a set in a record loads its pictures from there when they are drawn") {
    Screen screen(8, 4);
    TemporaryFolder folder;
    RecordStore::Setup(folder.Path());
    // Replaces the record with an archive of the same names but another picture width. The number
    // of red pixels then tells which version of the record was drawn.
    auto write = [](int width) {
        RecordStore::WriteRecord(0, 1,
                                 PackArchive({{"img.inf", Text("a.png,q+5,@2")},
                                              {"seb.inf", Text("walker.seb")},
                                              {"a.png", Picture(width, 1)},
                                              {"walker.seb", Walker()}}));
    };
    write(3);
    ResourceManager set;
    // With the bits 2 the sprite keeps its name and the picture gets an empty one.
    set.SetRecordNameBits(2).Load(0, 1);
    CHECK(std::ranges::count(ResourceManager::All(), &set) == 1);
    CHECK(set.img[0]->GetName() == "");
    CHECK(set.seb[0]->GetName() == "walker.seb");
    CHECK(set.img[0]->RenderQueue == 5);
    CHECK(set.GetRecordNameBits() == 2);
    auto shown = [&] {
        return screen.Draw([&](Graphics& g) { g.DrawImage(set.img[0], 0, 0); }).substr(0, 6);
    };
    CHECK(shown() == "rrr...");
    write(5);
    // This keeps the picture data of the record as it is now, with width 5. UnuseAllImages drops
    // the old picture, and the next draw makes a new one from the kept data.
    set.LoadJarImages();
    set.UnuseAllImages();
    CHECK(shown() == "rrrrr.");
    write(2);
    // The kept data still has width 5, so the new record with width 2 is not seen yet.
    set.UnuseAllImages();
    CHECK(shown() == "rrrrr.");
    // Drops the kept data, so that the next draw goes back to the record and finds width 2.
    set.DisposeJarImages();
    CHECK(shown() == "rr....");
    // The record is opened once for all pictures of a frame.
    auto file = [] { return ResourceManager::OpenJarCache(0, 1).GetData("a.png"); };
    auto before = file();
    write(4);
    // The open archive does not notice that the record was written again. After CloseJarCache the
    // record is opened anew.
    CHECK(file() == before);
    ResourceManager::CloseJarCache();
    CHECK(file() != before);
    set.Dispose();
    CHECK(std::ranges::count(ResourceManager::All(), &set) == 0);
}

TEST_CASE("with auto animation, only drawn sets are animated, and they start again after a pause") {
    Screen screen(8, 4);
    ResourceManager set;
    set.Load(PackArchive({{"img.inf", Text("a.png")},
                          {"seb.inf", Text("walker.seb")},
                          {"a.png", Picture(5, 4)},
                          {"walker.seb", Walker()}}));
    Seb& walker = *set.seb[0];
    Seb::SetAutoAnimation(true);
    // One round as in a game: draw, advance the sprite, then close the frame for the automatic
    // animation. Two draws in a round still count as one step.
    auto update = [&](bool draws) {
        if (draws)
            for (int i = 0; i < 2; i++)  // drawn twice between two updates
                screen.Draw([&](Graphics& g) { set.DrawSeb(g, 0, 3, 0); });
        walker.Frame();
        Seb::ThisFrameRenderAnimation();
        return walker.GetCurFrame();
    };
    CHECK(update(true) == 1);
    CHECK(update(true) == 2);
    // Without a draw the frame stays at 2. The next draw starts again from frame 0, and the update
    // then moves it to 1.
    CHECK(update(false) == 2);
    CHECK(update(true) == 1);
    Seb::SetAutoAnimation(false);
    // Without auto animation Frame counts even if nothing was drawn: from 1 to 2 here, and to 3 in
    // the update below.
    walker.Frame();
    CHECK(update(true) == 3);
}

TEST_CASE("stretched bars, and depths that depend on the ground") {
    Screen screen(8, 4);
    // Three frames of one piece each: red, green and blue, one pixel high.
    Bytes bar;
    Put(bar, 0xFF, 1);
    for (int value : {1, 3, 3}) Put(bar, value, 2);
    for (int frame = 0; frame < 3; frame++) {
        // With -2 in place of a picture number, a colour and a size follow instead of a source
        // rectangle.
        for (int value : {frame, -2, 0, 0}) Put(bar, value, 2);
        Put(bar, 0, 1);
        Put(bar, std::array{0xFFFF0000, 0xFF008000, 0xFF0000FF}[size_t(frame)], 4);
        for (int value : {1, 1}) Put(bar, value, 2);
    }
    auto seb = std::make_shared<Seb>(bar);
    ResourceManager set;
    seb->SetManager(&set);
    CHECK(screen.Draw([&](Graphics& g) {
        // The outer pieces keep their length of one pixel, and the middle one fills the rest: 5 -
        // 1 - 1 = 3.
        seb->DrawHorizontalRect(g, 0, 1, 5, 2, 0);
        seb->DrawVerticalRect(g, 6, 0, 2, 4, 0);
    }) == "......rr"
          "rgggb.gg"
          "rgggb.gg"
          "......bb");
    // The depth is x, so red at 3 lies in front of blue at 1, although blue is drawn later. The
    // scale makes each piece four pixels wide but does not move it: red covers 3 to 6, and blue
    // shows only at 1 and 2.
    Seb::DepthMethod = [](float x, float) { return x; };
    CHECK(screen
              .Draw([&](Graphics& g) {
                  g.BeginGLRender(true);
                  g.PushMatrix(Matrix::Scale(4, 1, 0, 0));
                  seb->Render(g, 3, 0, 0);
                  seb->Render(g, 1, 0, 2);
                  g.EndGLRender(false);
              })
              .substr(0, 8) == ".bbrrrr.");
    // The function is static and would change the depths in later tests.
    Seb::DepthMethod = nullptr;
}

TEST_CASE("bars of three pieces and boxes of nine, from frames or from layers") {
    // Nine pieces of one pixel each, as frames of one layer and as layers of one frame.
    constexpr std::string_view kPieces = "rgbwmgbrw";
    // Both forms hold the same nine pieces. As frames, there is one layer with nine keys, one for
    // each frame. As layers, there is one frame, and each layer has its own count of one key.
    auto make = [&](bool layers) {
        Bytes data;
        Put(data, 0xFF, 1);
        Put(data, layers ? 9 : 1, 2), Put(data, layers ? 1 : 9, 2);
        if (!layers) Put(data, 9, 2);
        for (int i = 0; i < 9; i++) {
            if (layers) Put(data, 1, 2);
            for (int value : {layers ? 0 : i, int(Seb::TEXID_FRECT), 0, 0}) Put(data, value, 2);
            Put(data, 0, 1);
            Put(data, uint32_t(ColorOf(kPieces[size_t(i)])), 4);
            for (int value : {1, 1}) Put(data, value, 2);
        }
        return std::make_shared<Seb>(data);
    };
    Screen screen(5, 4);
    ResourceManager set;
    Ref<Seb> frames = make(false), layers = make(true);
    frames->SetManager(&set), layers->SetManager(&set);

    using Draw = std::function<void(Graphics&)>;
    // A bar uses three pieces from the given start, so start 3 gives w, m and g. A box takes its
    // pieces row by row, with the corners at 0, 2, 6 and 8. Corners and ends are never shrunk: a
    // bar of length 0 is still two pixels long, and a box of 1 x 1 covers 2 x 2.
    struct {
        const char* what;
        Draw fromFrames, fromLayers;
        std::string picture;
    } cases[] = {
        {"a bar", [&](Graphics& g) { frames->DrawHorizontal(g, 0, 1, 4, 0); },
         [&](Graphics& g) { layers->DrawHorizontalLayer(g, 0, 1, 4, 0, 0); },
         "....."
         "rggb."
         "....."
         "....."},
        {"the shortest bar", [&](Graphics& g) { frames->DrawHorizontal(g, 1, 0, 0, 3); },
         [&](Graphics& g) { layers->DrawHorizontalLayer(g, 1, 0, 0, 0, 3); },
         ".wg.."
         "....."
         "....."
         "....."},
        {"a column", [&](Graphics& g) { frames->DrawVertical(g, 2, 0, 4, 0); },
         [&](Graphics& g) { layers->DrawVerticalLayer(g, 2, 0, 4, 0, 0); },
         "..r.."
         "..g.."
         "..g.."
         "..b.."},
        {"a bar two pixels high",
         [&](Graphics& g) { frames->DrawHorizontalRect(g, 0, 1, 4, 2, 0); },
         [&](Graphics& g) { layers->DrawHorizontalRectLayer(g, 0, 1, 4, 2, 0, 0); },
         "....."
         "rggb."
         "rggb."
         "....."},
        {"a column three pixels wide",
         [&](Graphics& g) { frames->DrawVerticalRect(g, 1, 0, 3, 4, 0); },
         [&](Graphics& g) { layers->DrawVerticalRectLayer(g, 1, 0, 3, 4, 0, 0); },
         ".rrr."
         ".ggg."
         ".ggg."
         ".bbb."},
        {"a box", [&](Graphics& g) { frames->DrawRect(g, 0, 0, 5, 4, 0); },
         [&](Graphics& g) { layers->DrawRectLayer(g, 0, 0, 5, 4, 0, 0); },
         "rgggb"
         "wmmmg"
         "wmmmg"
         "brrrw"},
        {"the smallest box", [&](Graphics& g) { frames->DrawRect(g, 1, 1, 1, 1, 0); },
         [&](Graphics& g) { layers->DrawRectLayer(g, 1, 1, 1, 1, 0, 0); },
         "....."
         ".rb.."
         ".bw.."
         "....."},
    };
    for (const auto& c : cases) {
        CAPTURE(c.what);
        CHECK(screen.Draw(c.fromFrames) == c.picture);
        CHECK(screen.Draw(c.fromLayers) == c.picture);
    }
}

TEST_CASE("a damaged file leaves its place in the set empty, and the others are loaded") {
    ExpectedErrors errors;
    Screen screen(8, 4);
    Bytes cut = Walker();
    // A key has 18 bytes, so the file now ends inside the last one.
    cut.resize(cut.size() - 5);
    Bytes layers = Walker();
    // Byte 1 is the high byte of the layer count and the low byte stays 1, so the count is 0x7F01
    // = 32513.
    layers[1] = 0x7F;  // 32,000 layers
    struct {
        const char* name;
        Bytes seb;
    } broken[] = {{"cut off", cut}, {"empty", {}}, {"countless layers", layers}};
    for (const auto& b : broken) {
        CAPTURE(b.name);
        ResourceManager set;
        // The list names missing.png, but the archive has no such file. Its place must stay empty
        // rather than be closed up, since sprites refer to pictures by place.
        set.Load(PackArchive({{"img.inf", Text("missing.png\nbad.png\ngood.png")},
                              {"seb.inf", Text("bad.seb\ngood.seb")},
                              {"bad.png", Text("no picture")},
                              {"good.png", Picture(2, 2)},
                              {"bad.seb", b.seb},
                              {"good.seb", Walker()}}));
        CHECK_FALSE(set.img[0]);
        CHECK_FALSE(set.seb[0]);
        CHECK(set.seb[1]);
        // A picture that cannot be decoded is shown as a marked box. A picture that is missing in
        // the set is not shown.
        CHECK(screen.Draw([&](Graphics& g) { g.DrawImage(set.img[1], 0, 0); }) !=
              screen.Draw([](Graphics&) {}));
        // The good sprite takes its piece from picture 0, the missing one, so no red may appear.
        CHECK(screen.Draw([&](Graphics& g) { set.DrawSeb(g, 0, 3, 1, 0); }).find('r') ==
              std::string::npos);
    }
    // A list that cannot be read makes the whole load fail, unlike a single damaged file: a place
    // that is no number, a size with extra letters, and a place far too large.
    for (const char* list : {"x\ta.png", "1\ta.png,3xy", "999999999\ta.png"}) {
        CAPTURE(list);
        ResourceManager set;
        CHECK_THROWS(set.Load(PackArchive({{"img.inf", Text(list)}, {"a.png", Picture(1, 1)}})));
    }
    for (size_t size : {0, 3, 20, 60}) {
        Bytes archive = PackArchive({{"img.inf", Text("a.png")}, {"a.png", Picture(1, 1)}});
        archive.resize(size);
        CHECK_THROWS(ResourceManager().Load(archive));
    }
}

TEST_CASE("a list for one language changes only the entries that it contains") {
    Screen screen(8, 4);
    Host host;
    AssetReader::SetFolder(std::getenv("CONTENT_DIR"));
    Language::Init();
    // The pack makes fr the current language, so Load reads fr/img.inf as well as img.inf.
    REQUIRE(Language::SetLanguagePack("https://court.example/pack.csv",
                                      Text("@language,fr\n@appli,25\n")));
    ResourceManager set;
    // The French list has one entry without a number, which means place 0. It replaces sign.png
    // there, and tree.png at place 2 stays.
    set.Load(PackArchive({{"img.inf", Text("sign.png\n2\ttree.png")},
                          {"fr/img.inf", Text("french.png")},
                          {"sign.png", Picture(1, 1)},
                          {"french.png", Picture(3, 1)},
                          {"tree.png", Picture(5, 4)}}));
    // The set has read its lists by now. The language is put back before the checks, because a
    // failing REQUIRE would end the test and leave French set for the others.
    Language::SetLanguagePack("*Japanese");
    REQUIRE(set.img.size() == 3);
    CHECK(set.img[0]->GetWidth() == 3);
    CHECK(set.img[2]->GetWidth() == 5);
}

TEST_CASE("every piece of the packed sets is inside its picture") {
    Screen screen(64, 64);
    std::filesystem::path content = std::getenv("CONTENT_DIR");
    AssetReader::SetFolder(content);
    // Faults are collected as text, so that one run names all sprites that need work.
    std::string faults;
    int pieces = 0;
    for (const auto& file : std::filesystem::directory_iterator(content)) {
        std::string name = file.path().filename();
        if (!name.ends_with(".dat")) continue;
        if (name == "chara.dat" || name == "monster.dat") continue;  // their pictures change
        ResourceManager set;
        set.Load(AssetReader::GetData(name).value());
        // One counter goes through all frames and layers. With 3 layers, i = 7 is frame 2, layer
        // 1. The test for null comes first in the condition, because places in a set can be empty.
        for (const auto& seb : set.seb)
            for (int i = 0; seb && i < seb->GetMaxFrame() * seb->GetLayersNum(); i++) {
                auto sprite = seb->GetSprite(i / seb->GetLayersNum(), i % seb->GetLayersNum());
                // A negative picture number means that the piece uses no picture, such as a filled
                // rectangle.
                if (!sprite || sprite->texId < 0) continue;
                const Image* image = set.img[size_t(sprite->texId)].get();
                if (!image || sprite->u + sprite->w > image->GetWidth() ||
                    sprite->v + sprite->h > image->GetHeight())
                    faults += name + " " + seb->GetName() + "\n";
                pieces++;
            }
    }
    CHECK(faults == "");
    // Without this, a folder with no sets in it would pass as well, since it has no faults.
    CHECK(pieces > 1000);
}
