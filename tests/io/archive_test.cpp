/*
 * Checks how game files are found: in the content folder, in packed archives and in resources
 * built into an application, where loose files, language and screen density choose between
 * variants. The folder, the language hooks, the security setting and the display metrics are
 * static state shared between tests. So a test sets the folder first and puts the other settings
 * back when it is done.
 */
#include <doctest/doctest.h>

#include <fstream>

#include "base/display_metrics.h"
#include "base/errors.h"
#include "base/safe_file.h"
#include "io/asset_reader.h"
#include "io/encrypter.h"
#include "io/jar_inflater.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {
std::string Text(const std::optional<Bytes>& data) {
    return data ? std::string(data->begin(), data->end()) : "none";
}
// Makes en the current language for its lifetime. The destructor resets all hooks, also a convert
// that was set elsewhere.
struct English {
    English() {
        AssetReader::languageHooks.folders = [] { return std::vector<std::string>{"en"}; };
    }
    ~English() { AssetReader::languageHooks = {}; }
};
}  // namespace

TEST_CASE("an archive returns the variant for the current language and screen") {
    // Names are compared without case, and of two equal ones the later wins: the list has one
    // icon.png, and it holds "icon".
    JarInflater jar(PackArchive({{"Icon.png", ToBytes("old")},
                                 {"icon.png", ToBytes("icon")},
                                 {"img/a.png", ToBytes("a")},
                                 {"img/en/a.png", ToBytes("english")},
                                 {"img/drawable-mdpi/b.png", ToBytes("b")}}));
    CHECK(jar.GetFiles() == std::vector<std::string>{"icon.png", "img/a.png", "img/en/a.png",
                                                     "img/drawable-mdpi/b.png"});
    // The extension may differ as well: ICON.gif finds icon.png.
    CHECK(Text(jar.GetData("ICON.gif")) == "icon");
    CHECK(Text(jar.GetData("img/a.png")) == "a");
    CHECK(Text(jar.GetData("img/b.png")) == "b");
    CHECK(Text(jar.GetData("img")) == "none");
    CHECK(jar.GetSize("icon.png") == 4);
    // The hook also acts on an archive that is already open.
    English english;
    CHECK(Text(jar.GetData("img/a.png")) == "english");
}

TEST_CASE("a damaged archive is refused, at the latest when a damaged entry is opened") {
    Bytes whole = PackArchive({{"a", ToBytes("text")}, {"b", ToBytes("text")}});
    for (size_t size = 0; size < whole.size(); size++) {
        CAPTURE(size);
        // Each shorter prefix, the empty one included, has to fail in the constructor already.
        CHECK_THROWS_AS(JarInflater(Bytes(whole.begin(), whole.begin() + long(size))),
                        EOFException);
    }
    for (size_t at = 0; at < whole.size(); at++) {
        Bytes damaged = whole;
        // A flipped bit need not be noticed here, but it may only show as a MorvoException; an
        // exception of another type would leave the loop and fail the test.
        damaged[at] ^= 0x80;
        try {
            JarInflater jar(damaged);
            for (const std::string& name : jar.GetFiles()) jar.GetData(name);
        } catch (const MorvoException&) {
        }
    }
}

TEST_CASE("files of the content can be found and read") {
    TemporaryFolder folder;
    AssetReader::SetFolder(folder.Path());
    auto write = [&](const char* name, Bytes data, bool scramble) {
        // In this test the .dat files are scrambled and the others plain.
        if (scramble) Encrypter::Encode(data);
        WriteFileSafely(folder.Path() / name, data);
    };
    write("xls.dat", ToBytes("japanese"), true);
    write("en/xls.dat", ToBytes("english"), true);
    write("sound/list.txt", ToBytes("plain"), false);
    CHECK(Text(AssetReader::GetData("xls.dat")) == "japanese");
    CHECK(AssetReader::Exist("xls.dat"));
    CHECK(Text(AssetReader::GetData("missing.dat")) == "none");
    CHECK_THROWS_AS(AssetReader::GetData("../xls.dat"), IllegalFileException);

    JarInflater sound = JarInflater::OpenDirectory("sound");
    CHECK(Text(sound.GetData("list.inf")) == "plain");
    CHECK_FALSE(sound.Exist("other.inf"));
    write("sound/bell.ogg.bytes", ToBytes("b"), false);
    CHECK(sound.Exist("bell.ogg"));
    CHECK(sound.GetInputStream("bell.ogg")->Read() == 'b');

    // The archive with the same name as the folder contains more files. A language pack gets the
    // names of the entries.
    write("sound.dat", PackArchive({{"more.txt", ToBytes("more")}}), true);
    // Returns the name instead of the data, which shows that the hook gets more.txt and not the
    // requested more.inf. The destructor of english below clears it.
    AssetReader::languageHooks.convert = [](std::string_view name, Bytes) { return ToBytes(name); };
    CHECK(Text(JarInflater::OpenDirectory("sound").GetData("more.inf")) == "more.txt");

    English english;
    CHECK(Text(AssetReader::GetData("xls.dat")) == "english");
    // At 1.5 the hdpi folder comes first, then xhdpi, mdpi and ldpi. In each of them the language
    // variant goes before the neutral one, and the names without a density close the list.
    DisplayMetrics::Set(1.5f, 0, 0);
    CHECK(AssetReader::GetAccessFilesList("img/a.png") ==
          std::vector<std::string>{"img/drawable-hdpi/en/a.png", "img/drawable-hdpi/a.png",
                                   "img/drawable-xhdpi/en/a.png", "img/drawable-xhdpi/a.png",
                                   "img/drawable-mdpi/en/a.png", "img/drawable-mdpi/a.png",
                                   "img/drawable-ldpi/en/a.png", "img/drawable-ldpi/a.png",
                                   "img/en/a.png", "img/a.png"});
    DisplayMetrics::Set(1, 0, 0);
}

TEST_CASE("an archive can be built into an application, and its entries replaced by files") {
    TemporaryFolder folder;
    AssetReader::SetFolder(folder.Path());
    Bytes archive =
        PackArchive({{"a.txt", ToBytes("packed")}, {"b.txt", ToBytes("b")}, {"D.txt", {}}});
    // A resource is found by the middle of its name: Game2. in front and .bytes at the end don't
    // matter.
    JarInflater::Resources resources = {{"Game2.sound.dat.bytes", archive},
                                        {"Game2.other", ToBytes("no archive")}};
    JarInflater jar = JarInflater::OpenAssembly(resources, "sound.dat");
    CHECK(Text(jar.GetData("a.txt")) == "packed");
    // Written after the archive was opened, yet it is used: the folder is looked at on access, not
    // just on opening. The size follows the file, 8 for "replaced".
    WriteFileSafely(folder.Path() / "lib/sound/a.txt", ToBytes("replaced"));
    CHECK(Text(jar.GetData("a.txt")) == "replaced");
    CHECK(jar.GetSize("a.txt") == 8);
    // The request says d.txt, the file is D.txt. The entry's spelling in the archive leads to the
    // file, which matters where file names are case-sensitive.
    WriteFileSafely(folder.Path() / "lib/sound/D.txt", ToBytes("capital"));
    CHECK(Text(jar.GetData("d.txt")) == "capital");
    CHECK(jar.GetSize("b.txt") == 1);
    CHECK(jar.GetInputStream("b.txt")->Read() == 'b');
    CHECK_FALSE(jar.GetInputStream("c.txt"));

    CHECK_THROWS_WITH(JarInflater::OpenAssembly({}, "sound.dat"),
                      "No resource assmbly. \"sound.dat\"");
    // With security off, a plain archive in the folder can be read. It is used here because no
    // resources are given.
    AssetReader::SetSecurity(false);
    WriteFileSafely(folder.Path() / "sound.dat", archive);
    CHECK(Text(JarInflater::OpenAssembly({}, "sound.dat").GetData("b.txt")) == "b");
    AssetReader::SetSecurity(true);
    jar.Close();
    CHECK(jar.GetFiles().empty());

    WriteFileSafely(folder.Path() / "notes.bytes", ToBytes("n"));
    CHECK(JarInflater::CheckResourceAsStream("notes"));
    CHECK(JarInflater::GetResourceAsStream("lib/sound/a.txt")->Available() == 8);
    CHECK_FALSE(JarInflater::GetResourceAsStream("nothing"));
    // A backslash counts as a folder separator.
    CHECK(Text(AssetReader::GetCustomResource("lib\\sound", "a.txt")) == "replaced");
}
