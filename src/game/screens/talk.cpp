/*
 * Shows a character's speech in a window with a portrait and, for some speakers, a name. The
 * MakeTalkForm overloads all go through Make, which fills the argument into the pages and picks
 * the name before it builds the form. The form keeps one page index and one text layout: updates
 * advance the letters, and a select finishes the page, turns to the next one or closes the form.
 */
#include "base/config.h"
#include "base/string_util.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/data/chara_data.h"
#include "game/data/data.h"
#include "game/data/talk_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"
#include "game/ecs/worlds.h"
#include "game/progress/event_scripts.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/ostrel_system.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"

namespace game {
namespace {

constexpr int kPortraitCell = 140;

// A person speaks. The text appears letter by letter, one page after the other.
class Talk final : public SubForm {
  public:
    Talk(int charaIndex, morvo::List<std::string> pages, std::string name)
        : SubForm({.type = TYPE_TALK,
                   .right = SOFT_NONE,
                   .offsetY = 13,
                   .window = WINDOW_TALK,
                   .layer = LAYER_NOTICE}),
          chara_(Data::charaData.Get(charaIndex)),
          name_(std::move(name)),
          pages_(std::move(pages)) {
        text_.SetSize(192, 68);
        text_.SetSpeed(2000);
        text_.SetColor(AppData::Rgb(0x28, 0x28, 0x28));
        text_.SetLineSpace(6);
        text_.SetTextFormat(true);
        // Without pages the layout gets no text. The first select after its end then closes the
        // form, because page 1 is not below a size of 0.
        if (!pages_.empty()) text_.SetText(pages_[0]);
    }

  private:
    void OnUpdate() override {
        text_.Frame();
        // The mark advances also while letters are still appearing, though OnDraw shows it only at
        // the end of a page.
        Sprites().seb[RESCOM_SEB_PUSH]->Frame();
        if (Config::DEBUG_CMD && canvas_->CheckKeyState(KEY_0 << 6)) OnSelect();  // skips quickly
    }

    void OnSelect() override {
        if (!text_.IsEnd()) {
            text_.Flush();
            // The pause keeps a quick second tap from turning the page that was just completed. It
            // is longer on the last page, where the next select closes the talk: with 3 pages,
            // page_ 2 gives 500 and the others 300.
            IgnoreTouches(page_ + 1 == int(pages_.size()) ? 500 : 300);
        } else if (++page_ < int(pages_.size())) {
            text_.SetText(pages_[page_]);
        } else {
            Pop();
        }
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        text_.Draw(g, 17, 20);
        DrawPortrait(g, 38, 127);
        if (!name_.empty()) {
            g.SetColor(AppData::ColorBrown);
            g.DrawString(name_, winW_ / 2, 110, Graphics::ANCHOR_CENTER);
        }
        if (text_.IsEnd()) Sprites().DrawSeb(g, 204, 87, RESCOM_SEB_PUSH);
        GameView::AddTouch(ID_DLGCMD);
    }

    void DrawPortrait(Graphics& g, int x, int y) {
        constexpr int KING = 0, QUEEN = 2;  // pictures of the set com_2
        // Only the animated branch uses this. A character whose picture is KING is drawn as QUEEN
        // when the saved gender is 1.
        bool queen = chara_.img == KING && AppData::Saved(AppData::SAVEI_GENDER) == 1;
        if (chara_.isAnimation())
            return DrawChara(g, x, y, RESCOM2_SEB_CHARA_TALK_R, loopCounter_,
                             queen ? QUEEN : chara_.img, 100);
        ResourceManager& set = Sprites(AppData::RSRES_COM2);
        // A still portrait is one cell of a larger picture, with imgU and imgV as its column and
        // row. For a cell of 40 by 48, imgU 2 and imgV 1 cut from 80, 48. Without a cell nothing
        // is drawn.
        if (auto cell = set.seb[kPortraitCell]->GetSprite(0, 0))
            g.DrawImage(set.img[chara_.img], x + cell->transX, y + cell->transY,
                        cell->w * chara_.imgU, cell->h * chara_.imgV, cell->w, cell->h);
    }

    // Refers to an entry of Data::charaData, which has to outlive the form.
    const CharaData& chara_;
    std::string name_;
    morvo::List<std::string> pages_;
    TextLayout text_;
    int page_ = 0;
};

SubFormRef Make(int charaIndex, morvo::List<std::string> pages, std::string_view arg,
                int charaType) {
    for (std::string& page : pages) page = AppData::Replace(page, arg);
    std::string name;
    const Entity* king = OstrelSystem::GetKing(Worlds::Instance().Main);
    if (charaType == CharaData::TYPE_SPECIAL) name = Data::charaData.Get(charaIndex).name;
    // Comes after the special name and overrides it, so the ruler speaks under the king's own
    // name. Without a king the earlier result stays, and an empty name makes OnDraw leave the name
    // out.
    if (charaIndex == CharaData::ID_RULER && king) name = king->human().name;
    return std::make_shared<Talk>(charaIndex, std::move(pages), std::move(name));
}

}  // namespace

SubFormRef MakeTalkForm(int talkId, std::string_view arg) {
    const TalkData& talk = Data::talkData.Get(talkId);
    return Make(talk.charaId, talk.text, arg, Data::charaData.Get(talk.charaId).type);
}

// The same talk, but another character speaks.
SubFormRef MakeTalkForm(int talkId, int charaIndex, std::string_view arg) {
    const TalkData& talk = Data::talkData.Get(talkId);
    // The speaker's index decides the portrait and the name, while the type that decides whether a
    // special name is shown still comes from the talk's own character.
    return Make(charaIndex, talk.text, arg, Data::charaData.Get(talk.charaId).type);
}

SubFormRef MakeTalkForm(int charaIndex, std::string_view text, std::string_view arg,
                        int charaType) {
    // A tab in the text separates pages, so "a\tb" is spoken as two pages.
    return Make(charaIndex, StringUtil::Split(text, "\t"), arg, charaType);
}

}  // namespace game
