// Groups of small functions, each with a table or a few lines.
#include <doctest/doctest.h>

#include <set>

#include "base/array_pool.h"
#include "base/arrays.h"
#include "base/bit_util.h"
#include "base/boxed.h"
#include "base/cache_array.h"
#include "base/calendar.h"
#include "base/cell_util.h"
#include "base/class_name.h"
#include "base/deref.h"
#include "base/errors.h"
#include "base/extensions.h"
#include "base/log.h"
#include "base/morvo_math.h"
#include "base/random.h"
#include "base/safe_file.h"
#include "base/system.h"
#include "base/thread.h"
#include "temporary_folder.h"

using namespace morvo;
using doctest::Approx;

TEST_CASE("numbers of all kinds") {
    // Both columns are double so that results of every type fit into one table. The float row
    // therefore expects 0.1f, which is not equal to 0.1. JFloat::MIN_VALUE is the most negative
    // float, and Min prefers a number to NaN. On, Off and Check take a mask, not a position: 4
    // with mask 3 gives 7.
    const std::pair<double, double> cases[] = {
        {JByte(-5).ByteValue(), -5},
        {JShort(300).ShortValue(), 300},
        {JInteger(7).IntValue(), 7},
        {double(JLong(1ll << 40).LongValue()), 1099511627776},
        {JFloat(0.1).FloatValue(), 0.1f},
        {JDouble::ValueOf("0.1").DoubleValue(), 0.1},
        {JCharacter(u'a').CharValue(), 97},
        {JFloat::MIN_VALUE, -3.4028234663852886e38},
        {JMath::Min(2, -1), -1},
        {JMath::Min(JDouble::NaN, 1.0), 1},
        {JMath::Ceil(-1.5), -1},
        {JMath::Floor(-1.5), -2},
        {JMath::ToRadians(180), JMath::PI},
        {JMath::ToDegrees(JMath::PI), 180},
        {JMath::Sin(0) + JMath::Cos(0) + JMath::Tan(0) + JMath::Sqrt(16), 5},
        {Extensions::GetDecimals(-2.75), -0.75},
        {MorvoMath::Cbrt(-8), -2},
        {float(JMath::Sin(MorvoMath::PI / 2)), 1},
        {ParseByte("-128"), -128},
        {BitUtil::On(4, 3), 7},
        {BitUtil::Off(7, 3), 4},
        {BitUtil::Check(6, 1), 0},
        {Div(7, 2) + Mod(7, 2), 4},
        {KitUtil::GetZentHeapSize() + KitUtil::GetZentUsedSize(), 0},
    };
    for (int i = 0; auto [value, expected] : cases) {
        CAPTURE(i++);
        CHECK(value == expected);
    }
    CHECK(JDouble(JDouble::NEGATIVE_INFINITY).IsInfinite());
    // NaN is not equal to anything, so it cannot be a row of the table above.
    CHECK(JDouble::IsNaN(JMath::Sqrt(-1)));
    CHECK_FALSE(JFloat(1).IsNaN());
    CHECK(JBoolean(true).BooleanValue());
    CHECK(JCharacter::IsUpperCase(U'É'));

    JRandom a(7), b(0);
    b.SetSeed(7 + (1ll << 32));  // only the lower half is used
    // Both generators must stay in step for every draw, and the bound itself is never drawn.
    for (int i = 0; i < 100; i++) {
        int n = a.NextInt(5);
        CHECK(n == b.NextInt(5));
        CHECK((n >= 0 && n < 5));
    }
    CHECK(a.NextLong() < INT32_MAX);
    CHECK_THROWS_AS(a.NextInt(0), std::domain_error);
}

TEST_CASE("cells, directions and distances") {
    using namespace CellUtil;
    // The radius is counted in steps along the axes: (2, 1) is 3 steps away and inside, (2, 2) is
    // 4 steps away and outside, though its straight distance is below 3. A cell includes its first
    // pixel but not the next cell's: with a size of 24, 23.9 is in row 0 and 48 in row 2.
    const std::pair<int, int> cases[] = {
        {CalcCellsNum(3), 8},
        {MeasureManhattanDistance(0, 0, -2, 3), 5},
        {IsInRadius(0, 0, 2, 1, 3), true},
        {IsInRadius(0, 0, 2, 2, 3), false},
        {Coordinate::TopViewToCellLocation(-0.5f, 23.9f, 24, 24).y, 0},
        {Coordinate::TopViewToCellLocation(24, 48, 24, 24).y, 2},
        {Coordinate::IsometricToTopViewY(-13, 0), 6},
        {Coordinate::TopViewToIsometricX(1, 2), -1},
        {Coordinate::TopViewToIsometricY(1, 2), 1},
        {Direction::IsUpOrDown(Direction::DOWN), true},
        {Direction::IsRightOrLeft(Direction::DOWN), false},
        {Direction::Invert(Direction::END), Direction::DOWN},
        {RectUtil::GetRangeRect(5, 5, 2, 1, 1).width, 4},
    };
    for (int i = 0; auto [value, expected] : cases) {
        CAPTURE(i++);
        CHECK(value == expected);
    }
    std::set<int> columns, rows;
    // With 200 draws it is practically impossible that one of the three columns is missed.
    for (int i = 0; i < 200; i++) {
        columns.insert(RectUtil::RandomX({4, 0, 2, 1}));
        rows.insert(RectUtil::RandomY({4, 0, 2, 1}));
    }
    // The far edge belongs to the range: 4 + 2 = 6 can be drawn, and so can row 0 + 1 = 1.
    CHECK(columns == std::set<int>{4, 5, 6});
    CHECK(rows == std::set<int>{0, 1});
    CHECK(Vector3{3, 0, 4}.Magnitude() == 5);
    // A vector without length stays zero instead of turning into NaN.
    CHECK(Vector3{}.Normalized() == Vector3{});
    CHECK(Vector3::Distance({1, 1, 1}, {1, 1, 3}) == 2);

    CHECK(MorvoMath::CheckLineCrossRough({0, 0}, {2, 0}, {1, 5}, {1, 0}));
    CHECK_FALSE(MorvoMath::CheckLineCrossRough({0, 0}, {2, 0}, {3, 5}, {4, 0}));
    // A segment that ends on the line at y = 0 crosses it; one that ends at y = 1 does not.
    CHECK(MorvoMath::CheckLineCrossLeftRight({0, 0}, {2, 0}, {1, 5}, {1, 0}));
    CHECK_FALSE(MorvoMath::CheckLineCrossLeftRight({0, 0}, {2, 0}, {1, 5}, {1, 1}));
}

TEST_CASE("lists with their older names") {
    ArrayBuilder<int> builder;
    // Here the number in parentheses is a size: three zeros and one zero.
    List<int> copy(3), one(1);
    builder.Append(1).Append(2);
    builder.CopyArrayTo(copy);
    // Only the appended part is copied, so the last element keeps its 0.
    CHECK(copy == List<int>{1, 2, 0});
    CHECK_THROWS_AS(builder.CopyArrayTo(one), std::out_of_range);
    builder.Reset();
    // Fills the builder to its limit of 256. Without the Reset before it, the two earlier values
    // would make it throw too soon.
    for (int i = 0; i < 256; i++) builder.Append(i);
    CHECK_THROWS_WITH(builder.Append(0), "Out of buffer range.");

    CHECK(Lib::CreateIntTripleArray(1, 2, 1, 5)[0][1] == List<int>{5});
    // The counter reveals the order of filling: the rows get 0, 1 and 2, 3. The list built without
    // a function does not use it, so the next one begins at 4.
    int next = 0;
    CHECK(Lib::CreateDoubleArray(2, 2, [&] { return next++; })[1] == List<int>{2, 3});
    CHECK(Lib::CreateDoubleArray<int>(1, 2)[0] == List<int>{0, 0});
    CHECK(Lib::CreateArray(2, [&] { return next++; }) == List<int>{4, 5});
    Lib::ArrayChange(copy, 0, 1);
    CHECK(copy == List<int>{2, 1, 0});
    Lib::ArrayInit(copy, 4);
    CHECK(Lib::Sum(copy) == 12);
    Lib::InitArray(copy, 1);
    // InitArray has replaced each 4 by 1, so the search finds nothing and returns -1.
    CHECK(Lib::Search(copy, 4) == -1);
    CHECK(Lib::Min(1, 2) + Lib::Max(1, 2) == 3);
    Lib::Frame();
    // The counter is shared by the whole program, so this holds only while nothing else calls
    // Lib::Frame before.
    CHECK(Lib::frame_ == 1);

    CacheArray<char> cache;
    // The contents go from abc to axbc, yxbc and, reversed, cbxy; removing index 1 leaves cxy.
    for (char c : {'a', 'b', 'c'}) cache.Add(c);
    cache.Insert(1, 'x');
    cache.SetElementAt('y', 0);
    cache.Reverse();
    cache.RemoveAt(1);
    CHECK(std::string(cache.begin(), cache.end()) == "cxy");
    CHECK(cache.FirstElement() == 'c');

    // Here the number only reserves space, as the size is 3 after three calls of Add. The same
    // goes for VList below, which holds a single element after one.
    FastVector<int> fast(4);
    fast.Add(3), fast.Add(1), fast.Add(3);
    // The value comes first, then the index, which gives 3, 2, 3.
    fast.SetElementAt(2, 1);
    CHECK(fast.FirstElement() == 3);
    CHECK(fast.LastIndexOfFast(3) == 2);
    CHECK(fast.ContainsFast(2));
    fast.TrimToSize();
    CHECK(fast.ToString().ends_with(":size=3"));
    VList<int> list(5);
    list.AddElement(3);
    CHECK(list == List<int>{3});
    Vector<int> vector = {1, 2};
    vector.EnsureCapacity(10);
    CHECK(vector.Capacity() >= 10);
    vector.TrimToSize();
    vector.SetElementAt(5, 1);
    CHECK(vector.FirstElement() + vector.LastElement() == 6);
    // Growing fills up with zeros.
    vector.SetSize(3);
    CHECK(vector.ToArray() == List<int>{1, 5, 0});
}

TEST_CASE("random choices") {
    // A fixed seed makes the draws repeatable, so the tolerances below cannot fail by chance from
    // one run to the next.
    Random::Seed(3);
    int hits = 0, many = 0;
    for (int i = 0; i < 10000; i++) {
        // 500 in 1000 is half of the 10000 draws, and 9000 in 10000 gives about 9000 hits.
        hits += Random::Hits1000(500);
        many += Random::Hits10000(9000);
        int chosen = Random::Choose(50, 7, 9);
        REQUIRE((chosen == 7 || chosen == 9));
    }
    CHECK(hits == Approx(5000).epsilon(0.05));
    CHECK(many == Approx(9000).epsilon(0.05));
    // The ends of the scale leave nothing to chance: 0 cannot hit, and 10000 in 10000 cannot miss.
    CHECK_FALSE(Random::Hits1000(0));
    CHECK(Random::Hits10000(10000));
}

TEST_CASE("errors have one text for developers and another one for players") {
    NotPermitException refused(NotPermitException::PermissionType::Storage, "disk");
    CHECK(refused.DisplayMessage().ends_with("<br>disk"));
    CHECK(refused.DisplayMessage().starts_with("権限：ストレージ"));
    MorvoException error("code 7", "It rains");
    CHECK(error.what() == std::string("code 7"));
    CHECK(error.DisplayMessage() == "It rains");
    // The log drops "Exception" from the name, whereas ClassName keeps it.
    CHECK(Log::GetThrowableName(EOFException("")) == "EOF");
    CHECK(ClassName(typeid(error)) == "MorvoException");
    int* nothing = nullptr;
    // The message names the source file in which Deref was called, so renaming this one means
    // changing the text here.
    CHECK_THROWS_WITH_AS(Deref(nothing), doctest::Contains("small_operations_test.cpp"),
                         std::logic_error);
}

TEST_CASE("files are written completely, inside their folder") {
    TemporaryFolder folder;
    auto file = folder.Path() / "a", old = folder.Path() / "b";
    const std::vector<uint8_t> first = {1, 2}, second = {3};
    // A file that does not exist gives an empty result and no exception.
    CHECK_FALSE(ReadWholeFile(file));
    WriteFileSafely(file, first);
    // The third argument is where the previous content goes: {1, 2} ends up in b while a receives
    // {3}.
    WriteFileSafely(file, second, old);
    CHECK(ReadWholeFile(file) == second);
    CHECK(ReadWholeFile(old) == first);
    CHECK(PathInside(folder.Path(), "x/y") == folder.Path() / "x/y");
    // The second name begins inside the folder but climbs out of it, and an absolute path would
    // replace the folder when joined to it.
    for (const char* name : {"../x", "x/../../y", "/etc/passwd"})
        CHECK_THROWS(PathInside(folder.Path(), name));
}

TEST_CASE("a thread that sleeps can be interrupted") {
    Jobs::Init();
    // 0 until the thread runs, 1 just before it sleeps, 2 once it has left its function.
    std::atomic<int> state = 0;
    std::atomic<bool> hasSlept = false;
    JThread thread([&] {
        // The destructor also runs if Sleep is left by an exception, so the test learns that the
        // thread is out in either case.
        struct Leave {
            std::atomic<int>& state;
            ~Leave() { state = 2; }
        } leave{state};
        state = 1;
        // Sleeps without a time limit. The interruption must not let it return normally, or the
        // next line would set hasSlept.
        JThread::Sleep(-1);
        hasSlept = true;
    });
    thread.SetPriority(JThread::MIN_PRIORITY);
    CHECK(thread.GetPriority() == 2);
    thread.Start();
    while (state == 0) JThread::Yield();
    JThread::Sleep(10);  // if it did not wait for the interruption, it would end now
    thread.Interrupt();
    while (state == 1) JThread::Yield();  // otherwise it would never end
    CHECK_FALSE(hasSlept);
    CHECK(JSystem::CurrentTimeMillis() == Clock::WallMs());
    Jobs::Finish();
}
