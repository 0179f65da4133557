// Accounts: which players can link a game to an account, and which data is public.
#include "service/server/accounts.h"

#include "players.h"

using namespace service;
using morvo::Bytes;

namespace {

// Adds to Players the requests that the game and its login page send. They go straight to
// AnswerVisit, without a network.
struct Accounts : Players {
    // The secret tells the service which player is asking; an empty one stands for a visitor who
    // is not known.
    std::string Post(const std::string& path, const std::string& secret, Pairs fields) {
        return AnswerVisit(service, {.path = "/ncmb/" + path,
                                     .fields = std::move(fields),
                                     .secret = secret,
                                     .address = folder.Path().string(),
                                     .isPost = true});
    }
    // Exchanges a value for a code of 32 characters that can be shown in a page. The index says
    // what the code is for, and a code for one use is not accepted for another.
    std::string Hide(const morvo::Identity& who, const std::string& value, const char* index) {
        return Post("getEncKeyOpenSSL.php", who.secret, {{"keyword1", value}, {"keyword2", index}});
    }
    // The answer is empty if this player has no account linked under the key.
    std::string AccountOf(const morvo::Identity& who, const std::string& key) {
        return Post("getUsrObjId.php", who.secret, {{"keyword1", key}});
    }
    // Opens a page in the browser. Its hidden fields are sent with the next form.
    std::string Browse(const morvo::Identity& who, const std::string& key, Pairs more) {
        // Inserting does not replace fields that the caller has already set. The code in keyword3
        // is made with the player's own secret, which is how the page knows the player although
        // the form itself is sent without a secret.
        more.insert({{"keyword2", key}, {"keyword3", Hide(who, who.friendId, "4")}});
        return Post("html/login.html", "", std::move(more));
    }
    static std::string HiddenIn(const std::string& page, const std::string& name) {
        size_t at = page.find("name=" + name + " value=\"");
        // The 13 characters are "name=" and the text between the name and its value, so for
        // "confirm" the code begins 20 characters after the match. Codes are 32 characters long.
        return at == page.npos ? "" : page.substr(at + name.size() + 13, 32);
    }
    // Linking takes two visits: the first sends name and password and gets a confirmation code,
    // the second sends that code back. The check between them expects a player whose name begins
    // with Ada and ends the test otherwise.
    void Link(const morvo::Identity& who, const std::string& key, const char* action) {
        std::string page =
            Browse(who, key, {{"name", "Granny"}, {"password", "herring & rye"}, {"do", action}});
        CAPTURE(page);
        REQUIRE(page.find("Is <b>" + std::string("Ada")) != page.npos);
        Browse(who, key, {{"confirm", HiddenIn(page, "confirm")}, {"do", "yes"}});
    }
};

}  // namespace

TEST_CASE("a game is linked to an account by its password and a confirmation") {
    Accounts all;
    morvo::Identity ada = all.Join("Ada"), adaToo = all.Join("Ada 2"),
                    mallory = all.Join("Mallory");
    const std::string key = "0123456789ab";
    CHECK(all.AccountOf(ada, key).empty());
    all.Link(ada, key, "new");
    std::string account = all.AccountOf(ada, key);
    CHECK(account.size() == 32);

    // Another player can use neither the key, which is part of addresses, nor the id of the
    // account.
    CHECK(all.AccountOf(mallory, key).empty());
    CHECK(all.Post("getUsrObjId.php", "", {{"keyword1", key}}).empty());
    CHECK(all.Hide(mallory, account, "3").empty());
    CHECK(all.Hide(ada, account, "3").size() == 32);
    // The migration requests take the id of the account as their body.
    Bytes body(account.begin(), account.end());
    const std::string move = "external_morvogame/morvogame_migration.php&mode=read";
    CHECK(all.Code(mallory, move, body) == ERROR_PARAM_NG);

    // The password alone links nothing, and a confirmation is valid once.
    Pairs login = {{"name", "granny"}, {"password", "herring & rye"}, {"do", "login"}};
    // The account was made as "Granny", and "granny" reaches the question too, so the case of a
    // name does not matter.
    std::string page = all.Browse(mallory, key, login);
    CHECK(page.find("Is <b>Mallory #" + mallory.friendId + "</b>") != page.npos);
    CHECK(all.AccountOf(mallory, key).empty());
    std::string confirm = Accounts::HiddenIn(page, "confirm");
    // Even a valid code links nothing if the answer is no.
    all.Browse(mallory, key, {{"confirm", confirm}, {"do", "no"}});
    CHECK(all.AccountOf(mallory, key).empty());

    // Two taps on a button have the same result as one, and phones add a space to a name.
    CHECK(page.find("Linked") == page.npos);
    // With the right password, asking for a new account under an existing name leads to the same
    // question as a login.
    for (const char* action : {"new", "login"}) {
        Pairs form = {{"name", "Granny "}, {"password", "herring & rye"}, {"do", action}};
        page = all.Browse(ada, key, form);
        confirm = Accounts::HiddenIn(page, "confirm");
        CHECK(confirm.size() == 32);
        // Both taps send the same code, and the second must also show that the game is linked.
        for (int taps = 0; taps < 2; taps++)
            CHECK(all.Browse(ada, key, {{"confirm", confirm}, {"do", "yes"}}).find("Linked") !=
                  page.npos);
    }
    // With a different password the name counts as taken. The form keeps the name, so the player
    // need not type it again.
    page =
        all.Browse(mallory, key, {{"name", "Granny"}, {"password", "another one"}, {"do", "new"}});
    CHECK(page.find("This name is taken") != page.npos);
    CHECK(page.find("value=\"Granny\"") != page.npos);

    // The id of an account cannot be sent in place of a confirmation.
    all.Browse(mallory, key, {{"confirm", all.Hide(mallory, account, "0")}, {"do", "yes"}});
    CHECK(all.AccountOf(mallory, key).empty());

    // Both devices find what one of them sends.
    all.Link(adaToo, key, "login");
    CHECK(all.AccountOf(adaToo, key) == account);
    // The answer is -99 as long as no device has sent anything to the account.
    CHECK(all.Get(adaToo, move, body) == "-99");
    std::string code = all.Get(ada, "migration.php&mode=start", Bytes{1, 2, 3});
    // Ada starts a migration and then files its code under the account. The other device reads
    // back her user id and that code, until she cancels the migration.
    CHECK(all.Get(ada, "external_morvogame/morvogame_migration.php&mode=start&pw=" + code, body) ==
          "1");
    std::string found = all.Get(adaToo, move, body);
    CHECK(found.starts_with(ada.userId + "," + code + ","));
    all.Get(ada, "migration.php&mode=cancel&pw=" + code);
    CHECK(all.Get(adaToo, move, body) == "-99");

    // Passwords can be guessed ten times; two of these attempts were for new accounts.
    for (int i = 0; i < 12; i++) {
        login["password"] = "guess " + std::to_string(i) + "....";
        page = all.Browse(mallory, key, login);
        // The eight guesses from 0 to 7 and the two earlier attempts make ten, so guess 8 is the
        // first to be refused without a verdict on the password.
        CHECK((page.find(i < 8 ? "is wrong" : "Too many") != page.npos));
    }
}

TEST_CASE("the ranking keeps the best score of an account") {
    Accounts all;
    morvo::Identity ada = all.Join("Ada");
    all.Link(ada, "key", "new");
    // The ranking takes the account as a code with index 3, not as the plain id.
    std::string account = all.Hide(ada, all.AccountOf(ada, "key"), "3");
    auto enter = [&](const char* score) {
        return all.Post("ranking/accessRankData.php", ada.secret,
                        {{"keyword2", account}, {"keyword3", "0"}, {"keyword4", score}});
    };
    CHECK(enter("500") == "1");
    // A lower score is accepted with the same answer, but the page must go on showing 500.
    CHECK(enter("300") == "1");
    // The page is asked for without a secret, since anyone may read the ranking.
    std::string page =
        AnswerVisit(all.service, {.path = "/web/ranking.php", .fields = {{"keyword3", "0"}}});
    CHECK(page.find("<td>1</td><td>Ada</td><td>500</td>") != page.npos);
}

TEST_CASE("texts for a player's pages, the player's devices, and the existing rankings") {
    Accounts all;
    morvo::Identity ada = all.Join("Ada");
    auto count = [&](const std::string& what) {
        // The name of the table is pasted into the query, so this helper is only for fixed texts.
        return all.service.players.Find("SELECT count(*) FROM " + what)->Int();
    };
    all.Link(ada, "key", "new");
    std::string id = all.AccountOf(ada, "key"), account = all.Hide(ada, id, "3");
    // Type 0 is valid in the test above. These lie below the range, above it, and beyond what 32
    // bits can hold; the last must not wrap round to a valid type.
    for (const char* type : {"-1", "10", "9999999999"})
        CHECK(all.Post("ranking/accessRankData.php", ada.secret,
                       {{"keyword2", account}, {"keyword3", type}, {"keyword4", "5"}}) == "");
    CHECK(count("web_scores") == 0);
    // Every call stores a code, but only 50 rows remain, so a player cannot fill the table.
    for (int i = 0; i < 60; i++) all.Hide(ada, "x", "0");
    CHECK(count("page_codes") == 50);

    // Together with "key" these rows make 20 links for Ada. Linking one more drops all of them and
    // leaves only the new one, which still leads to the same account.
    for (int i = 0; i < 19; i++)
        all.service.players.Ask("INSERT INTO links VALUES (?, ?, ?)", i, ada.friendId, id);
    all.Link(ada, "another", "login");
    CHECK(count("links") == 1);
    CHECK(all.AccountOf(ada, "another") == id);
}
