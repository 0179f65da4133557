/*
 * Packs bytes by giving frequent ones shorter bit codes. Compress counts the bytes, builds a tree
 * from the counts, writes it, and then writes the path to each byte's leaf. Expand reads the tree
 * back and follows one bit per step from the root until it reaches a leaf. The result starts with
 * the number of bits, tree included, because the last byte may be only partly used.
 */
#include "io/compressor.h"

#include <algorithm>
#include <array>

#include "base/clock.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "io/bit_streams.h"

namespace morvo::Compressor {
namespace {

// 256 different bytes can form a tree of at most 255 levels below the root, so valid data passes,
// while damaged data cannot recurse without end.
constexpr int kMaxDepth = 255;

// Stops at the stated number of bits, so the unused bits of the last byte are not taken for
// another code.
class BitReader {
  public:
    BitReader(std::span<const uint8_t> bytes, uint64_t size) : bits_(bytes), left_(size) {
        if (size > uint64_t(bytes.size()) * 8)
            throw IllegalFileException("the compressed data is cut short");
    }
    bool AtEnd() const { return left_ == 0; }
    int Read() {
        if (left_-- == 0) throw IllegalFileException("the compressed data ends in the middle");
        return bits_.Read();
    }
    int ReadByte() {
        int value = 0;
        for (int i = 0; i < 8; i++) value |= Read() << i;
        return value;
    }

  private:
    BitArrayInputStream bits_;
    uint64_t left_;
};

void Write(BitArrayOutputStream& out, uint64_t bits, int count) {
    for (int i = 0; i < count; i++) out.Write(int(bits >> i));
}

// The sides are positions in the tree's vector, which stay valid while it grows. A negative left
// side marks a leaf, and only there does the value count.
struct Node {
    int left = -1, right = -1;
    int64_t weight = 0;
    uint8_t value = 0;
};
using Tree = std::vector<Node>;  // the root is the last one

// The order of equal weights is part of the format: the later one in the list counts as the smaller
// one.
Tree BuildTree(std::span<const uint8_t> data) {
    std::array<int64_t, 256> weights{};
    for (uint8_t byte : data) weights[byte]++;
    Tree tree;
    std::vector<int> list;
    for (int i = 0; i < 256; i++) {
        if (weights[i] == 0) continue;
        list.push_back(int(tree.size()));
        tree.push_back({.weight = weights[i], .value = uint8_t(i)});
    }
    // A single leaf as root would give its byte a code of no bits. This extra root has the leaf on
    // both sides, so the code gets one bit.
    if (tree.size() == 1) tree.push_back({.left = 0, .right = 0});
    auto takeLowest = [&] {
        auto lowest = list.begin();
        // With <= the later of two equal weights wins. For weights a=2, b=1, c=1 the first call
        // takes c and the next one b.
        for (auto at = list.begin(); at != list.end(); ++at)
            if (tree[*at].weight <= tree[*lowest].weight) lowest = at;
        int node = *lowest;
        list.erase(lowest);
        return node;
    };
    while (list.size() > 1) {
        // The lowest goes to the right, the second lowest to the left. Swapping the calls would
        // change the compressed bytes. In the example above, the joined node also weighs 2 and is
        // later than a, so it goes right: a gets 0, b gets 10 and c gets 11.
        int right = takeLowest(), left = takeLowest();
        list.push_back(int(tree.size()));
        tree.push_back({left, right, tree[left].weight + tree[right].weight});
    }
    return tree;
}

void WriteTree(const Tree& tree, int index, BitArrayOutputStream& out) {
    const Node& node = tree[index];
    if (node.left < 0) {
        out.Write(1);
        Write(out, node.value, 8);
        return;
    }
    out.Write(0);
    WriteTree(tree, node.left, out);
    // This bit announces the right side. ReadTree takes a 1 here to mean that there is none.
    out.Write(0);
    WriteTree(tree, node.right, out);
}

int ReadTree(Tree& tree, BitReader& in, int depth) {
    if (depth > kMaxDepth) throw IllegalFileException("the compressed data has no tree");
    Node node;
    if (in.Read() == 1) {
        node.value = uint8_t(in.ReadByte());
    } else {
        node.left = ReadTree(tree, in, depth + 1);
        if (in.Read() == 0) node.right = ReadTree(tree, in, depth + 1);
    }
    // A node is added after its children, so the root ends up last, as in BuildTree.
    tree.push_back(node);
    return int(tree.size()) - 1;
}

// The path from the root of the tree to a byte. For data that fits into memory it has at most about
// 45 steps, so 64 bits are enough.
struct Code {
    uint64_t bits = 0;
    int length = 0;
};
void FindCodes(const Tree& tree, int index, Code path, std::array<Code, 256>& codes) {
    const Node& node = tree[index];
    if (node.left < 0) {
        codes[node.value] = path;
        return;
    }
    // A step to the right sets the bit at the current depth, so the first step is the lowest bit,
    // which Write puts out first.
    FindCodes(tree, node.right, {path.bits | uint64_t(1) << path.length, path.length + 1}, codes);
    // This must be last, because a tree with a single byte has it on both sides.
    FindCodes(tree, node.left, {path.bits, path.length + 1}, codes);
}

void LogTime(const char* step, int64_t begin) {
    if (Config::PRINT && Config::LOG_COMPRESS)
        Log::Info(step + std::to_string(Clock::ElapsedMs() - begin));
}

}  // namespace

Bytes Compress(std::span<const uint8_t> data) {
    if (data.empty()) return {};
    int64_t begin = Clock::ElapsedMs();
    Tree tree = BuildTree(data);
    LogTime("符号化時間=", begin);
    begin = Clock::ElapsedMs();
    int root = int(tree.size()) - 1;
    BitArrayOutputStream bits;
    WriteTree(tree, root, bits);
    std::array<Code, 256> codes;
    FindCodes(tree, root, {}, codes);
    for (uint8_t byte : data) Write(bits, codes[byte].bits, codes[byte].length);
    LogTime("圧縮時間=", begin);
    // The count is stored as an int32_t. For "aabc" it is 37: 31 bits for the tree and 6 for the
    // codes.
    if (bits.BitCount() > INT32_MAX) throw std::length_error("too much data to compress");
    OutputStream out;
    out.Put(int32_t(bits.BitCount()));
    out.Write(bits.ToByteArray());
    return std::move(out).ToByteArray();
}

Bytes Expand(std::span<const uint8_t> data) {
    // Compress turns empty data into no bytes at all, without a count, so this must be checked
    // before the count is read.
    if (data.empty()) return {};
    int64_t begin = Clock::ElapsedMs();
    InputStream head(data);
    uint32_t size = head.Get<uint32_t>();
    BitReader in(data.subspan(head.Position()), size);
    Tree tree;
    int root = ReadTree(tree, in, 0);
    // With a leaf as root the loop below would use up no bits and never end.
    if (tree[root].left < 0) throw IllegalFileException("the compressed data has no codes");
    Bytes bytes;
    while (!in.AtEnd()) {
        int at = root;
        while (tree[at].left >= 0) {
            at = in.Read() ? tree[at].right : tree[at].left;
            // The bit led to a right side that the stored tree does not have.
            if (at < 0) throw IllegalFileException("the compressed data has an unknown code");
        }
        bytes.push_back(tree[at].value);
    }
    LogTime("解凍時間=", begin);
    return bytes;
}

}  // namespace morvo::Compressor
