/*
 * Decodes a movie and keeps its current picture in three textures, one for each colour plane. Play
 * opens the decoder, Update moves the position on and shows the frame that belongs to it, and
 * setPlayPosition jumps. All three work through orGiveUp, which then copies a changed picture into
 * the textures, or closes the movie with a warning if a standard exception is thrown.
 */
#include "environment/movie/MovieTexture.h"

#include "engine/Engine.h"
#include "files/AFileStream.h"
#include "files/AFileWrapper.h"
#include "files/StreamingAssetHelper.h"
#include "util/object/Field.h"

#include <fstream>

#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo MovieTexture::Type{describe<MovieTexture, ScriptBehaviour>("MovieTexture")};

std::span<const Field> MovieTexture::fields() {
    static constexpr Field all[]{
        stored<&MovieTexture::moviePath>("moviePath"),
        stored<&MovieTexture::AbsolutePath>("AbsolutePath"),
        stored<&MovieTexture::playOnStart>("playOnStart"),
        stored<&MovieTexture::loopCount>("loopCount"),
        stored<&MovieTexture::playSpeed>("playSpeed"),
        stored<&MovieTexture::scanDuration>("scanDuration"),
        stored<&MovieTexture::seekToKeyFrame>("seekToKeyFrame"),
        stored<&MovieTexture::paused>("paused"),
        stored<&MovieTexture::m_material>("movieMaterial"),
    };
    return all;
}

namespace {

constexpr const char* planeNames[]{"_Luma", "_ChromaBlue", "_ChromaRed"};

std::unique_ptr<std::istream> openShippedMovie(const std::string& path) {
    auto file = std::make_unique<std::ifstream>(StreamingAssetHelper::MakePath(path), std::ios::binary);
    if (!*file) throw IOException("there is no such file among the shipped ones");
    // Only badbit throws; reaching the end of the file stays an ordinary stream state for the
    // reader.
    file->exceptions(std::ios::badbit); // a failing disk is not the end of the movie
    return file;
}

} // namespace

// ---- Playing

template <class Step> void MovieTexture::orGiveUp(Step step) {
    try {
        step();
        copyPicture();
    } catch (const std::exception& failure) {
        Stop();
        Log::warning(fmt::format("Unable to play the movie {}: {}", moviePath.value_or(""), failure.what()));
    }
}

void MovieTexture::Play() {
    checkAlive();
    // Closes the former movie even if the new one can't be opened. It also resets copiedFrame to
    // -1, so that a first picture with the same number as the old one is still copied.
    m_playback = Playback();
    const std::string path = moviePath.value_or("");
    if (AbsolutePath && !AFileWrapper::exp_af_IsFileExist(path))
        return Log::warning("Unable to get movie file info: " + path);
    orGiveUp([&] {
        m_playback.movie =
            std::make_unique<TheoraDecoder>(AbsolutePath ? AFileStream::Open(path) : openShippedMovie(path));
        if (scanDuration) m_playback.duration = static_cast<float>(m_playback.movie->seconds());
    });
    // copyPicture hands over a texture only when it makes one; those kept from an earlier movie
    // reach the material here.
    SetMovieMaterial(movieMaterial());
}

void MovieTexture::Stop() { m_playback.movie = nullptr; }

// Whoever writes a newer movie into the file empties it first.
std::int64_t MovieTexture::countFrames() {
    // Callers divide by the count or take one off it, so 0 must throw; call this only within
    // orGiveUp.
    const std::int64_t count = m_playback.movie->frameCount();
    return count > 0 ? count : throw IOException("its file has no frames left");
}

void MovieTexture::setPlayPosition(float second) {
    if (!m_playback.movie) return;
    orGiveUp([&, &movie = *m_playback.movie] {
        std::int64_t frame = std::min(movie.frameAt(second), countFrames() - 1);
        if (seekToKeyFrame) frame = movie.keyFrameUpTo(frame);
        movie.show(frame);
        // The position snaps to the frame shown: frame 60 at 25 frames a second gives 2.4.
        m_playback.position = static_cast<double>(frame) / movie.frameRate();
    });
}

void MovieTexture::Start() {
    if (playOnStart) Play();
}

void MovieTexture::Update() {
    const double seconds = double(Engine::current().time.unscaledDeltaTime) * playSpeed;
    // The cap keeps the step finite even at an infinite speed.
    if (isPlaying() && seconds > 0) orGiveUp([&] { advance(std::min(seconds, 1e9)); });
}

void MovieTexture::advance(double seconds) {
    TheoraDecoder& movie = *m_playback.movie;
    double& position = m_playback.position;
    position += seconds;
    if (movie.show(movie.frameAt(position))) return;

    // In a movie of 250 frames at 25 a second, 23 seconds is frame 575, and 575 / 250 gives 2
    // rounds. With a loopCount of 3 it goes on at 23 - 20 = 3 seconds; with 1 it is finished and
    // stands at 10.
    const std::int64_t count = countFrames(), rounds = movie.frameAt(position) / count;
    m_playback.roundsPlayed += static_cast<double>(rounds);
    m_playback.isFinished = loopCount >= 0 && m_playback.roundsPlayed >= loopCount;
    position = m_playback.isFinished
                   ? movie.seconds()
                   : std::max(position - static_cast<double>(rounds) * movie.seconds(), 0.0);
    // A finished movie's position lies just past the last frame, hence the bound.
    movie.show(std::min(movie.frameAt(position), count - 1));
}

// ---- The picture

void MovieTexture::copyPicture() {
    const TheoraDecoder& movie = *m_playback.movie;
    if (std::exchange(m_playback.copiedFrame, movie.shownFrame()) == movie.shownFrame()) return;
    for (std::size_t i = 0; const TheoraDecoder::Plane& plane : movie.planes()) {
        // The index picks texture and name alike, so the decoder's planes must come in the order
        // of planeNames.
        Ref<Texture2D>& texture = m_planes[i];
        if (!texture || !texture->isReadable()) {
            texture = make<Texture2D>(plane.width, plane.height, TextureFormat::Alpha8);
            texture->wrapMode = TextureWrapMode::Clamp;
            if (m_material) m_material->SetTexture(planeNames[i], texture.get());
        } else if (texture->width() != plane.width || texture->height() != plane.height) {
            texture->Resize(plane.width, plane.height);
        }
        ColorImage& image = texture->writableLevel(0);
        for (int y = 0; y < plane.height; ++y)
            std::transform(plane.row(y), plane.row(y) + plane.width, &image.at(0, y), [](std::uint8_t value) {
                // The plane's value goes into alpha, the one channel that Alpha8 has.
                return Color32{255, 255, 255, value};
            });
        ++i;
    }
}

void MovieTexture::SetMovieMaterial(Material* material) {
    m_material = material;
    // The first plane stands for all, as copyPicture makes them together.
    if (m_material && m_planes.front()) SetPictureTextures(*m_material);
}

void MovieTexture::SetPictureTextures(Material& material) const {
    for (std::size_t i = 0; i < m_planes.size(); ++i) material.SetTexture(planeNames[i], m_planes[i].get());
}

void MovieTexture::RemovePictureTextures(Material& material) const {
    for (const char* name : planeNames) material.SetTexture(name, nullptr);
}

void MovieTexture::sayFarewell() {
    ScriptBehaviour::sayFarewell();
    Stop();
    // The textures were made here, so they go with the component; the material came from outside
    // and stays.
    for (const Ref<Texture2D>& texture : m_planes) Destroy(texture.get());
}
