/*
 * Checks small classes for numbers, text, arrays and threads, mostly with values at their limits.
 * Positions in a text count characters, whereas encodings matter when text is turned into bytes or
 * back. Substrings and copies that go past the end throw. The thread test needs Jobs running, from
 * Init before the first thread to Finish after the last one has reported.
 */
#include "base/boxed.h"

#include <doctest/doctest.h>

#include <array>

#include "base/extensions.h"
#include "base/string_ex.h"
#include "base/system.h"
#include "base/thread.h"

using namespace morvo;

TEST_CASE("numbers and characters with their older names") {
    // Hexadecimal digits come out for a second argument of 10 as well as for 16.
    CHECK(JInteger::ToString(255, 10) == "ff");
    // A negative number is written as a minus sign and its magnitude. Here that is 2147483648,
    // which does not fit in an int.
    CHECK(JInteger::ToString(INT32_MIN, 16) == "-80000000");
    CHECK(JLong::ToString(-1, 2) == "-1");
    // No sign here: the 32 bits are shown as they are.
    CHECK(JInteger::ToHexString(-1) == "ffffffff");
    CHECK(JInteger::ToBinaryString(5) == "101");
    CHECK(JInteger::ToOctalString(8) == "10");
    CHECK(JInteger::ValueOf("12", 8) == 12);
    // Hexadecimal 80 is 128, which wraps to -128 in a signed byte.
    CHECK(JByte::ParseByte("80", 16) == -128);
    CHECK(JDouble::ParseDouble(" -0.1 ") == -0.1);
    CHECK(JInteger(5).Equals(JInteger(5)));
    // The type counts as well as the value.
    CHECK_FALSE(JInteger(5).Equals(JLong(5)));
    CHECK(JInteger(5).GetHashCode() == JInteger(5).GetHashCode());
    CHECK(JBoolean(true).ToString() == "True");
    CHECK(JBoolean(true).Equals(JBoolean(true)));
    CHECK_FALSE(JDouble(JDouble::NaN).Equals(JDouble(JDouble::NaN)));
    // The positive value would be one more than an int can hold, so the number stays negative.
    CHECK(JMath::Abs(INT32_MIN) == INT32_MIN);
    CHECK(JMath::Max(JDouble::NaN, 1.0) == 1);

    // A full-width digit is a digit, but a number written as an ideograph is not.
    CHECK(JCharacter::IsDigit(U'７'));
    CHECK_FALSE(JCharacter::IsDigit(U'七'));
    CHECK(JCharacter::ToUpperCase(U'é') == U'É');
    CHECK(JCharacter::IsLowerCase(U'я'));
    CHECK(JCharacter(u'日').ToString() == "日");
}

TEST_CASE("positions in a text count characters") {
    // The end is exclusive, so this takes characters 1, 2 and 3. Below, an end of 4 exceeds the
    // length of 3.
    CHECK(StringEx::SubstringJ("春のabc", 1, 4) == "のab");
    CHECK_THROWS_AS(StringEx::SubstringJ("abc", 2, 4), std::out_of_range);
    CHECK(StringEx::IndexOf("春の春", U'春', 1) == 2);
    // Searches backwards from position 1, so the match at 2 does not count.
    CHECK(StringEx::LastIndexOf("春の春", U'春', 1) == 0);
    CHECK(StringEx::LastIndexOf("春の春", U'春', -1) ==
          -1);  // nothing is before the first character
    CHECK(StringEx::LastIndexOf("春の春", U'夏') == -1);
    CHECK(StringEx::StartsWith("春の夏", "夏", 2));
    // An empty prefix matches even past the end, while "bcd" fails below because two characters
    // are left from position 1.
    CHECK(StringEx::StartsWith("abc", "", 10));
    CHECK_FALSE(StringEx::StartsWith("abc", "bcd", 1));
    CHECK(StringEx::EqualsIgnoreCase("ÉTÉ", "été"));
    CHECK(StringEx::ToUpperCase("été 春") == "ÉTÉ 春");
    CHECK(StringEx::ToLowerCase("ÉTÉ") == "été");
    CHECK(StringEx::SubstringJ("春のabc", 3) == "bc");
    CHECK(StringEx::CharAt("春の", 1) == U'の');
    CHECK_THROWS_AS(StringEx::CharAt("春の", 2), std::out_of_range);
    CHECK(StringEx::Length("春のabc") == 5);
    CHECK(StringEx::GetBytes("あA", "Shift_JIS") == std::vector<uint8_t>{0x82, 0xA0, 0x41});
    // The low byte comes first, and there is no byte order mark.
    CHECK(StringEx::GetBytes("あ", "UTF-16") == std::vector<uint8_t>{0x42, 0x30});
    CHECK_THROWS_AS(StringEx::GetBytes("a", "Runes"), std::invalid_argument);

    CHECK(JString::New("\x82\xa0\x41", "shift_jis") == "あA");
    // Start and length count bytes here, not characters: two bytes from position 1 make one
    // character.
    CHECK(JString::New("x\x82\xa0\x41", 1, 2, "Shift_JIS") == "あ");
    CHECK_THROWS_AS(JString::New("abc", 2, 2), std::out_of_range);
    // Escape sequences switch to characters of two bytes and back, so the last byte is read as
    // ASCII again.
    CHECK(JString::New("\x1b$B$\"\x1b(B!", "JIS") == "あ!");
    CHECK(JString::New("\xe9t\xe9", "ISO-8859-1") == "été");
    // Each byte outside ASCII gives its own replacement character, hence two.
    CHECK(JString::New("a\x82\xa0", "ASCII") == "a\uFFFD\uFFFD");
    // Codes of one and of two bytes share the lookup, and a result of 0 means that the code has no
    // character.
    const std::pair<int, char32_t> codes[] = {{0x41, 'A'},    {0xB1, U'ｱ'},    {0x8160, U'～'},
                                              {0x8740, U'①'}, {0x889F, U'亜'}, {0xED40, 0x7E8A},
                                              {0x80, 0},      {0xF040, 0},     {0x817F, 0}};
    for (auto [code, character] : codes) {
        CAPTURE(code);
        CHECK(JString::GetUnicode(code) == character);
    }
    CHECK(JString::ValueOf(true) == "True");
    CHECK(JString::ValueOf(-7) == "-7");
    CHECK(JString::ValueOf(U'春') == "春");
    CHECK(JString::ValueOf(static_cast<const int*>(nullptr)) == "null");

    CHECK(StringExtension::SeparateUpperCase("TownHallB") == "Town Hall B");
    CHECK(StringExtension::HeadToLowerCase("TownHall") == "townHall");
    // 3 is the width before the point, filled up with spaces, and 2 is the number of decimals.
    CHECK(Extensions::ToString(3.14159, 3, 2) == "  3.14");
    CHECK(Extensions::ToString(0.05, 1, 2) == "0.05");
    // The first version must be at least the second. The ending p2 does not disturb this, and
    // below a missing part counts as 0.
    CHECK(KitUtil::CheckKitVersion("5.6.4p2", "5.6.4"));
    CHECK(KitUtil::CheckKitVersion("2018.1", "2018.1.0"));
    CHECK_FALSE(KitUtil::CheckKitVersion("2017.4.10", "2018.1.0"));
}

TEST_CASE("a range can be copied to a place that overlaps it") {
    std::array numbers = {1, 2, 3, 4, 5};
    // Works as if the source were set aside first. A plain forward loop would spread the 1 over
    // the whole array.
    JSystem::Arraycopy(numbers, 0, numbers, 1, 4);
    CHECK(numbers == std::array{1, 1, 2, 3, 4});
    JSystem::Arraycopy(numbers, 1, numbers, 0, 4);
    CHECK(numbers == std::array{1, 2, 3, 4, 4});
    CHECK_THROWS_AS(JSystem::Arraycopy(numbers, 3, numbers, 0, 3), std::out_of_range);
    CHECK_FALSE(JSystem::GetProperty("colour"));
}

TEST_CASE("a running thread knows itself") {
    Jobs::Init();
    std::atomic<int> seen = 0;
    JThread thread;
    // The thread was declared before, so that its function can refer to it. Adding 1 makes seen
    // leave 0 in either case, so the wait ends; 2 means that the thread knew itself.
    thread = JThread([&] { seen = 1 + JThread::IsCurrentThread(thread); });
    CHECK_FALSE(JThread::IsCurrentThread(thread));
    CHECK(JThread::CurrentThread() == JThread::CurrentThread());
    CHECK_FALSE(JThread::IsCurrentThread(JThread()));
    thread.Start();
    // A thread can be started once.
    CHECK_THROWS_AS(thread.Start(), std::logic_error);
    while (seen == 0) JThread::Yield();
    CHECK(seen == 2);

    struct Counter : JRunnable {
        std::atomic<int>& sum;
        explicit Counter(std::atomic<int>& sum) : sum(sum) {}
        void Run() override { sum += 10; }
    };
    // The thread object is gone after this statement, but its run goes on. The wait for 2 + 10 + 5
    // = 17 ensures that both jobs are done before Finish and before seen, to which they refer,
    // goes away.
    JThread(std::make_shared<Counter>(seen)).Start();
    ThreadPool::QueueThread<int>([&](int n) { seen += n; }, 5);
    while (seen != 17) JThread::Yield();
    Jobs::Finish();
}
