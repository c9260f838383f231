#include <algorithm>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <numbers>
#include <sstream>
#include <string>
#include <vector>

// Makes the sounds that sounds.txt describes: sounds FILE FOLDER

namespace {

constexpr double rate = 22050, pi = std::numbers::pi;

struct Layer {
    std::string wave;
    double from = 0, to = 0, length = 0, loudness = 0, delay = 0;
};

// The same at every build.
struct Noise {
    std::uint32_t state = 2463534242u;
    double operator()() {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return state / 2147483648.0 - 1;
    }
};

// Lets pass what is near a frequency, as a throat does.
struct Resonance {
    double frequency, width, last = 0, beforeLast = 0;
    double operator()(double in) {
        const double r = std::exp(-pi * width / rate);
        const double out = (1 - r) * in + 2 * r * std::cos(2 * pi * frequency / rate) * last - r * r * beforeLast;
        beforeLast = last;
        return last = out;
    }
};

Layer layerIn(const std::string& text) {
    std::istringstream in(text);
    Layer layer;
    std::string pitch;
    if (!(in >> layer.wave >> pitch >> layer.length >> layer.loudness))
        throw std::runtime_error("a layer lacks values: " + text);
    in >> layer.delay;
    const size_t dash = pitch.find('-');
    layer.from = std::stod(pitch);
    layer.to = dash == pitch.npos ? layer.from : std::stod(pitch.substr(dash + 1));
    return layer;
}

std::vector<double> played(const Layer& layer, double pitch) {
    std::vector<double> samples(size_t(layer.length * rate));
    Noise noise;
    Resonance throat{750 * pitch, 110}, mouth{1150 * pitch, 140};
    double phase = 0, dark = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const double passed = double(i) / double(samples.size());
        const double hertz = layer.from * std::pow(layer.to / layer.from, passed) * pitch;
        phase = std::fmod(phase + hertz / rate, 1);
        const double saw = 2 * phase - 1;
        double value = 0;
        if (layer.wave == "sine")
            value = std::sin(2 * pi * phase);
        else if (layer.wave == "square")
            value = phase < 0.5 ? 0.6 : -0.6;
        else if (layer.wave == "saw")
            value = saw;
        else if (layer.wave == "noise")
            value = 1.5 * (dark += (noise() - dark) * (1 - std::exp(-2 * pi * hertz / rate)));
        else if (layer.wave == "voice")
            value = 5 * (throat(saw) + 0.6 * mouth(saw));
        else
            throw std::runtime_error("there is no wave " + layer.wave);
        const double rise = std::min(1.0, double(i) / (0.003 * rate));
        samples[i] = value * layer.loudness * rise * std::pow(1 - passed, 2);
    }
    return samples;
}

std::vector<double> mixed(const std::vector<Layer>& layers, double pitch) {
    std::vector<double> all;
    double loudest = 0, peak = 1e-9;
    for (const Layer& layer : layers) {
        const auto samples = played(layer, pitch);
        const size_t begin = size_t(layer.delay * rate);
        all.resize(std::max(all.size(), begin + samples.size()));
        for (size_t i = 0; i < samples.size(); ++i) all[begin + i] += samples[i];
        loudest = std::max(loudest, layer.loudness);
    }
    for (const double sample : all) peak = std::max(peak, std::fabs(sample));
    for (double& sample : all) sample *= 0.9 * loudest / peak;
    return all;
}

void save(const std::filesystem::path& file, const std::vector<double>& samples) {
    std::ofstream out(file, std::ios::binary);
    const auto number = [&](std::uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) out.put(char(value >> (8 * i)));
    };
    const auto size = std::uint32_t(2 * samples.size());
    out << "RIFF";
    number(36 + size, 4);
    out << "WAVEfmt ";
    number(16, 4);
    number(1, 2); // plain samples
    number(1, 2); // of one channel
    number(std::uint32_t(rate), 4);
    number(std::uint32_t(2 * rate), 4);
    number(2, 2);
    number(16, 2);
    out << "data";
    number(size, 4);
    for (const double sample : samples) number(std::uint32_t(std::int16_t(std::lround(sample * 32767))), 2);
    if (!out) throw std::runtime_error("can't write " + file.string());
}

void make(const std::string& line, const std::filesystem::path& folder) {
    std::istringstream in(line);
    std::string name, text;
    in >> name;
    std::vector<Layer> layers;
    while (std::getline(in, text, '|')) layers.push_back(layerIn(text));
    const size_t star = name.find('*');
    if (star == name.npos) return save(folder / (name + ".wav"), mixed(layers, 1));
    const int count = std::stoi(name.substr(star + 1));
    for (int i = 1; i <= count; ++i)
        save(folder / (name.substr(0, star) + std::to_string(i) + ".wav"),
             mixed(layers, std::pow(1.35, double(i - 1) / count - 0.4)));
}
}

int main(int count, char** words) try {
    if (count != 3) throw std::runtime_error("sounds FILE FOLDER");
    std::ifstream file(words[1]);
    std::filesystem::create_directories(words[2]);
    for (std::string line; std::getline(file, line);)
        if (!line.empty() && line[0] != '#') make(line, words[2]);
} catch (const std::exception& e) {
    std::cerr << words[1] << ": " << e.what() << '\n';
    return 1;
}
