/*
 * Shows the news of the service as a list whose entries open a link. GetNewsData fetches the list
 * and the pictures that are missing, Store writes both to the data folder, and Remember reads the
 * stored list if the request failed. Both then go through ShowPictures, which completes the
 * pictures from storage and decodes them. The list is stored as the raw text of the service, so
 * ReadEntries parses it in either case.
 */
#include <set>

#include "app/canvas.h"
#include "base/log.h"
#include "base/string_util.h"
#include "game/common/colors.h"
#include "game/common/connect_form.h"
#include "game/online/morvo_service.h"
#include "game/screens/online/hidden_screens.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/text_layout.h"
#include "io/storage.h"
#include "language/language.h"
#include "service/request.h"

// News from the service: a banner, and two texts with a link each. They are stored for times
// without a connection.
namespace game {
namespace {

constexpr const char *PRE_DIR = "news/", *FILE_NAME = "news/news.bin";
constexpr int kBannerHeight = 48;

struct News {
    // ReadEntries fills the texts by position, so their order here is that of the fields in a
    // record. `picture` stays empty until it is downloaded or read from storage.
    struct Entry {
        std::string image, intro, banner, url;
        Bytes picture = {};
    };
    std::string list;
    List<Entry> entries;
};

// Records are separated by "|" and fields by "#": "p.png#A#B#C" gives image p.png, intro A, banner
// B and url C. A record with fewer than four fields is dropped, which also makes an empty text an
// empty list; further fields are ignored.
List<News::Entry> ReadEntries(std::string_view list) {
    List<News::Entry> entries;
    for (const std::string& record : StringUtil::Split(list, "|")) {
        List<std::string> fields = StringUtil::Split(record, "#");
        if (fields.size() >= 4) entries.push_back({fields[0], fields[1], fields[2], fields[3]});
    }
    return entries;
}

// The name comes from the service. It is used as a file name only if it contains no path.
std::string FileOf(const std::string& image) {
    // "a.png" becomes "news/a.png", while "../a.png" gives an empty string. Callers take the empty
    // string as a sign to neither read nor write a file.
    bool plain = !image.empty() && image[0] != '.' && image.find_first_of("/\\:") == image.npos;
    return plain ? PRE_DIR + image : "";
}

List<News::Entry> ReadKept() {
    // A missing file is treated like an empty list, as on the first start.
    Bytes list = Storage::Read(Storage::MEDIA_DATAFOLDER, FILE_NAME).value_or(Bytes());
    return ReadEntries({reinterpret_cast<const char*>(list.data()), list.size()});
}

// Asks only for pictures that are not stored yet.
Fetch<News> GetNewsData() {
    // The service gets the code without its hyphen, "zh-TW" as "zhTW".
    std::string language = StringUtil::Replace(Language::GetLanguageCode(), "-", "");
    // Names from the stored list whose picture file exists as well. The storage is searched before
    // the closure is made, and the closure takes the result with it as a copy.
    std::set<std::string> kept;
    for (const News::Entry& entry : ReadKept())
        if (std::string file = FileOf(entry.image);
            !file.empty() && Storage::Exists(Storage::MEDIA_DATAFOLDER, file))
            kept.insert(entry.image);
    return [kept, cgi = "com/cgi/getNews.php" + MakeQuery("lang", language)] {
        News news{.list = MorvoService::ConnectText(cgi), .entries = {}};
        news.entries = ReadEntries(news.list);
        // A picture that is already stored stays empty here, and ShowPictures reads it later. Each
        // missing one costs a request of its own.
        for (News::Entry& entry : news.entries)
            if (!entry.image.empty() && !kept.contains(entry.image))
                entry.picture =
                    MorvoService::Connect("com/cgi/getImgData.php" + MakeQuery("img", entry.image));
        return news;
    };
}

class NewsForm final : public SubForm {
    void OnInit() override {
        Online(*this, GetNewsData(), [this](std::optional<News> news) {
            // A failed request is not reported; the stored news takes its place. The notice below
            // appears only if that is empty too.
            news ? Store(*news) : Remember();
            list_.Show(int(entries_.size()));
            if (entries_.empty()) Notice("表示できるお知らせ情報がありません。", [this] { Pop(); });
        });
    }
    void Store(const News& news) {
        entries_ = news.entries;
        // Written even if the list is empty, so old news does not come back at the next start
        // without a connection.
        Storage::Write(Storage::MEDIA_DATAFOLDER, FILE_NAME,
                       {reinterpret_cast<const uint8_t*>(news.list.data()), news.list.size()});
        // Only pictures that were just downloaded are written. An empty one means that the file
        // exists already or that nothing came, and neither may overwrite a file.
        for (const News::Entry& entry : entries_)
            if (std::string file = FileOf(entry.image); !file.empty() && !entry.picture.empty())
                Storage::Write(Storage::MEDIA_DATAFOLDER, file, entry.picture);
        ShowPictures();
    }
    void Remember() {
        entries_ = ReadKept();
        ShowPictures();
    }
    void ShowPictures() {
        // Keeps what was downloaded and fills only the gaps. A picture that is not stored remains
        // empty.
        for (News::Entry& entry : entries_)
            if (std::string file = FileOf(entry.image); !file.empty() && entry.picture.empty())
                entry.picture = Storage::Read(Storage::MEDIA_DATAFOLDER, file).value_or(Bytes());
        // Adds an element for each entry, null included, so that one index fits both lists while
        // drawing. The list is not cleared first: OnInit leads here once for each form.
        for (const News::Entry& entry : entries_) banners_.push_back(ReadBanner(entry.picture));
    }
    // A picture that cannot be decoded is logged and becomes null, so that its entry still appears
    // with its texts.
    static Ref<Image> ReadBanner(const Bytes& picture) try {
        return picture.empty() ? nullptr : Image::Load(picture);
    } catch (const std::exception& error) {
        Log::Info("banner", error);
        return nullptr;
    }

    void OnSelect() override {
        if (list_.chosen()) Canvas::OpenBrowser(entries_[*list_.chosen()].url);
    }
    void OnDraw(Graphics& g) override {
        DrawWindow(g, "お知らせ", CLOSE_BUTTON);
        list_.Draw(g, 12, 30, [&](int i, int x, int y) {
            DrawBox(g, x, y, 212, kBannerHeight,
                    {AppData::DEF_COLOR_LIGHT_BROWN, AppData::ColorWhite});
            if (banners_[i]) g.DrawImage(banners_[i], x + 2, y + 2);
            g.SetColor(AppData::ColorBlack);
            g.DrawString(entries_[i].banner, x + 8, y + 6);
            g.DrawString(entries_[i].intro, x + 8, y + 26);
        });
    }

    List<News::Entry> entries_;
    List<Ref<Image>> banners_;
    ScreenList list_{*this, {.cellW = 212, .cellH = kBannerHeight, .gapY = 2, .height = 170}};
};

}  // namespace

SubFormRef CreateNews() { return std::make_shared<NewsForm>(); }

}  // namespace game
