// The module lumo-video: FFmpeg's libraries, which bring more than a hundred others with them.

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

#include "platform/vendor/audio/sound_device.h"
#include "platform/vendor/video/video_decoder.h"

namespace Engine {
namespace {

using Step = VideoDecoder::Step;

constexpr int kMaxSide = 8192;
// Stands in for a frame's duration when the stream gives no usable average rate.
constexpr double kAssumedFrameSeconds = 1.0 / 30;
// The scaler's vector code may write this far beyond a row, which for the outer rows is beyond the picture.
constexpr size_t kScalerSlack = 64;

// Holds one of FFmpeg's objects, which are freed through the address of their pointer.
template <class T, void (*Free)(T**)>
struct Owned {
  // Takes ownership of `made`. Null is allowed, since FFmpeg's free functions accept the address
  // of a null pointer; whoever allocates must check for it.
  Owned(T* made = nullptr) : object(made) {}
  Owned(const Owned&) = delete;
  Owned& operator=(const Owned&) = delete;
  ~Owned() { Free(&object); }
  operator T*() const { return object; }
  T* operator->() const { return object; }

  // Open to the users, because FFmpeg's functions fill or replace an object through this pointer's
  // address, and Next swaps two of them.
  T* object;
};

// The frames of a file's best stream of one kind.
class StreamReader {
 public:
  bool Open(const std::string& path, AVMediaType kind) {
    // Once, since another thread may be decoding.
    [[maybe_unused]] static const bool quiet = (av_log_set_level(AV_LOG_QUIET), true);
    // A playlist in the file must not lead to the network.
    Owned<AVDictionary, av_dict_free> options;
    av_dict_set(&options.object, "protocol_whitelist", "file", 0);
    // With the prefix "file:", a colon in the path is not taken for the end of a protocol's name.
    // On failure FFmpeg frees the context and leaves the pointer null, so nothing is closed twice.
    if (avformat_open_input(&file_.object, ("file:" + path).c_str(), nullptr, &options.object) < 0) return false;
    if (avformat_find_stream_info(file_, nullptr) < 0) return false;
    const AVCodec* codec = nullptr;
    const int index = av_find_best_stream(file_, kind, -1, -1, &codec, 0);
    if (index < 0) return false;
    stream_ = file_->streams[index];
    codec_.object = avcodec_alloc_context3(codec);
    // The packet and the frames were allocated with the object, where a failure could not be
    // reported, so they are checked here.
    if (!codec_ || !packet_ || !frame_ || !incoming_ || avcodec_parameters_to_context(codec_, stream_->codecpar) < 0)
      return false;
    // Has an effect only if it is set before the codec is opened.
    codec_->thread_count = 2;
    return avcodec_open2(codec_, codec, nullptr) >= 0;
  }

  Step Next() {
    while (true) {
      // One packet may yield no frame or several, so the codec is emptied before it is fed. EAGAIN
      // means that it wants more input, and the loop tries again after Feed. A new picture is
      // swapped into `frame_`, which keeps the last one when the end is reached.
      const int received = avcodec_receive_frame(codec_, incoming_);
      if (received >= 0) {
        std::swap(frame_.object, incoming_.object);
        return Step::Frame;
      }
      if (received == AVERROR_EOF) return Step::End;
      if (received != AVERROR(EAGAIN) || !Feed()) return Step::Failed;
    }
  }

  bool Rewind() {
    // Drops the frames still held in the codec and ends its draining; without this, it would go on
    // reporting the end after the file has been wound back.
    avcodec_flush_buffers(codec_);
    const int64_t start = stream_->start_time == AV_NOPTS_VALUE ? 0 : stream_->start_time;
    // Backward means a key frame at or before the start, from which decoding can begin.
    return av_seek_frame(file_, stream_->index, start, AVSEEK_FLAG_BACKWARD) >= 0;
  }

  const AVStream& Stream() const { return *stream_; }
  const AVFrame& Frame() const { return *frame_.object; }

 private:
  bool Feed() {
    do {
      // The packet still holds the data of the previous read, which must be released before the
      // next one. Packets of the file's other streams are passed over.
      av_packet_unref(packet_);
      const int read = av_read_frame(file_, packet_);
      // At the end of the file a null packet makes the codec hand out the frames that it has held
      // back. Any other read error is a failure.
      if (read < 0) return read == AVERROR_EOF && avcodec_send_packet(codec_, nullptr) >= 0;
    } while (packet_->stream_index != stream_->index);
    return avcodec_send_packet(codec_, packet_) >= 0;
  }

  Owned<AVFormatContext, avformat_close_input> file_;
  Owned<AVCodecContext, avcodec_free_context> codec_;
  Owned<AVPacket, av_packet_free> packet_ = av_packet_alloc();
  Owned<AVFrame, av_frame_free> frame_ = av_frame_alloc();
  // The codec empties the frame that it is given, even at the end, when the last picture is still wanted.
  Owned<AVFrame, av_frame_free> incoming_ = av_frame_alloc();
  // Belongs to `file_`, and is null until Open has found a stream, so the other methods need an
  // Open that succeeded.
  const AVStream* stream_ = nullptr;
};

class Decoder final : public VideoDecoder {
 public:
  ~Decoder() override { sws_freeContext(scaler_); }

  bool Open(const std::string& path, int32_t max_short_side) {
    if (!video_.Open(path, AVMEDIA_TYPE_VIDEO)) return false;
    const int width = video_.Stream().codecpar->width, height = video_.Stream().codecpar->height;
    // An unknown size is reported as zero and would be a division by zero below.
    if (std::min(width, height) <= 0 || std::max(width, height) > kMaxSide) return false;
    // Never enlarges. With a limit of 720, 1920x1080 is scaled by 2/3 to 1280x720, while 640x360
    // stays as it is. Rounding cannot take a side below 1.
    const double scale = std::min(1.0, static_cast<double>(max_short_side) / std::min(width, height));
    width_ = std::max(1, static_cast<int32_t>(width * scale + 0.5));
    height_ = std::max(1, static_cast<int32_t>(height * scale + 0.5));
    return true;
  }

  int32_t Width() const override { return width_; }
  int32_t Height() const override { return height_; }
  double FrameEnd() const override { return frame_end_; }

  Step DecodeFrame() override {
    const Step step = video_.Next();
    if (step != Step::Frame) return step;
    const AVRational rate = video_.Stream().avg_frame_rate;
    // Stamps count in units of the stream's time base and need not begin at 0, so the first one
    // seen becomes the origin. At 25 frames a second, with an origin of 2.0, a stamp of 3.0
    // seconds gives a frame end of 1.04. A frame without a stamp ends one duration after the frame
    // before it.
    if (const int64_t stamp = video_.Frame().best_effort_timestamp; stamp != AV_NOPTS_VALUE) {
      const double seconds = static_cast<double>(stamp) * av_q2d(video_.Stream().time_base);
      if (!origin_) origin_ = seconds;
      frame_end_ = seconds - *origin_;
    }
    frame_end_ += rate.num > 0 && rate.den > 0 ? 1 / av_q2d(rate) : kAssumedFrameSeconds;
    return step;
  }

  std::span<const uint8_t> Convert() override {
    const AVFrame& frame = video_.Frame();
    // Reuses the scaler while the frame's size and format stay the same and replaces it when they
    // change, so the output keeps its size even if the video changes in the middle.
    scaler_ = sws_getCachedContext(scaler_, frame.width, frame.height, static_cast<AVPixelFormat>(frame.format), width_,
                                   height_, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    if (!scaler_) return {};
    const size_t row = static_cast<size_t>(width_) * 4, size = row * height_;
    pixels_.resize(size + kScalerSlack);
    // RGBA is packed into a single plane; the other three stay null.
    uint8_t* const planes[4] = {pixels_.data()};
    const int strides[4] = {static_cast<int>(row)};
    if (sws_scale(scaler_, frame.data, frame.linesize, 0, frame.height, planes, strides) < 0) return {};
    // Turns the picture upside down in place by swapping rows from the outside in. With an odd
    // height the middle row stays where it is.
    for (uint8_t *top = pixels_.data(), *bottom = top + size - row; top < bottom; top += row, bottom -= row) {
      std::swap_ranges(top, top + row, bottom);
    }
    return {pixels_.data(), size};
  }

  bool Rewind() override {
    // Lets frames without a stamp count from 0 again. The origin is kept, so stamped frames get
    // the same times in each pass.
    frame_end_ = 0;
    return video_.Rewind();
  }

 private:
  StreamReader video_;
  SwsContext* scaler_ = nullptr;
  std::vector<uint8_t> pixels_;
  int32_t width_ = 0;
  int32_t height_ = 0;
  std::optional<double> origin_;
  double frame_end_ = 0;
};

}  // namespace

VideoDecoder* LumoOpenVideo(const std::string& path, int32_t max_short_side) {
  auto decoder = std::make_unique<Decoder>();
  return decoder->Open(path, max_short_side) ? decoder.release() : nullptr;
}

void LumoDecodeVideoSound(const std::string& path, const std::stop_token& stop, std::string& samples) {
  StreamReader sound;
  if (!sound.Open(path, AVMEDIA_TYPE_AUDIO)) return;
  // Only allocated here; the first swr_convert_frame sets it up from the formats of the two
  // frames.
  Owned<SwrContext, swr_free> resampler = swr_alloc();
  Owned<AVFrame, av_frame_free> converted = av_frame_alloc();
  // The stop is looked at before each frame, and the samples converted until then stay in
  // `samples`.
  while (resampler && converted && !stop.stop_requested() && sound.Next() == Step::Frame) {
    // Clearing the frame also clears its format, which is why that is set anew each time. With no
    // buffer in it, swr_convert_frame allocates one that fits the output.
    av_frame_unref(converted);
    av_channel_layout_default(&converted->ch_layout, 2);
    converted->sample_rate = SoundDevice::kSampleRate;
    converted->format = AV_SAMPLE_FMT_S16;
    // A second reference to the same samples, whose layout can be corrected without touching the
    // reader's frame.
    Owned<AVFrame, av_frame_free> source = av_frame_clone(&sound.Frame());
    if (!source) return;
    // Some streams give only a number of channels; the resampler needs a layout, so the usual one
    // for that number is assumed, such as stereo for 2.
    if (source->ch_layout.order == AV_CHANNEL_ORDER_UNSPEC) {
      av_channel_layout_default(&source->ch_layout, source->ch_layout.nb_channels);
    }
    if (swr_convert_frame(resampler, converted, source) < 0) return;
    // The samples are interleaved, so both channels are in the first plane, and `nb_samples`
    // counts them per channel.
    samples.append(reinterpret_cast<const char*>(converted->data[0]),
                   static_cast<size_t>(converted->nb_samples) * SoundDevice::kBytesPerFrame);
  }
}

}  // namespace Engine
