namespace Nexo;

/// <summary>A long clip whose samples are loaded into memory on another thread before playback.</summary>
/// <remarks>Neither the mixer nor the main thread waits for the disk. They share a lock, so each would delay the other.</remarks>
internal sealed class LongClip : AudioClip
{
    private const int FramesPerBlock = 1024;
    private readonly string _path;
    private readonly WavFormat _format;
    private readonly float[] _samples;
    private volatile Task<byte[]>? _loading;

    public LongClip(string path)
        : this(path, ReadFormat(path))
    {
    }

    private LongClip(string path, WavFormat format)
        : base(Path.GetFileNameWithoutExtension(path), format.ChannelCount, format.SampleRate, format.FrameCount)
    {
        _path = path;
        _format = format;
        _samples = new float[FramesPerBlock * format.ChannelCount];
    }

    internal override bool IsLoaded => _loading is { IsCompleted: true };

    internal override void StartLoading()
    {
        if (_loading is null or { IsFaulted: true })
        {
            _loading = Task.Run(ReadSamples);
            SafeInvoker.FireAndForget(_loading);
        }
    }

    internal override void Read(long firstFrame, Span<float> stereo)
    {
        if (_loading is not { IsCompletedSuccessfully: true } loaded)
        {
            // The file could not be read. An exception on the audio thread would end the program, so the clip is silent instead.
            stereo.Clear();
            return;
        }

        var frameSize = ChannelCount * _format.SampleSize;
        var bytes = loaded.Result.AsSpan((int)firstFrame * frameSize);
        while (stereo.Length > 0)
        {
            var blockFrameCount = Math.Min(FramesPerBlock, stereo.Length / 2);
            var samples = _samples.AsSpan(0, blockFrameCount * ChannelCount);
            _format.Decode(bytes[..(blockFrameCount * frameSize)], samples);
            ToStereo(samples, ChannelCount, stereo[..(2 * blockFrameCount)]);

            bytes = bytes[(blockFrameCount * frameSize)..];
            stereo = stereo[(2 * blockFrameCount)..];
        }
    }

    private static WavFormat ReadFormat(string path)
    {
        using var file = AtomicFile.Open(path);
        return WavFormat.Read(Path.GetFileName(path), file);
    }

    private byte[] ReadSamples()
    {
        var bytes = new byte[FrameCount * ChannelCount * _format.SampleSize];
        using var file = AtomicFile.Open(_path);
        file.Position = _format.Start;
        file.ReadExactly(bytes);
        return bytes;
    }
}
