namespace Nexo;

/// <summary>
/// A long piece. Another thread brings it into memory before it is first heard, because neither the mixer nor whoever waits for the mixer may
/// wait for a disk that sleeps.
/// </summary>
internal sealed class LongClip : AudioClip
{
    private const int FramesAtOnce = 1024;
    private readonly string _path;
    private readonly WavFormat _format;
    private readonly float[] _samples;
    private volatile Task<byte[]>? _reading;

    public LongClip(string path)
        : this(path, FormatOf(path))
    {
    }

    private LongClip(string path, WavFormat format)
        : base(Path.GetFileNameWithoutExtension(path), format.Channels, format.SampleRate, format.Length)
    {
        _path = path;
        _format = format;
        _samples = new float[FramesAtOnce * format.Channels];
    }

    internal override bool IsReady => _reading is { IsCompleted: true };

    internal override void Prepare()
    {
        if (_reading is null or { IsFaulted: true })
        {
            Guard.Watch(_reading = Task.Run(ReadFile));
        }
    }

    internal override void Read(long frame, Span<float> stereo)
    {
        if (_reading is not { IsCompletedSuccessfully: true } read)
        {
            // The disk is gone. An error on the thread of the loudspeakers would end the program; silence does not.
            stereo.Clear();
            return;
        }

        var frameSize = Channels * _format.SampleSize;
        while (stereo.Length > 0)
        {
            var frames = Math.Min(FramesAtOnce, stereo.Length / 2);
            var samples = _samples.AsSpan(0, frames * Channels);
            _format.Decode(read.Result.AsSpan((int)frame * frameSize, frames * frameSize), samples);
            Spread(samples, Channels, stereo[..(2 * frames)]);
            stereo = stereo[(2 * frames)..];
            frame += frames;
        }
    }

    private static WavFormat FormatOf(string path)
    {
        using var file = WholeFile.Open(path);
        return WavFormat.Read(Path.GetFileName(path), file);
    }

    private byte[] ReadFile()
    {
        var bytes = new byte[Length * Channels * _format.SampleSize];
        using var file = WholeFile.Open(_path);
        file.Position = _format.Start;
        file.ReadExactly(bytes);
        return bytes;
    }
}
