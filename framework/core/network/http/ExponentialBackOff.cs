namespace Vrelworks.Framework.Core.Network.Http;

/// <summary>Calculates the delays between retries of a request, in milliseconds. The caller decides when to stop retrying.</summary>
public class ExponentialBackOff(
    int initialInterval = ExponentialBackOff.defaultInitialInterval,
    int maxInterval = ExponentialBackOff.defaultMaxInterval,
    float multiplier = ExponentialBackOff.defaultMultiplier)
{
    public const int defaultInitialInterval = 500;
    public const int defaultMaxInterval = 3_600_000;
    public const float defaultMultiplier = 4;

    private int _currentInterval = initialInterval;

    public int Next()
    {
        var interval = _currentInterval;
        _currentInterval = (int)MathF.Min(MathF.Floor(multiplier * interval), maxInterval);
        return interval;
    }
}
