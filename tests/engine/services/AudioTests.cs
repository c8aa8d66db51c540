using System.Text;
using Xunit;

namespace Nexo.Tests.Services;

public sealed class AudioTests : IDisposable
{
    private const int SamplesPerSecond = AudioMixer.SampleRate;
    private const int IntegerFormat = 1;
    private const int FloatFormat = 3;
    private static readonly TimeSpan LoadingTimeout = TimeSpan.FromSeconds(20);
    private readonly HeadlessHost _host = new();
    private readonly AudioSource _source = SceneObject.Create("speaker").Add<AudioSource>();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ASourcePlaysItsClipOnBothChannelsAndStops()
    {
        Play(CreateConstantClip(0.5f, SamplesPerSecond));

        var sound = MixSound(0.5);
        Assert.Equal([0.5f, 0.5f], sound[^2..]);
        Assert.True(_source.IsPlaying);
        Assert.Equal(0.5f, _source.Position, 3);

        Assert.Equal(0, MixSound(0.6)[^1]);
        Assert.False(_source.IsPlaying);
    }

    [Fact]
    public void ThePositionAdvancesOnceIfBothTheMixerAndTheFramesRun()
    {
        Play(CreateConstantClip(0.5f, 2 * SamplesPerSecond));
        for (var frame = 0; frame < 60; frame++)
        {
            MixSound(1 / 60.0);
            _host.RunFrames();
        }

        Assert.Equal(1, _source.Position, 2);
    }

    public static TheoryData<string, Action<AudioSource>> Changes => new()
    {
        { "stop", static source => source.Stop() },
        { "pause", static source => source.Pause() },
        { "play again", static source => source.Play() },
        { "volume", static source => source.Volume = 0.1f },
        { "destroy", static source => source.Object.Destroy() },
        { "program paused", static _ => GameLoop.Pause() },
        { "end of the clip", static _ => { } },
    };

    [Theory]
    [MemberData(nameof(Changes))]
    public void ChangingTheSoundNeverClicks(string change, Action<AudioSource> apply)
    {
        Play(CreateConstantClip(0.8f, SamplesPerSecond / 2));
        var before = MixSound(0.1);
        apply(_source);
        var after = MixSound(0.5);

        Assert.True(FindLargestStep([.. before, .. after]) < 0.05f, change);
    }

    [Fact]
    public void APausedSourceResumesAtItsPosition()
    {
        Play(CreateConstantClip(0.5f, SamplesPerSecond));
        MixSound(0.3);
        _source.Pause();
        Assert.Equal(0, MixSound(1)[^1]);
        Assert.False(_source.IsPlaying);

        _source.Resume();
        Assert.Equal(0.5f, MixSound(0.1)[^1]);
        Assert.Equal(0.4f, _source.Position, 1);
    }

    [Fact]
    public void SoundsAreSilentWhileTheProgramIsPaused()
    {
        Play(CreateConstantClip(0.5f, SamplesPerSecond));
        MixSound(0.1);
        GameLoop.Pause();
        MixSound(0.1);
        Assert.All(MixSound(2), sample => Assert.Equal(0, sample));

        GameLoop.Resume();
        Assert.Equal(0.5f, MixSound(0.1)[^1]);
    }

    [Theory]
    [InlineData(48_000, 1, 440)]
    [InlineData(44_100, 1, 440)]
    [InlineData(22_050, 2, 880)]
    [InlineData(48_000, 0.5f, 220)]
    public void TheFrequencyDependsOnThePitchButNotOnTheSampleRate(int sampleRate, float pitch, int tone)
    {
        _source.Pitch = pitch;
        _source.IsLooping = true;
        Play(AudioClip.FromSamples("a", CreateSineWave(440, sampleRate), 1, sampleRate));

        var left = MixSound(2).Where((_, i) => i % 2 == 0).ToArray();

        var periods = left.Zip(left.Skip(1)).Count(static pair => pair.First < 0 && pair.Second >= 0);
        Assert.InRange(periods, (2 * tone) - 2, (2 * tone) + 2);

        var stereo = left.SelectMany(static sample => new[] { sample, sample }).ToArray();
        Assert.True(FindLargestStep(stereo) < 2 * MathF.PI * tone / SamplesPerSecond, "The loop has an audible gap.");
    }

    [Fact]
    public void ManySoundsTogetherAreLimitedWithoutDistortion()
    {
        Play(AudioClip.FromSamples("a", CreateSineWave(300, SamplesPerSecond, 0.8f)));
        Assert.Equal(0.8f, MixSound(0.5).Max(), 2);

        for (var i = 0; i < 20; i++)
        {
            _source.PlayOnce(AudioClip.FromSamples("b", CreateSineWave(200 + (30 * i), SamplesPerSecond)));
        }

        var sound = MixSound(0.4);
        Assert.All(sound, static sample => Assert.InRange(sample, -1, 1));
        Assert.True(sound.Count(static sample => Math.Abs(sample) > 0.95f) < sound.Length / 50, "The sound is distorted.");
    }

    [Fact]
    public void SoundsAdvanceWithGameTimeWithoutASoundOutput()
    {
        Play(CreateConstantClip(1, 2 * SamplesPerSecond));
        _source.PlayOnce(CreateConstantClip(1, 10 * SamplesPerSecond));

        _host.Run(1);
        Assert.Equal(1, _source.Position, 2);
        Assert.True(_source.IsPlaying);

        _host.Run(1.1);
        Assert.False(_source.IsPlaying);
    }

    [Theory]
    [InlineData(IntegerFormat, 8, 1, 0.02f)]
    [InlineData(IntegerFormat, 16, 2, 0.0001f)]
    [InlineData(IntegerFormat, 24, 2, 0.0001f)]
    [InlineData(IntegerFormat, 32, 1, 0.0001f)]
    [InlineData(FloatFormat, 32, 2, 0.0001f)]
    public void WavFilesCanBeLoadedAtOnceOrStreamed(int kind, int bits, int channels, float tolerance)
    {
        float[] samples = CreateSineWave(100, 8000, 0.7f);
        var path = Path.Combine(_host.DataFolder, "wave.wav");
        File.WriteAllBytes(path, CreateWavFile(kind, bits, channels, samples));

        foreach (var clip in new[] { AudioClip.Load(path), LoadStreamedClip(path) })
        {
            Assert.Equal(samples.Length / channels, clip.FrameCount);
            Assert.Equal(channels, clip.ChannelCount);
            var stereo = new float[2 * clip.FrameCount];
            clip.Read(0, stereo);
            for (var i = 0; i < stereo.Length; i++)
            {
                Assert.Equal(samples[channels == 2 ? i : i / 2], stereo[i], tolerance);
            }
        }
    }

    [Fact]
    public void AStreamedClipIsIndependentOfItsFileOnceItPlays()
    {
        var path = Path.Combine(_host.DataFolder, "wave.wav");
        File.WriteAllBytes(path, CreateWavFile(IntegerFormat, bits: 16, channels: 1, [.. Enumerable.Repeat(0.5f, 8000)]));
        Play(new LongClip(path));
        SpinWait.SpinUntil(() => MixSound(0.01)[^1] == 0.5f, LoadingTimeout);

        File.WriteAllBytes(path, []);

        Assert.Equal(0.5f, MixSound(0.5)[^1], 0.001f);
    }

    [Fact]
    public void LoadingASoundWaitsForALockedFile()
    {
        var path = Path.Combine(_host.DataFolder, "wave.wav");
        File.WriteAllBytes(path, CreateWavFile(IntegerFormat, bits: 16, channels: 1, [.. Enumerable.Repeat(0.5f, 8000)]));

        LockUntilFirstRetry();
        Assert.Equal(8000, AudioClip.Load(path).FrameCount);
        LockUntilFirstRetry();
        var music = new LongClip(path);
        LockUntilFirstRetry();
        Play(music);
        Assert.True(SpinWait.SpinUntil(() => MixSound(0.01)[^1] == 0.5f, LoadingTimeout));

        void LockUntilFirstRetry()
        {
            var scanner = File.Open(path, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
            LockedFile.Wait = _ => scanner.Dispose();
        }
    }

    [Fact]
    public void AStreamedClipWithoutItsFileIsSilentAndLogged()
    {
        var path = Path.Combine(_host.DataFolder, "wave.wav");
        File.WriteAllBytes(path, CreateWavFile(IntegerFormat, bits: 16, channels: 1, [.. Enumerable.Repeat(0.5f, 8000)]));
        var clip = new LongClip(path);
        File.Delete(path);
        var loggedText = "";
        EngineConsole.MessageLogged += (text, _, _) => Volatile.Write(ref loggedText, text);

        Play(clip);

        Assert.True(SpinWait.SpinUntil(() => Volatile.Read(ref loggedText).Contains("wave.wav", StringComparison.Ordinal), LoadingTimeout));
        Assert.Equal(0, MixSound(0.5)[^1]);
    }

    [Fact]
    public void AnErrorNamesTheSoundThatCannotBeDecoded()
    {
        var file = CreateWavFile(IntegerFormat, bits: 16, channels: 1, CreateSineWave(100, 8000));
        byte[][] invalidFiles =
        [
            [],
            file[..30],
            new byte[100],
            CreateWavFile(kind: 85, bits: 16, channels: 1, []),
            CreateWavFile(IntegerFormat, bits: 16, channels: 6, []),
        ];
        foreach (var invalidFile in invalidFiles)
        {
            var error = Assert.Throws<InvalidDataException>(() => AudioClip.FromWav("moo", invalidFile));
            Assert.Contains("'moo'", error.Message, StringComparison.Ordinal);
        }
    }

    [Fact]
    public void MixingAllocatesNoMemory()
    {
        _source.Pitch = 1.3f;
        for (var i = 0; i < 32; i++)
        {
            _source.PlayOnce(CreateConstantClip(0.5f, SamplesPerSecond));
        }

        var buffer = new float[2048];
        AudioMixer.Fill(buffer);
        var allocated = AllocatedMemory.Measure(() =>
        {
            for (var i = 0; i < 100; i++)
            {
                AudioMixer.Fill(buffer);
            }
        });
        Assert.Equal(0, allocated);
    }

    /// <summary>Returns a clip whose beginning has been loaded in the background.</summary>
    private static AudioClip LoadStreamedClip(string path)
    {
        var clip = new LongClip(path);
        clip.StartLoading();
        SpinWait.SpinUntil(() => clip.IsLoaded, LoadingTimeout);
        return clip;
    }

    private static AudioClip CreateConstantClip(float level, int length) =>
        AudioClip.FromSamples("steady", [.. Enumerable.Repeat(level, length)]);

    private static float[] CreateSineWave(int tone, int sampleRate, float level = 0.9f) =>
        [.. Enumerable.Range(0, sampleRate).Select(i => level * MathF.Sin(2 * MathF.PI * tone * i / sampleRate))];

    /// <summary>Returns the largest difference between consecutive samples of a channel. Large ones are audible as clicks.</summary>
    private static float FindLargestStep(float[] stereo) =>
        stereo.Zip(stereo.Skip(2)).Max(static pair => Math.Abs(pair.First - pair.Second));

    /// <summary>Creates a WAV file with an additional chunk before the format.</summary>
    /// <param name="kind">The format code, such as <see cref="IntegerFormat"/>.</param>
    /// <param name="bits">The number of bits per sample.</param>
    /// <param name="channels">The number of channels.</param>
    /// <param name="samples">The samples of all channels, interleaved.</param>
    private static byte[] CreateWavFile(int kind, int bits, int channels, float[] samples)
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
            writer.Write(Encode(sample));
        }

        return file.ToArray();
        byte[] Encode(float sample)
        {
            if (kind == FloatFormat)
            {
                return BitConverter.GetBytes(sample);
            }

            if (bits == 8)
            {
                return [(byte)(128 + (127 * sample))];
            }

            // The high-order bytes of a 32-bit sample are the same sample with fewer bits.
            var skippedBytes = 4 - (bits / 8);
            return BitConverter.GetBytes((int)(sample * int.MaxValue))[skippedBytes..];
        }
    }

    private void Play(AudioClip clip)
    {
        _source.Clip = clip;
        _source.Play();
    }

    /// <summary>Mixes the given duration of stereo sound, in steps of 500 frames.</summary>
    private static float[] MixSound(double seconds)
    {
        const int step = 1000;
        var stereo = new float[2 * (int)(seconds * SamplesPerSecond)];
        for (var i = 0; i < stereo.Length; i += step)
        {
            AudioMixer.Fill(stereo.AsSpan(i, Math.Min(step, stereo.Length - i)));
        }

        return stereo;
    }
}
