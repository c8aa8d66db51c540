using System.Text;
using Xunit;

namespace Nexo.Tests.Services;

public sealed class AudioTests : IDisposable
{
    private const int Second = AudioMixer.SampleRate;
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);
    private readonly HeadlessHost _host = new();
    private readonly AudioSource _source = SceneObject.Create("speaker").Add<AudioSource>();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void PlaysTheClipOnBothSidesAndEnds()
    {
        Play(Steady(0.5f, Second));

        var sound = Listen(0.5);
        Assert.Equal([0.5f, 0.5f], sound[^2..]);
        Assert.True(_source.IsPlaying);
        Assert.Equal(0.5f, _source.Position, 3);

        Assert.Equal(0, Listen(0.6)[^1]);
        Assert.False(_source.IsPlaying);
    }

    [Fact]
    public void KeepsItsPaceWhileLoudspeakersAndFramesRun()
    {
        Play(Steady(0.5f, 2 * Second));
        for (var frame = 0; frame < 60; frame++)
        {
            Listen(1 / 60.0);
            _host.RunFrames();
        }

        Assert.Equal(1, _source.Position, 2);
    }

    public static TheoryData<string, Action<AudioSource>> Changes => new()
    {
        { "stop", static s => s.Stop() },
        { "pause", static s => s.Pause() },
        { "play again", static s => s.Play() },
        { "volume", static s => s.Volume = 0.1f },
        { "destroy", static s => s.Object.Destroy() },
        { "program paused", static _ => GameLoop.Pause() },
        { "the clip's own end", static _ => { } },
    };

    [Theory]
    [MemberData(nameof(Changes))]
    public void NeverClicks(string change, Action<AudioSource> apply)
    {
        Play(Steady(0.8f, Second / 2));
        var before = Listen(0.1);
        apply(_source);
        var after = Listen(0.5);

        Assert.True(LargestStep([.. before, .. after]) < 0.05f, change);
    }

    [Fact]
    public void GoesOnWhereItWasPaused()
    {
        Play(Steady(0.5f, Second));
        Listen(0.3);
        _source.Pause();
        Assert.Equal(0, Listen(1)[^1]);
        Assert.False(_source.IsPlaying);

        _source.Resume();
        Assert.Equal(0.5f, Listen(0.1)[^1]);
        Assert.Equal(0.4f, _source.Position, 1);
    }

    [Fact]
    public void IsSilentWhileTheProgramIsPaused()
    {
        Play(Steady(0.5f, Second));
        Listen(0.1);
        GameLoop.Pause();
        Listen(0.1);
        Assert.All(Listen(2), sample => Assert.Equal(0, sample));

        GameLoop.Resume();
        Assert.Equal(0.5f, Listen(0.1)[^1]);
    }

    [Theory]
    [InlineData(48_000, 1, 440)]
    [InlineData(44_100, 1, 440)]
    [InlineData(22_050, 2, 880)]
    [InlineData(48_000, 0.5f, 220)]
    public void KeepsTheToneOfEveryRecordingAndShiftsItByThePitch(int sampleRate, float pitch, int tone)
    {
        _source.Pitch = pitch;
        _source.IsLooping = true;
        Play(AudioClip.FromSamples("a", Sine(440, sampleRate), 1, sampleRate));

        var left = Listen(2).Where((_, i) => i % 2 == 0).ToArray();

        var rises = left.Zip(left.Skip(1)).Count(static pair => pair.First < 0 && pair.Second >= 0);
        Assert.InRange(rises, (2 * tone) - 2, (2 * tone) + 2);
        Assert.True(LargestStep([.. left.SelectMany(static s => new[] { s, s })]) < 2 * MathF.PI * tone / Second, "the loop has a seam");
    }

    [Fact]
    public void GrowsLouderOnlyToTheLimit()
    {
        Play(AudioClip.FromSamples("a", Sine(300, Second, 0.8f)));
        Assert.Equal(0.8f, Listen(0.5).Max(), 2);

        for (var i = 0; i < 20; i++)
        {
            _source.PlayOnce(AudioClip.FromSamples("b", Sine(200 + (30 * i), Second)));
        }

        var crowd = Listen(0.4);
        Assert.All(crowd, static sample => Assert.InRange(sample, -1, 1));
        Assert.True(crowd.Count(static sample => Math.Abs(sample) > 0.95f) < crowd.Length / 50, "the crowd is distorted");
    }

    [Fact]
    public void LetsSoundsPassWithGameTimeWithoutLoudspeakers()
    {
        Play(Steady(1, 2 * Second));
        _source.PlayOnce(Steady(1, 10 * Second));

        _host.Run(1);
        Assert.Equal(1, _source.Position, 2);
        Assert.True(_source.IsPlaying);

        _host.Run(1.1);
        Assert.False(_source.IsPlaying);
    }

    [Theory]
    [InlineData(1, 8, 1, 0.02f)]
    [InlineData(1, 16, 2, 0.0001f)]
    [InlineData(1, 24, 2, 0.0001f)]
    [InlineData(1, 32, 1, 0.0001f)]
    [InlineData(3, 32, 2, 0.0001f)]
    public void ReadsWavFilesAtOnceOrWhileTheyPlay(int kind, int bits, int channels, float tolerance)
    {
        float[] wave = Sine(100, 8000, 0.7f);
        var file = Wav(kind, bits, channels, wave);
        var path = Path.Combine(_host.DataFolder, "wave.wav");
        File.WriteAllBytes(path, file);

        foreach (var clip in new[] { AudioClip.Load(path), Prepared(path) })
        {
            Assert.Equal((wave.Length / channels, channels), (clip.FrameCount, clip.Channels));
            var stereo = new float[2 * clip.FrameCount];
            clip.Read(0, stereo);
            for (var i = 0; i < stereo.Length; i++)
            {
                Assert.Equal(wave[channels == 2 ? i : i / 2], stereo[i], tolerance);
            }
        }
    }

    [Fact]
    public void WhatPlaysNeedsItsFileNoMore()
    {
        var path = Path.Combine(_host.DataFolder, "wave.wav");
        File.WriteAllBytes(path, Wav(1, 16, 1, [.. Enumerable.Repeat(0.5f, 8000)]));
        Play(new LongClip(path));
        SpinWait.SpinUntil(() => Listen(0.01)[^1] == 0.5f, Patience);

        File.WriteAllBytes(path, []);

        Assert.Equal(0.5f, Listen(0.5)[^1], 0.001f);
    }

    [Fact]
    public void SoundsWaitWhileAnotherProgramHasTheirFileOpen()
    {
        var path = Path.Combine(_host.DataFolder, "wave.wav");
        File.WriteAllBytes(path, Wav(1, 16, 1, [.. Enumerable.Repeat(0.5f, 8000)]));

        Scan();
        Assert.Equal(8000, AudioClip.Load(path).FrameCount);
        Scan();
        var music = new LongClip(path);
        Scan();
        Play(music);
        Assert.True(SpinWait.SpinUntil(() => Listen(0.01)[^1] == 0.5f, Patience));

        void Scan()
        {
            var scanner = File.Open(path, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
            LockedFile.Wait = _ => scanner.Dispose();
        }
    }

    [Fact]
    public void MusicWhoseFileIsGoneIsSilentAndTold()
    {
        var path = Path.Combine(_host.DataFolder, "wave.wav");
        File.WriteAllBytes(path, Wav(1, 16, 1, [.. Enumerable.Repeat(0.5f, 8000)]));
        var clip = new LongClip(path);
        File.Delete(path);
        var told = "";
        EngineConsole.MessageLogged += (text, _, _) => Volatile.Write(ref told, text);

        Play(clip);

        Assert.True(SpinWait.SpinUntil(() => Volatile.Read(ref told).Contains("wave.wav", StringComparison.Ordinal), Patience));
        Assert.Equal(0, Listen(0.5)[^1]);
    }

    [Fact]
    public void NamesASoundThatCannotBePlayed()
    {
        var file = Wav(1, 16, 1, Sine(100, 8000));
        foreach (var damaged in new[] { [], file[..30], Wav(85, 16, 1, []), Wav(1, 16, 6, []), new byte[100] })
        {
            var error = Assert.Throws<InvalidDataException>(() => AudioClip.FromWav("moo", damaged));
            Assert.Contains("'moo'", error.Message, StringComparison.Ordinal);
        }
    }

    [Fact]
    public void MixesWithoutAllocation()
    {
        _source.Pitch = 1.3f;
        for (var i = 0; i < 32; i++)
        {
            _source.PlayOnce(Steady(0.5f, Second));
        }

        var buffer = new float[2048];
        AudioMixer.Fill(buffer);
        Assert.Equal(0, MemoryUse.Of(() =>
        {
            for (var i = 0; i < 100; i++)
            {
                AudioMixer.Fill(buffer);
            }
        }));
    }

    private static AudioClip Prepared(string path)
    {
        var clip = new LongClip(path);
        clip.StartLoading();
        SpinWait.SpinUntil(() => clip.IsLoaded, Patience);
        return clip;
    }

    private static AudioClip Steady(float level, int length) => AudioClip.FromSamples("steady", [.. Enumerable.Repeat(level, length)]);

    private static float[] Sine(int tone, int sampleRate, float level = 0.9f) =>
        [.. Enumerable.Range(0, sampleRate).Select(i => level * MathF.Sin(2 * MathF.PI * tone * i / sampleRate))];

    private static float LargestStep(float[] stereo) => stereo.Zip(stereo.Skip(2)).Max(static pair => Math.Abs(pair.First - pair.Second));

    private static byte[] Wav(int kind, int bits, int channels, float[] samples)
    {
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        writer.Write(Encoding.ASCII.GetBytes("RIFF\u0024\0\0\0WAVELIST\u0003\0\0\0abc\0fmt \u0010\0\0\0"));
        writer.Write((short)kind);
        writer.Write((short)channels);
        writer.Write(8000);
        writer.Write(8000 * channels * bits / 8);
        writer.Write((short)(channels * bits / 8));
        writer.Write((short)bits);
        writer.Write(Encoding.ASCII.GetBytes("data"));
        writer.Write(samples.Length * bits / 8);
        foreach (var sample in samples)
        {
            writer.Write(kind == 3 ? BitConverter.GetBytes(sample)
                : bits == 8 ? [(byte)(128 + (127 * sample))]
                : BitConverter.GetBytes((int)(sample * int.MaxValue))[(4 - (bits / 8))..]);
        }

        return file.ToArray();
    }

    private void Play(AudioClip clip)
    {
        _source.Clip = clip;
        _source.Play();
    }

    private static float[] Listen(double seconds)
    {
        var sound = new float[2 * (int)(seconds * Second)];
        for (var i = 0; i < sound.Length; i += 1000)
        {
            AudioMixer.Fill(sound.AsSpan(i, Math.Min(1000, sound.Length - i)));
        }

        return sound;
    }
}
