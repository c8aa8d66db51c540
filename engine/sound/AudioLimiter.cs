namespace Nexo;

/// <summary>Lowers the volume briefly when the mix is too loud, and softens the peaks that remain.</summary>
internal sealed class AudioLimiter
{
    private const float Knee = 0.9f;
    private const int AttackFrames = 32;
    private const float ReleasePerBlock = 0.01f;
    private float _gain = 1;

    /// <summary>Limits the volume of a block of interleaved stereo samples.</summary>
    public void Apply(Span<float> stereo)
    {
        var peak = 0f;
        foreach (var sample in stereo)
        {
            peak = Math.Max(peak, Math.Abs(sample));
        }

        var requiredGain = peak > Knee ? Knee / peak : 1;
        if (requiredGain >= 1 && _gain >= 1)
        {
            return;
        }

        var nextGain = Math.Min(requiredGain, _gain + ReleasePerBlock);
        for (var i = 0; i < stereo.Length; i++)
        {
            // The gain changes gradually at the start of the block. Each frame consists of two samples.
            var attackProgress = Math.Min(1, i / (2f * AttackFrames));
            var gain = _gain + ((nextGain - _gain) * attackProgress);
            stereo[i] = SoftenPeak(stereo[i] * gain);
        }

        _gain = nextGain;
    }

    private static float SoftenPeak(float sample)
    {
        var level = Math.Abs(sample);
        if (level <= Knee)
        {
            return sample;
        }

        const float Headroom = 1 - Knee;
        var softened = Knee + (Headroom * MathF.Tanh((level - Knee) / Headroom));
        return MathF.CopySign(softened, sample);
    }
}
