/*
 * Lowers the gain when a block's peak passes the knee, recovers it slowly over later calls, and
 * bends what still exceeds the knee.
 */
namespace Nexo;

/// <summary>Turns the whole mix down for a moment when it grows too loud, and rounds off the peaks that were quicker.</summary>
internal sealed class Limiter
{
    private const float Knee = 0.9f;
    private const int AttackFrames = 32;
    private const float ReleasePerBlock = 0.01f;
    private float _gain = 1;

    public void Apply(Span<float> stereo)
    {
        var peak = 0f;
        foreach (var sample in stereo)
        {
            peak = Math.Max(peak, Math.Abs(sample));
        }

        var wanted = peak > Knee ? Knee / peak : 1;
        if (wanted >= 1 && _gain >= 1)
        {
            return;
        }

        // Drops at once but recovers in steps: from 0.5, a quiet block reaches only 0.51.
        var gain = Math.Min(wanted, _gain + ReleasePerBlock);
        for (var i = 0; i < stereo.Length; i++)
        {
            // Ramps over 64 interleaved samples so the gain does not jump; peaks before that can
            // still pass the knee.
            var attack = Math.Min(1, i / (2f * AttackFrames));
            stereo[i] = RoundOff(stereo[i] * (_gain + ((gain - _gain) * attack)));
        }

        _gain = gain;
    }

    private static float RoundOff(float sample)
    {
        var size = Math.Abs(sample);
        // Tanh keeps the result within 1: a size of 1 becomes about 0.976.
        return size <= Knee ? sample : MathF.CopySign(Knee + ((1 - Knee) * MathF.Tanh((size - Knee) / (1 - Knee))), sample);
    }
}
