/*
 * Runs the connect function as a job and brings its answers back to the form. Init starts the job,
 * and its apply step fills resultData_. The next Update sees that and calls Close, which turns an
 * exception into a text and pops the form. OnPop then shows the message or calls the result
 * function.
 */
#include "game/common/http_form.h"

#include "app/application.h"
#include "app/rodazivo.h"
#include "base/log.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/soft_labels.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/game_view.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "service/http.h"

namespace game {

bool HttpForm::Init() {
    MyFormBase::Init();
    SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_NONE);
    Start(Job<ResultData>{.fetch =
                              [connect = connectMethod_] {
                                  ResultData data;
                                  try {
                                      if (connect) connect(data);
                                      data.Succeed = true;
                                  } catch (...) {
                                      // The exception travels inside the data, so `apply` also
                                      // runs after a failure and the form can close. Answers added
                                      // before the exception are kept.
                                      data.Exception = std::current_exception();
                                  }
                                  return data;
                              },
                          .apply =
                              [form = std::weak_ptr(shared_from_this()), this](ResultData data) {
                                  // `this` may be used only while the form still exists, so this
                                  // test must come first.
                                  if (!form.expired())
                                      resultData_ = std::make_shared<ResultData>(std::move(data));
                              }},
          Lane::Service);
    return true;
}

bool HttpForm::Update() {
    MyFormBase::Update();
    if (resultData_) Close();
    return true;
}

void HttpForm::Close() {
    // Emptying the field keeps a later Update from closing the form twice.
    Ref<ResultData> data = std::exchange(resultData_, nullptr);
    if (data->Exception) try {
            std::rethrow_exception(data->Exception);
        } catch (const std::exception& error) {
            Log::Info("connection", error);
            // Must come before GetErrorText, which reads the error stored here.
            Http::SetError(&error);
            data->Error = Http::GetErrorText();
        }
    // Captures copies and not `this`, so it does not depend on the form's fields. If ProcessError
    // is false, `result` is called after a failure, too, and has to check Succeed.
    OnPop = [data, result = resultMethod_, tells = ProcessError && !data->Succeed](int) {
        if (tells)
            AppData::Push(MakeDialog(data->Error));
        else if (result)
            result(*data);
    };
    Pop();
}

void HttpForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    DrawConnect(g);
}

void HttpForm::DrawConnect(Graphics& g) {
    const GameView& view = GameView::GetInstance();
    int x = view.GetGameWidth() / 2, y = view.GetGameHeight() / 2;
    // The sign turns by 30 every 2 frames, so a full turn takes 24, and the dots repeat after 16.
    // Both divide 48, so nothing jumps when the count starts again.
    int frame =
        int(IApplication::GetCurrentApp().GetTotalFrames() % 48);  // the sign and the dots repeat
    g.PushOrigin(0, 0, false);
    if (Rodazivo::resource) {
        g.PushMatrix(Matrix::Scale(0.5f, 0.5f, 0, 0));
        Rodazivo::resource->DrawSeb(g, x, y, Rodazivo::CONNECTING);
        g.PushMatrix(Matrix::Rotate(frame / 2 * 30, 0, 0));
        Rodazivo::resource->DrawSeb(g, x, y, Rodazivo::CONNECTING_ANIM);
        g.PopMatrix();
        g.PopMatrix();
    }
    std::string text = "Transmission";
    g.PushFont(10);
    // Measured before the dots are added, or the text would move with each dot.
    x -= g.StringWidth(text) / 2 + 7;
    text.append(frame / 4 % 4, '.');
    g.DrawString(text, x, y - 42, Graphics::ANCHOR_LEFT, AppData::ColorWhite);
    g.PopFont();
    g.PopOrigin();
}

}  // namespace game
