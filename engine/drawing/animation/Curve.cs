namespace Nexo;

/// <summary>A smooth curve through keyframes, such as the opacity over time.</summary>
/// <remarks>
/// The curve is flat at its ends and at turning points, and never overshoots a key. Before the first and after the last key it is constant.
/// </remarks>
public sealed class Curve
{
    private readonly (float Time, float Value)[] _keys;
    private readonly float[] _slopes;

    /// <summary>Creates a curve from keys that are sorted by time.</summary>
    public Curve(params ReadOnlySpan<(float Time, float Value)> keys)
    {
        if (keys.Length == 0)
        {
            throw new ArgumentException("A curve needs at least one key.", nameof(keys));
        }

        for (var i = 1; i < keys.Length; i++)
        {
            // The negated comparison also rejects NaN.
            if (!(keys[i].Time > keys[i - 1].Time))
            {
                throw new ArgumentException(
                    $"Keys must be sorted by time, but {keys[i].Time} s comes after {keys[i - 1].Time} s.", nameof(keys));
            }
        }

        _keys = keys.ToArray();
        _slopes = new float[keys.Length];
        for (var i = 1; i < keys.Length - 1; i++)
        {
            _slopes[i] = GetSlopeAtKey(GetSegmentSlope(i - 1), GetSegmentSlope(i));
        }
    }

    /// <summary>A curve with the constant value 1.</summary>
    public static Curve One { get; } = new((0, 1));

    /// <summary>Returns the value of the curve at a time.</summary>
    public float Evaluate(float time)
    {
        var nextKey = 0;
        while (nextKey < _keys.Length && _keys[nextKey].Time <= time)
        {
            nextKey++;
        }

        if (nextKey == 0 || nextKey == _keys.Length)
        {
            return _keys[Math.Max(0, nextKey - 1)].Value;
        }

        // Cubic Hermite interpolation between the two keys around the time.
        var previous = _keys[nextKey - 1];
        var next = _keys[nextKey];
        var duration = next.Time - previous.Time;
        var t = (time - previous.Time) / duration;
        var remaining = 1 - t;
        return (remaining * remaining * ((1 + (2 * t)) * previous.Value + (t * duration * _slopes[nextKey - 1])))
            + (t * t * ((3 - (2 * t)) * next.Value - (remaining * duration * _slopes[nextKey])));
    }

    /// <summary>
    /// Returns the slope at a key, chosen so that the curve does not overshoot: 0 at a turning point, otherwise the harmonic mean of the
    /// slopes before and after the key.
    /// </summary>
    private static float GetSlopeAtKey(float before, float after) => before * after <= 0 ? 0 : 2 * before * after / (before + after);

    private float GetSegmentSlope(int key) => (_keys[key + 1].Value - _keys[key].Value) / (_keys[key + 1].Time - _keys[key].Time);
}
