namespace Vrelworks.Framework.Core.Network.Http;

/// <summary>Gives the waits between the attempts of one request, in milliseconds. Whoever tries again decides when to stop.</summary>
public class ExponentialBackOff(
    int initialInterval = ExponentialBackOff.DefaultInitialInterval,
    int maxInterval = ExponentialBackOff.DefaultMaxInterval,
    float multiplier = ExponentialBackOff.DefaultMultiplier)
{
    public const int DefaultInitialInterval = 500;
    public const int DefaultMaxInterval = 3_600_000;
    public const float DefaultMultiplier = 4;

    private int _currentInterval = initialInterval;

    public int Next()
    {
        var interval = _currentInterval;
        _currentInterval = (int)MathF.Min(MathF.Floor(multiplier * interval), maxInterval);
        return interval;
    }
}
