#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/ref.h"
#include "graphics/color_f.h"
#include "host/gpu.h"

namespace morvo {

class Graphics;
class Image;

// A way in which drawing changes the target. The renderer has only one program for all shaders.
// They differ in the colours for the vertices and in the blending of the result.
class Shader {
  public:
    Shader(std::string name, int id) : name_(std::move(name)), id_(id) {}

    const std::string& GetName() const { return name_; }
    int GetId() const { return id_; }  // flags of ShaderBuilder
    Gpu::Blend GetBlend() const;
    uint32_t Paint(const ColorF& color) const;  // texels are multiplied with this

  private:
    std::string name_;
    int id_;
};

// Finds the shader for the current drawing state and a picture or shape.
class ShaderBuilder {
  public:
    enum {
        NAMEBIT_GUI = 1,
        NAMEBIT_SETCLIP = 2,
        NAMEBIT_USECLIP = 4,
        NAMEBIT_MASKMODE = 8,
        NAMEBIT_TEXTURE = 16,
        NAMEBIT_BLEND = 32,
        NAMEBIT_ADD = 64,
        NAMEBIT_SUB = 128,
        NAMEBIT_OPAQUE = 256,
        NAMEBIT_TRANSPARENT = 512,
        NAMEBIT_ALPHATEST = 1024,
        NAMEBIT_OPATRANS1 = 2048,
        NAMEBIT_OPATRANS2 = 4096,
        NAMEBIT_INDEX0 = 8192,
        NAMEBIT_INDEX1 = 16384,
        NAMEBIT_INDEX2 = 32768,
        NAMEBIT_UNTICOLOR = 65536,
        NAMEBIT_CLEAR_COLOR = 131072,
        NAMEBIT_CLEAR_DEPTH = 262144,
        NAMEBIT_CLEAR_STENCIL = 524288,
        NAMEBIT_CLEAR = NAMEBIT_CLEAR_COLOR | NAMEBIT_CLEAR_DEPTH | NAMEBIT_CLEAR_STENCIL,
    };

    struct Request {
        Ref<Image> image;
        std::vector<ColorF> colors;  // of the vertices, if they have colours
        float alpha = 1;
        bool clipRegion = false;  // it is a figure for clipping
        int opaTransOrder = -1;   // 1: only the opaque pixels; 2: all others
        bool clearDepth = false, clearColor = false, clearStencil = false;
    };

    void Init(const Graphics& g, const Request& request);
    int GetNameId() const { return id_; }
    std::string GetName() const { return GetName(id_); }
    std::string GetCode() const { return GetCode(id_); }
    Ref<Shader> ToShader() const;

    static std::string GetName(int nameBits);
    // The program of the renderer with the steps that this shader needs. The blending is a comment
    // in it
    static std::string GetCode(int nameBits);

    // A tree of sets of flags. Each path from the root to a leaf, with one flag from each node, is
    // a shader.
    struct Node {
        Node(std::vector<int> flags = {}) : Flags(std::move(flags)) {
            if (Flags.empty()) Flags.push_back(0);
        }
        Node& Add(Node child) {  // returns the child at its new address
            Nodes.push_back(std::move(child));
            return Nodes.back();
        }
        std::vector<int> Flags;
        std::vector<Node> Nodes;
    };
    // For developers: writes all shaders into "shader/" of the data folder.
    static void OutputShaders();
    static void OutputShaders(const Node& node, int flag);

  private:
    int id_ = 0;
};

class ShaderManager {
  public:
    static ShaderManager& GetInstance();
    Ref<Shader> Find(std::string_view name) const;  // or null
    void Regist(const Ref<Shader>& shader) { shaders_[shader->GetName()] = shader; }

  private:
    std::map<std::string, Ref<Shader>, std::less<>> shaders_;
};

}  // namespace morvo
