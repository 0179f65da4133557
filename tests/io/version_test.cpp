/*
 * Checks that a version read from data applies only as long as the object that read it exists, and
 * that data may have no version at all.
 */
#include <doctest/doctest.h>

#include "base/errors.h"
#include "hex.h"
#include "io/version_code.h"

using namespace morvo;

TEST_CASE("a block tells its version while it is read") {
    VersionCode version(3);
    CHECK(ToHex(version.OpenWrite().ToByteArray()) == "00000003");
    Bytes older = FromHex("00000002 05"), newer = FromHex("00000004");
    {
        VersionInputStream in(older, version);
        CHECK(version == 2);
        CHECK(in.Read() == 5);
    }
    CHECK(version == 3);
    // Version 4 is newer than 3 and is refused, and the current version must stay as it was.
    CHECK_THROWS_AS(VersionInputStream(newer, version), IllegalFileException);
    CHECK(version == 3);
}

TEST_CASE("data without a version has version 0") {
    struct {
        const char* hex;
        int version;
        size_t position;
    } cases[] = {{"56455200000005 01", 5, 7},
                 {"56455200000000", 0, 0},
                 {"41424344454647", 0, 0},
                 {"564552000000", 0, 0}};
    // Three leading bytes and a four-byte version end at position 7. If either is absent, or the
    // version is 0, the position returns to 0.
    for (auto& c : cases) {
        CAPTURE(c.hex);
        InputStream in(FromHex(c.hex));
        in.PushVersion(9);
        {
            StreamUtil::ReadVersion scope(in);
            CHECK(in.Version() == c.version);
            CHECK(in.Position() == c.position);
        }
        CHECK(in.Version() == 9);
    }
}
