/*
 * Plays clips through one AudioSource and checks the samples that the mixer returns, without a
 * sound device. Most tests start a clip with Play, pull sound with MixSound and compare levels,
 * positions or steps between samples. Because time passes for the mixer only as samples are
 * pulled, the tests control exactly how far a clip has played. Others advance the host instead, or
 * load WAV files that CreateWavFile builds in memory. Streamed clips load in the background, so
 * their tests poll with a timeout.
 */
using System.Text;
using Xunit;

namespace Nexo.Tests.Services;

public sealed class AudioTests : IDisposable
{
    /// <summary>
    /// Counts the samples of one channel. A second of stereo sound therefore has twice as many
    /// array elements.
    /// </summary>
    private const int SamplesPerSecond = AudioMixer.SampleRate;
    private const int IntegerFormat = 1;
    private const int FloatFormat = 3;
    private static readonly TimeSpan LoadingTimeout = TimeSpan.FromSeconds(20);
    /// <summary>
    /// Field initializers run in textual order, so the host exists before the source is created in
    /// its scene. Keep the host first.
    /// </summary>
    private readonly HeadlessHost _host = new();
    private readonly AudioSource _source = SceneObject.Create("speaker").Add<AudioSource>();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ASourcePlaysItsClipOnBothChannelsAndStops()
    {
        const float Level = 0.5f;
        Play(CreateConstantClip(Level, SamplesPerSecond));

        // The result is interleaved, so its last two elements are the left and right sample of the
        // final frame.
        var stereo = MixSound(0.5);
        Assert.Equal([Level, Level], stereo[^2..]);
        Assert.True(_source.IsPlaying);
        Assert.Equal(0.5f, _source.Position, 3);

        // The clip ends after one second.
        Assert.Equal(0, MixSound(0.6)[^1]);
        Assert.False(_source.IsPlaying);
    }

    [Fact]
    public void ThePositionAdvancesOnceIfBothTheMixerAndTheFramesRun()
    {
        Play(CreateConstantClip(0.5f, 2 * SamplesPerSecond));
        // Each round passes 1/60 second in the mixer and also runs the host. If both moved the
        // position, it would be well past 1 after 60 rounds.
        for (var frame = 0; frame < 60; frame++)
        {
            MixSound(1 / 60.0);
            _host.RunFrames();
        }

        Assert.Equal(1, _source.Position, 2);
    }

    /// <summary>
    /// Each entry has a description, which is shown if the test fails, and a change that is made
    /// while the clip plays. The last entry changes nothing, because there the clip simply runs
    /// out.
    /// </summary>
    public static TheoryData<string, Action<AudioSource>> SoundChanges => new()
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
    [MemberData(nameof(SoundChanges))]
    public void ChangingTheSoundNeverClicks(string description, Action<AudioSource> changeSound)
    {
        // The clip lasts 0.5 seconds and 0.6 seconds are mixed, so its end is reached even without
        // a change. At a constant level of 0.8, an abrupt cut would be a step of 0.8, far above
        // the limit of 0.05.
        Play(CreateConstantClip(0.8f, SamplesPerSecond / 2));
        var soundBefore = MixSound(0.1);
        changeSound(_source);
        var soundAfter = MixSound(0.5);

        // Both parts are joined before measuring, because a click would most likely be at the
        // boundary between them.
        Assert.True(FindLargestStep([.. soundBefore, .. soundAfter]) < 0.05f, description);
    }

    [Fact]
    public void APausedSourceResumesAtItsPosition()
    {
        Play(CreateConstantClip(0.5f, SamplesPerSecond));
        MixSound(0.3);
        _source.Pause();
        // The pause is longer than the rest of the clip. If the position went on during the pause,
        // the clip would be over and could not resume.
        Assert.Equal(0, MixSound(1)[^1]);
        Assert.False(_source.IsPlaying);

        _source.Resume();
        Assert.Equal(0.5f, MixSound(0.1)[^1]);
        // 0.3 seconds before the pause and 0.1 after it make 0.4. One decimal place leaves room
        // for a short fade.
        Assert.Equal(0.4f, _source.Position, 1);
    }

    [Fact]
    public void SoundsAreSilentWhileTheProgramIsPaused()
    {
        Play(CreateConstantClip(0.5f, SamplesPerSecond));
        MixSound(0.1);
        GameLoop.Pause();

        // The sound fades out at first.
        MixSound(0.1);
        Assert.All(MixSound(2), static sample => Assert.Equal(0, sample));

        // More than two seconds have been mixed since the pause, but the clip lasts only one.
        // Hearing it again shows that its position stood still.
        GameLoop.Resume();
        Assert.Equal(0.5f, MixSound(0.1)[^1]);
    }

    /// <summary>
    /// The expected frequency is 440 times the pitch, whatever the sample rate of the clip: 880 for
    /// a pitch of 2 and 220 for 0.5.
    /// </summary>
    [Theory]
    [InlineData(48_000, 1, 440)]
    [InlineData(44_100, 1, 440)]
    [InlineData(22_050, 2, 880)]
    [InlineData(48_000, 0.5f, 220)]
    public void ALoopHasTheFrequencyOfItsPitchAtEverySampleRateAndNoGaps(int sampleRate, float pitch, int expectedFrequency)
    {
        // The tone has 440 whole periods in its one second, so its end fits its beginning and any
        // gap must come from the looping.
        _source.Pitch = pitch;
        _source.IsLooping = true;
        Play(AudioClip.FromSamples("tone", CreateSineWave(440, sampleRate), channelCount: 1, sampleRate));

        const int Seconds = 2;
        // At a pitch of 1, the clip starts again after one second, so the mixed sound contains the
        // seam.
        var stereo = MixSound(Seconds);

        // The wave rises through zero once in each period.
        var left = stereo.Where(static (_, i) => i % 2 == 0).ToArray();
        // Pairs each left sample with the next one. For 440 periods per second, about 880 rises
        // are expected in two seconds. The tolerance of 2 covers incomplete periods at the ends.
        var periodCount = left.Zip(left.Skip(1)).Count(static pair => pair.First < 0 && pair.Second >= 0);
        Assert.InRange(periodCount, (Seconds * expectedFrequency) - 2, (Seconds * expectedFrequency) + 2);

        // A sine wave of level 1 changes by at most 2π · frequency / sample rate from one sample
        // to the next, about 0.058 for 440 Hz at 48,000 samples per second. The tone has a level
        // of 0.9, which leaves a margin of a tenth for interpolation.
        var steepestSlope = 2 * MathF.PI * expectedFrequency / SamplesPerSecond;
        Assert.True(FindLargestStep(stereo) < steepestSlope, "The loop has an audible gap.");
    }

    [Fact]
    public void ManySoundsTogetherAreLimitedWithoutDistortion()
    {
        Play(AudioClip.FromSamples("first", CreateSineWave(300, SamplesPerSecond, level: 0.8f)));
        Assert.Equal(0.8f, MixSound(0.5).Max(), 2);

        // Adds tones from 200 to 770 Hz to the first one. With 20 levels of 0.9 and one of 0.8,
        // the plain sum could reach 18.8, so the mixer has to limit it.
        for (var i = 0; i < 20; i++)
        {
            _source.PlayOnce(AudioClip.FromSamples("another", CreateSineWave(200 + (30 * i), SamplesPerSecond)));
        }

        // Samples that are cut off at the limit would distort the sound, so only a few of them may be close to it.
        var sound = MixSound(0.4);
        Assert.All(sound, static sample => Assert.InRange(sample, -1, 1));
        // Less than 2 percent of the samples may exceed 0.95.
        Assert.True(sound.Count(static sample => Math.Abs(sample) > 0.95f) < sound.Length / 50, "The sound is distorted.");
    }

    [Fact]
    public void SoundsAdvanceWithGameTimeWithoutASoundOutput()
    {
        Play(CreateConstantClip(1, 2 * SamplesPerSecond));
        // This sound outlasts the clip of two seconds. IsPlaying must still become false after 2.1
        // seconds, so it describes the clip and not the sounds of PlayOnce.
        _source.PlayOnce(CreateConstantClip(1, 10 * SamplesPerSecond));

        // Nothing calls AudioMixer.Fill here, so only the time of the host can move the position.
        _host.Run(1);
        Assert.Equal(1, _source.Position, 2);
        Assert.True(_source.IsPlaying);

        _host.Run(1.1);
        Assert.False(_source.IsPlaying);
    }

    /// <summary>
    /// The tolerance follows the resolution: one step is about 0.008 with 8 bits, but only 0.00003
    /// with 16 bits.
    /// </summary>
    [Theory]
    [InlineData(IntegerFormat, 8, 1, 0.02f)]
    [InlineData(IntegerFormat, 16, 2, 0.0001f)]
    [InlineData(IntegerFormat, 24, 2, 0.0001f)]
    [InlineData(IntegerFormat, 32, 1, 0.0001f)]
    [InlineData(FloatFormat, 32, 2, 0.0001f)]
    public void WavFilesCanBeLoadedAtOnceOrStreamed(int format, int bitsPerSample, int channelCount, float tolerance)
    {
        // These 8000 samples are 8000 frames in a file with one channel. With two channels, they
        // are read as interleaved pairs, which makes 4000 frames.
        float[] samples = CreateSineWave(100, 8000, 0.7f);
        var path = Path.Combine(_host.DataFolder, "wave.wav");
        File.WriteAllBytes(path, CreateWavFile(format, bitsPerSample, channelCount, samples));

        foreach (var clip in new[] { AudioClip.Load(path), LoadStreamedClip(path) })
        {
            Assert.Equal(samples.Length / channelCount, clip.FrameCount);
            Assert.Equal(channelCount, clip.ChannelCount);

            // Both channels play the same samples if the file has only one channel.
            var stereo = new float[2 * clip.FrameCount];
            clip.Read(0, stereo);
            for (var i = 0; i < stereo.Length; i++)
            {
                // Clips are read as stereo. For one channel, elements 0 and 1 are both sample 0,
                // and elements 2 and 3 are both sample 1.
                var expectedSample = samples[channelCount == 2 ? i : i / 2];
                Assert.Equal(expectedSample, stereo[i], tolerance);
            }
        }
    }

    [Fact]
    public void AStreamedClipIsIndependentOfItsFileOnceItPlays()
    {
        var path = WriteConstantWavFile(0.5f);
        Play(new LongClip(path));
        // The clip loads in the background, so short pieces of 0.01 seconds are mixed until its
        // level is heard.
        SpinWait.SpinUntil(() => MixSound(0.01)[^1] == 0.5f, LoadingTimeout);

        // Emptying the file while the clip plays shows whether the mixer still depends on it.
        File.WriteAllBytes(path, []);

        Assert.Equal(0.5f, MixSound(0.5)[^1], 0.001f);
    }

    [Fact]
    public void LoadingASoundWaitsForALockedFile()
    {
        var path = WriteConstantWavFile(0.5f);

        LockUntilFirstRetry();
        Assert.Equal(8000, AudioClip.Load(path).FrameCount);

        // A long clip opens the file twice: when it is created and when it is played.
        LockUntilFirstRetry();
        var music = new LongClip(path);
        LockUntilFirstRetry();
        Play(music);
        Assert.True(SpinWait.SpinUntil(() => MixSound(0.01)[^1] == 0.5f, LoadingTimeout));

        // Opens the file without sharing, so that other attempts to open it fail. The first wait
        // for a retry then closes it. Each lock serves one opening only, so it has to be set again
        // before the next.
        void LockUntilFirstRetry()
        {
            var otherProgram = File.Open(path, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
            LockedFile.Wait = _ => otherProgram.Dispose();
        }
    }

    [Fact]
    public void AStreamedClipWithoutItsFileIsSilentAndLogged()
    {
        // The file must exist while the clip is created, so that the failure happens when it is
        // played.
        var path = WriteConstantWavFile(0.5f);
        var clip = new LongClip(path);
        File.Delete(path);
        var loggedText = "";
        // The handler is added before playing so that no message is missed. Volatile access makes
        // the text visible to the polling loop even if another thread logs it.
        EngineConsole.MessageLogged += (text, _, _) => Volatile.Write(ref loggedText, text);

        Play(clip);

        Assert.True(SpinWait.SpinUntil(() => Volatile.Read(ref loggedText).Contains("wave.wav", StringComparison.Ordinal), LoadingTimeout));
        Assert.Equal(0, MixSound(0.5)[^1]);
    }

    [Fact]
    public void AnErrorNamesTheSoundThatCannotBeDecoded()
    {
        // The invalid files are an empty one, one that ends within the size of the format chunk,
        // one of zeros only, one with another format code and one with six channels.
        var validFile = CreateWavFile(IntegerFormat, bitsPerSample: 16, channelCount: 1, CreateSineWave(100, 8000));
        const int Mp3Format = 85;
        byte[][] invalidFiles =
        [
            [],
            validFile[..30],
            new byte[100],
            CreateWavFile(Mp3Format, bitsPerSample: 16, channelCount: 1, []),
            CreateWavFile(IntegerFormat, bitsPerSample: 16, channelCount: 6, []),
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

        // The first call is not measured, so memory that is set up only once does not count.
        var buffer = new float[2048];
        AudioMixer.Fill(buffer);
        var allocatedBytes = AllocatedMemory.Measure(() =>
        {
            for (var i = 0; i < 100; i++)
            {
                AudioMixer.Fill(buffer);
            }
        });
        Assert.Equal(0, allocatedBytes);
    }

    /// <summary>Returns a clip that has been loaded in the background.</summary>
    private static AudioClip LoadStreamedClip(string path)
    {
        var clip = new LongClip(path);
        // The clip will be read directly and not played, so its loading is started here and
        // awaited.
        clip.StartLoading();
        SpinWait.SpinUntil(() => clip.IsLoaded, LoadingTimeout);
        return clip;
    }

    private static AudioClip CreateConstantClip(float level, int length) =>
        AudioClip.FromSamples("steady", [.. Enumerable.Repeat(level, length)]);

    /// <summary>
    /// Creates one second of sound. A whole number as the tone gives whole periods, so the wave can
    /// be repeated without a step.
    /// </summary>
    private static float[] CreateSineWave(int tone, int sampleRate, float level = 0.9f) =>
        [.. Enumerable.Range(0, sampleRate).Select(i => level * MathF.Sin(2 * MathF.PI * tone * i / sampleRate))];

    /// <summary>Returns the largest difference between consecutive samples of a channel. Large ones are audible as clicks.</summary>
    private static float FindLargestStep(float[] stereo) =>
        stereo.Zip(stereo.Skip(2)).Max(static pair => Math.Abs(pair.First - pair.Second));

    /// <summary>Creates a WAV file with an additional chunk before the format.</summary>
    /// <param name="format">The format code, such as <see cref="IntegerFormat"/>.</param>
    /// <param name="samples">The samples of all channels, interleaved.</param>
    private static byte[] CreateWavFile(int format, int bitsPerSample, int channelCount, float[] samples)
    {
        const int SampleRate = 8000;
        var bytesPerSample = bitsPerSample / 8;
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        // The additional LIST chunk has a size of 3 but takes four bytes, because chunks are
        // padded to an even length. A reader that ignores this looks for the format one byte too
        // early. The format chunk has 16 bytes, which are the six fields below.
        writer.Write(Encoding.ASCII.GetBytes("RIFF\u0024\0\0\0WAVELIST\u0003\0\0\0abc\0fmt \u0010\0\0\0"));
        writer.Write((short)format);
        writer.Write((short)channelCount);
        writer.Write(SampleRate);
        writer.Write(SampleRate * channelCount * bytesPerSample);
        writer.Write((short)(channelCount * bytesPerSample));
        writer.Write((short)bitsPerSample);
        writer.Write(Encoding.ASCII.GetBytes("data"));
        // The samples of all channels are already counted in the array, so the size must not be
        // multiplied by the channel count.
        writer.Write(samples.Length * bytesPerSample);
        foreach (var sample in samples)
        {
            writer.Write(Encode(sample));
        }

        return file.ToArray();

        byte[] Encode(float sample)
        {
            if (format == FloatFormat)
            {
                return BitConverter.GetBytes(sample);
            }

            if (bitsPerSample == 8)
            {
                // Samples of 8 bits are unsigned, with silence at 128: -1 becomes 1 and 1 becomes
                // 255.
                return [(byte)(128 + (127 * sample))];
            }

            // The high-order bytes of a 32-bit sample are the same sample with fewer bits.
            var skippedByteCount = 4 - bytesPerSample;
            // The low-order bytes come first, so they are the ones to skip. For 16 bits, a level
            // of 0.5 is 0x40000000 and keeps 0x4000, which is exactly half of 32,768. This is why
            // tests can compare the mixed sound with 0.5 exactly.
            return BitConverter.GetBytes((int)(sample * int.MaxValue))[skippedByteCount..];
        }
    }

    /// <summary>Writes a WAV file of one second in which all samples have the same value. Returns its path.</summary>
    private string WriteConstantWavFile(float level)
    {
        const int SampleRate = 8000;
        var path = Path.Combine(_host.DataFolder, "wave.wav");
        float[] samples = [.. Enumerable.Repeat(level, SampleRate)];
        File.WriteAllBytes(path, CreateWavFile(IntegerFormat, bitsPerSample: 16, channelCount: 1, samples));
        return path;
    }

    private void Play(AudioClip clip)
    {
        _source.Clip = clip;
        _source.Play();
    }

    /// <summary>Mixes the given duration of stereo sound, in blocks of 500 frames.</summary>
    /// <returns>The samples of both channels, interleaved.</returns>
    private static float[] MixSound(double seconds)
    {
        const int SamplesPerBlock = 2 * 500;
        var stereo = new float[2 * (int)(seconds * SamplesPerSecond)];
        // The last block is shorter if the duration is not a multiple of 500 frames.
        for (var i = 0; i < stereo.Length; i += SamplesPerBlock)
        {
            AudioMixer.Fill(stereo.AsSpan(i, Math.Min(SamplesPerBlock, stereo.Length - i)));
        }

        return stereo;
    }
}
