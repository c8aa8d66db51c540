namespace Nexo;

/// <summary>
/// One sound that is being played. The main thread sets what it shall do; the mixing thread does it, with a short fade wherever
/// a sudden change would be heard as a click.
/// </summary>
internal sealed class Voice(AudioClip clip, AudioSource source)
{
    private const float FadeInPerFrame = 1f / 48;
    private const float FadeOutPerFrame = 1f / 240;
    private const int LastFrames = 96;
    private const float HighestPitch = 8;
    private const int HighestStep = (int)HighestPitch * AudioClip.HighestSampleRate / AudioMixer.SampleRate;

    // Shared by all voices, because only one is mixed at a time.
    private static readonly float[] Rendered = new float[2 * AudioMixer.BlockLength];
    private static readonly float[] Recorded = new float[2 * ((AudioMixer.BlockLength * HighestStep) + 4)];

    private double _position;
    private float _gain;

    public AudioSource Source => source;

    public Stage Stage { get; } = Stage.Current;

    public float Volume { get; set; } = 1;

    public float Pitch { get; set; } = 1;

    public bool Loops { get; set; }

    public bool IsPaused { get; set; }

    public bool IsStopped { get; private set; }

    /// <summary>Whether nothing more will be heard of it.</summary>
    public bool HasEnded { get; private set; }

    /// <summary>Seconds into the clip.</summary>
    public double Position => _position / clip.SampleRate;

    private double Step => Math.Clamp(Pitch, 0, HighestPitch) * (double)clip.SampleRate / AudioMixer.SampleRate;

    public void Stop() => IsStopped = true;

    /// <summary>Adds the next frames to the mix, at most a block of them.</summary>
    public void Mix(Span<float> stereo)
    {
        var holds = Stage.IsPaused || IsPaused || IsStopped || !clip.IsReady;
        if (holds && _gain == 0)
        {
            HasEnded |= IsStopped;
            return;
        }

        var frames = stereo.Length / 2;
        var step = Step;
        var rendered = Rendered.AsSpan(0, stereo.Length);
        Render(rendered, step);
        FadeEnd(rendered, step);
        Add(rendered, stereo, holds ? 0 : Volume);
        Move(frames * step);
    }

    /// <summary>Lets time pass unheard.</summary>
    public void Skip(float seconds)
    {
        HasEnded |= IsStopped;
        if (!IsPaused)
        {
            Move(seconds * AudioMixer.SampleRate * Step);
        }
    }

    private void Move(double frames)
    {
        _position += frames;
        if (_position < clip.Length)
        {
            return;
        }

        if (Loops && clip.Length > 0)
        {
            _position %= clip.Length;
        }
        else
        {
            HasEnded = true;
        }
    }

    private void Render(Span<float> stereo, double step)
    {
        var first = (long)_position;
        var fraction = _position - first;
        if (step == 1 && fraction == 0)
        {
            Read(first, stereo);
            return;
        }

        var frames = stereo.Length / 2;
        var recorded = Recorded.AsSpan(0, 2 * ((int)(fraction + (frames * step)) + 4));
        Read(first - 1, recorded);
        for (var i = 0; i < frames; i++)
        {
            var at = fraction + (i * step);
            var whole = (int)at;
            var around = recorded.Slice(2 * whole, 8);
            stereo[2 * i] = Curve(around[0], around[2], around[4], around[6], (float)(at - whole));
            stereo[(2 * i) + 1] = Curve(around[1], around[3], around[5], around[7], (float)(at - whole));
        }
    }

    /// <summary>The smooth curve through four neighbours, between the middle two.</summary>
    private static float Curve(float a, float b, float c, float d, float t) =>
        b + (0.5f * t * (c - a + (t * ((2 * a) - (5 * b) + (4 * c) - d + (t * ((3 * (b - c)) + d - a))))));

    private void Read(long frame, Span<float> stereo)
    {
        while (stereo.Length > 0)
        {
            var from = Loops && clip.Length > 0 ? (frame + clip.Length) % clip.Length : frame;
            if (from < 0 || from >= clip.Length)
            {
                var silence = from < 0 ? stereo[..2] : stereo;
                silence.Clear();
                stereo = stereo[silence.Length..];
                frame++;
                continue;
            }

            var part = stereo[..(int)Math.Min(stereo.Length, 2 * (clip.Length - from))];
            clip.Read(from, part);
            stereo = stereo[part.Length..];
            frame += part.Length / 2;
        }
    }

    private void FadeEnd(Span<float> stereo, double step)
    {
        var left = Loops || step == 0 ? double.PositiveInfinity : (clip.Length - _position) / step;
        for (var i = Math.Max(0, (int)Math.Min(left - LastFrames, stereo.Length)); i < stereo.Length / 2; i++)
        {
            var fade = (float)Math.Clamp((left - i) / LastFrames, 0, 1);
            stereo[2 * i] *= fade;
            stereo[(2 * i) + 1] *= fade;
        }
    }

    private void Add(ReadOnlySpan<float> sound, Span<float> mix, float volume)
    {
        var i = 0;
        for (; i < sound.Length && _gain != volume; i += 2)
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
