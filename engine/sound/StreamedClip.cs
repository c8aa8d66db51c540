using Microsoft.Win32.SafeHandles;

namespace Nexo;

/// <summary>
/// Reads its samples from the file as they are needed. The whole file is read once ahead on another thread, so that the mixer
/// finds it in the memory of the system and never waits for the disk.
/// </summary>
internal sealed class StreamedClip : AudioClip, IDisposable
{
    private const int FramesAtOnce = 1024;
    private readonly SafeFileHandle _file;
    private readonly WavFormat _format;
    private readonly byte[] _bytes;
    private readonly float[] _samples;

    public StreamedClip(string path)
        : this(path, FormatOf(path))
    {
    }

    private StreamedClip(string path, WavFormat format)
        : base(Path.GetFileNameWithoutExtension(path), format.Channels, format.SampleRate, format.Length)
    {
        _format = format;
        _file = File.OpenHandle(path, share: FileShare.Read | FileShare.Delete);
        _bytes = new byte[FramesAtOnce * format.Channels * format.SampleSize];
        _samples = new float[FramesAtOnce * format.Channels];
        ThreadPool.UnsafeQueueUserWorkItem(static path => ReadAhead(path), path, preferLocal: false);
    }

    public void Dispose() => _file.Dispose();

    internal override void Read(long frame, Span<float> stereo)
    {
        while (stereo.Length > 0)
        {
            var frames = Math.Min(FramesAtOnce, stereo.Length / 2);
            var bytes = _bytes.AsSpan(0, frames * Channels * _format.SampleSize);
            var samples = _samples.AsSpan(0, frames * Channels);
            bytes[ReadBytes(bytes, _format.Start + (frame * Channels * _format.SampleSize))..].Clear();
            _format.Decode(bytes, samples);
            Spread(samples, Channels, stereo[..(2 * frames)]);
            stereo = stereo[(2 * frames)..];
            frame += frames;
        }
    }

    private int ReadBytes(Span<byte> bytes, long start)
    {
        try
        {
            return RandomAccess.Read(_file, bytes, start);
        }
        catch (IOException)
        {
            // The disk is gone. An error on the thread of the loudspeakers would end the program; silence does not.
            return 0;
        }
    }

    private static WavFormat FormatOf(string path)
    {
        using var file = File.OpenRead(path);
        return WavFormat.Read(Path.GetFileName(path), file);
    }

    private static void ReadAhead(string path)
    {
        try
        {
            using var file = WholeFile.OpenNow(path);
            file.CopyTo(Stream.Null, 1 << 16);
        }
        catch (IOException)
        {
            // Then the mixer reads from the disk itself.
        }
    }
}
