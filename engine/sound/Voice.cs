namespace Nexo;

/// <summary>
/// A sound that is being played. The main thread sets its properties, and the mixer applies them with short fades to avoid clicks.
/// </summary>
internal sealed class Voice(AudioClip clip, AudioSource source)
{
    private const int ChannelCount = AudioMixer.ChannelCount;
    private const float FadeInPerFrame = 1f / 48;
    private const float FadeOutPerFrame = 1f / 240;
    private const int FadeOutFrames = 96;
    private const float MaxPitch = 8;
    private const int MaxStep = (int)MaxPitch * AudioClip.MaxSampleRate / AudioMixer.SampleRate;

    /// <summary>The number of neighbouring audio frames from which a frame is interpolated.</summary>
    private const int InterpolatedFrameCount = 4;

    // Shared by all voices, because only one is mixed at a time.
    private static readonly float[] OutputBuffer = new float[ChannelCount * AudioMixer.FramesPerBlock];
    private static readonly float[] ClipBuffer =
        new float[ChannelCount * ((AudioMixer.FramesPerBlock * MaxStep) + InterpolatedFrameCount)];

    private double _position;
    private float _gain;

    public AudioSource Source => source;

    public Stage Stage { get; } = Stage.Current;

    public float Volume { get; set; } = 1;

    public float Pitch { get; set; } = 1;

    public bool IsLooping { get; set; }

    public bool IsPaused { get; set; }

    public bool IsStopped { get; private set; }

    /// <summary>Whether the voice has finished and can be removed.</summary>
    public bool HasEnded { get; private set; }

    /// <summary>The playback position, in seconds.</summary>
    public double Position => _position / clip.SampleRate;

    /// <summary>The playback speed: the number of audio frames of the clip that are played per audio frame of the mix.</summary>
    private double Step => Math.Clamp(Pitch, 0, MaxPitch) * (double)clip.SampleRate / AudioMixer.SampleRate;

    public void Stop() => IsStopped = true;

    /// <summary>Adds the next audio frames of the clip to the mix, at most <see cref="AudioMixer.FramesPerBlock"/>.</summary>
    public void Mix(Span<float> stereo)
    {
        var isSilent = Stage.IsPaused || IsPaused || IsStopped || !clip.IsLoaded;
        if (isSilent && _gain == 0)
        {
            HasEnded |= IsStopped;
            return;
        }

        // The main thread can change the pitch in the meantime, so it is read only once.
        var step = Step;
        var sound = OutputBuffer.AsSpan(0, stereo.Length);
        Resample(sound, step);
        FadeOutAtEnd(sound, step);

        AddToMix(sound, stereo, isSilent ? 0 : Volume);
        Advance(sound.Length / ChannelCount * step);
    }

    /// <summary>Advances the sound without playing it.</summary>
    public void Skip(float seconds)
    {
        HasEnded |= IsStopped;
        if (!IsPaused)
        {
            Advance(seconds * AudioMixer.SampleRate * Step);
        }
    }

    private void Advance(double frameCount)
    {
        _position += frameCount;
        if (_position < clip.FrameCount)
        {
            return;
        }

        if (IsLooping && clip.FrameCount > 0)
        {
            _position %= clip.FrameCount;
        }
        else
        {
            HasEnded = true;
        }
    }

    /// <summary>Reads the next part of the clip at a playback speed.</summary>
    /// <param name="step">The playback speed; see <see cref="Step"/>.</param>
    private void Resample(Span<float> stereo, double step)
    {
        var firstFrame = (long)_position;
        var offset = _position - firstFrame;
        if (step == 1 && offset == 0)
        {
            Read(firstFrame, stereo);
            return;
        }

        // The interpolation needs one more frame before each position, and two after it.
        var frameCount = stereo.Length / ChannelCount;
        var clipFrameCount = (int)(offset + (frameCount * step)) + InterpolatedFrameCount;
        var source = ClipBuffer.AsSpan(0, ChannelCount * clipFrameCount);
        Read(firstFrame - 1, source);

        for (var i = 0; i < frameCount; i++)
        {
            var position = offset + (i * step);
            var frame = (int)position;
            var fraction = (float)(position - frame);
            var neighbours = source.Slice(ChannelCount * frame, ChannelCount * InterpolatedFrameCount);
            stereo[2 * i] = Interpolate(neighbours[0], neighbours[2], neighbours[4], neighbours[6], fraction);
            stereo[(2 * i) + 1] = Interpolate(neighbours[1], neighbours[3], neighbours[5], neighbours[7], fraction);
        }
    }

    /// <summary>Interpolates between the middle two of four neighbouring samples (Catmull-Rom spline).</summary>
    private static float Interpolate(float a, float b, float c, float d, float t) =>
        b + (0.5f * t * (c - a + (t * ((2 * a) - (5 * b) + (4 * c) - d + (t * ((3 * (b - c)) + d - a))))));

    /// <summary>Reads frames of the clip as interleaved left and right samples.</summary>
    /// <remarks>Outside the clip there is silence, unless the sound loops.</remarks>
    private void Read(long firstFrame, Span<float> stereo)
    {
        while (stereo.Length > 0)
        {
            var clipFrame = IsLooping && clip.FrameCount > 0 ? (firstFrame + clip.FrameCount) % clip.FrameCount : firstFrame;
            if (clipFrame >= clip.FrameCount)
            {
                stereo.Clear();
                return;
            }

            if (clipFrame < 0)
            {
                stereo[..ChannelCount].Clear();
                stereo = stereo[ChannelCount..];
                firstFrame++;
                continue;
            }

            var available = ChannelCount * (clip.FrameCount - clipFrame);
            var part = stereo[..(int)Math.Min(stereo.Length, available)];
            clip.Read(clipFrame, part);
            stereo = stereo[part.Length..];
            firstFrame += part.Length / ChannelCount;
        }
    }

    private void FadeOutAtEnd(Span<float> stereo, double step)
    {
        if (IsLooping || step == 0)
        {
            return;
        }

        var frameCount = stereo.Length / ChannelCount;
        var remainingFrameCount = (clip.FrameCount - _position) / step;
        var fadeStart = (int)Math.Clamp(remainingFrameCount - FadeOutFrames, 0, frameCount);
        for (var i = fadeStart; i < frameCount; i++)
        {
            var fade = (float)Math.Clamp((remainingFrameCount - i) / FadeOutFrames, 0, 1);
            stereo[2 * i] *= fade;
            stereo[(2 * i) + 1] *= fade;
        }
    }

    private void AddToMix(ReadOnlySpan<float> sound, Span<float> mix, float volume)
    {
        // First fades the gain to the volume, frame by frame. The rest of the sound has a constant gain.
        var i = 0;
        for (; i < sound.Length && _gain != volume; i += ChannelCount)
        {
            _gain = _gain < volume ? Math.Min(volume, _gain + FadeInPerFrame) : Math.Max(volume, _gain - FadeOutPerFrame);
            mix[i] += sound[i] * _gain;
            mix[i + 1] += sound[i + 1] * _gain;
        }

        for (; i < sound.Length; i++)
        {
            mix[i] += sound[i] * _gain;
        }
    }
}
