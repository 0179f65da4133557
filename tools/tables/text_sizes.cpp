/*
 * Measures texts of the game data in the font size and width of their boxes and reports those that
 * come out too large. CheckTextSizes walks through the tables and gives each text with its box to
 * TextSizes::Fits, which passes errors on to Sheets. The tables of Data must be filled before,
 * since the texts are read from there.
 */
#include <algorithm>

#include "checks.h"
#include "game/data/balloon_data.h"
#include "game/data/data.h"
#include "game/data/event_message_data.h"
#include "game/data/facility_data.h"
#include "game/data/hints_data.h"
#include "game/data/job_data.h"
#include "game/data/manual_data.h"
#include "game/data/mission_data.h"
#include "game/data/talk_data.h"
#include "game/data/tutorial_data.h"
#include "game/data/valuable_data.h"
#include "graphics/text_layout.h"
#include "sheets.h"

// Checks that every text fits its box in the game.
namespace game {
namespace {

// Width and height are in pixels. The short forms below rely on the order: {170, 26, 4, 10} is 170
// wide and 26 high, with a line space of 4 and font size 10.
struct Box {
    int width, height, lineSpace = 0, fontSize = 12;
};

// Replaces placeholders by examples, because the real names are only known in the game.
std::string Filled(std::string text) {
    // The search starts again from the beginning after each replacement, so repeated tags are
    // found, too; it ends because no example contains a tag.
    for (auto [tag, name] : {std::pair<std::string_view, std::string_view>{"<name>", "Wilhelmina"},
                             {"<0>", "Herring pie"},
                             {"<1>", "Wilhelmina"},
                             {"<2>", "Blacksmith"}})
        for (size_t at; (at = text.find(tag)) != text.npos;) text.replace(at, tag.size(), name);
    return text;
}

class TextSizes {
  public:
    explicit TextSizes(Sheets& sheets) : sheets_(sheets) {}

    void Fits(const BaseTable& table, int id, std::string_view column, const std::string& text,
              Box box) {
        morvo::TextLayout layout;
        morvo::Font font;
        font.SetSize(box.fontSize, false);
        layout.SetFont(font);
        // Just the width is given; the height that the text then takes is measured and compared
        // below.
        layout.SetSize(float(box.width), 0);
        layout.SetLineSpace(box.lineSpace);
        layout.SetText(Filled(text));
        int height = layout.GetHeight(), width = layout.GetTextWidth();
        if (height > box.height || width > box.width)
            sheets_.Complain(table, id, column,
                             fmt::format("'{}' needs {} x {} pixels, there are {} x {}", text,
                                         width, height, box.width, box.height));
    }

  private:
    Sheets& sheets_;
};

}  // namespace

void CheckTextSizes(Sheets& sheets) {
    TextSizes sizes(sheets);
    for (const TalkData& talk : Data::talkData)
        for (const std::string& page : talk.text)
            sizes.Fits(Data::talkData, talk.id, "text", page, {192, 68, 6});
    // The first two texts have boxes of different sizes. Further ones are not measured, and a step
    // with fewer simply ends the loop earlier.
    for (const TutorialData& step : Data::tutorialData)
        for (size_t i = 0; i < std::min<size_t>(step.explains.size(), 2); i++)
            sizes.Fits(Data::tutorialData, step.id, "explains", step.explains[i],
                       i == 0 ? Box{158, 24} : Box{170, 17});
    for (const EventMessageData& message : Data::eventMessageData)
        sizes.Fits(Data::eventMessageData, message.id, "text", message.text, {232, 69, 6});
    for (const ManualData& page : Data::manualData)
        for (const std::string& text : page.texts)
            sizes.Fits(Data::manualData, page.id, "texts", text, {196, 172, 4});
    for (const ValuableData& valuable : Data::valuableData)
        sizes.Fits(Data::valuableData, valuable.id, "explain", valuable.explain, {170, 26, 4, 10});
    for (const FacilityData& facility : Data::facilityData)
        sizes.Fits(Data::facilityData, facility.id, "explain", facility.explain, {106, 51, 4, 10});
    for (const JobData& job : Data::jobData)
        sizes.Fits(Data::jobData, job.id, "explain", job.explain, {205, 14, 0, 10});
    // Not const, because NewGame changes the record before its title is built.
    for (MissionData& errand : Data::missionData) {
        errand.NewGame();  // sets the largest number
        sizes.Fits(Data::missionData, errand.id, "name", errand.GetMissionTitle(), {198, 14});
    }
    for (const HintsData& hint : Data::hintsData)
        sizes.Fits(Data::hintsData, hint.id, "text", hint.text, {220, 64, 2});
    for (const BalloonData& balloon : Data::balloonData)
        sizes.Fits(Data::balloonData, balloon.id, "text", balloon.text, {90, 12, 0, 9});
}

}  // namespace game
