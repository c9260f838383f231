#include <benchmark/benchmark.h>
#include <imgui/imgui.h>

// The frame of toolkit.cpp's buttons in Dear ImGui, up to the vertices that a GPU would be given.
static void peerButtons(benchmark::State& state) {
    ImGui::CreateContext();
    ImGuiIO& io = ImGui::GetIO();
    io.IniFilename = nullptr;
    io.BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;
    io.DisplaySize = {1280, 720};
    io.DeltaTime = 1 / 60.F;
    io.Fonts->Build();
    ImGui::GetStyle().FrameRounding = 4;
    for (auto _ : state) {
        ImGui::NewFrame();
        ImGui::SetNextWindowPos({0, 0});
        ImGui::SetNextWindowSize(io.DisplaySize);
        ImGui::Begin("w", nullptr, ImGuiWindowFlags_NoDecoration);
        for (int i = 0; i < 2000; ++i) {
            ImGui::SetCursorPos({float(i % 50) * 25, float(i / 50) * 17});
            ImGui::PushID(i);
            ImGui::Button("Play", {24, 16});
            ImGui::PopID();
        }
        ImGui::End();
        ImGui::Render();
    }
    ImGui::DestroyContext();
}
BENCHMARK(peerButtons)->Name("2,000 buttons/Dear ImGui")->Unit(benchmark::kMicrosecond);
