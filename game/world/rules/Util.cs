using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;

namespace Vrelworks.Orchado;

/// <summary>Helper methods for Unix time, delayed calls and random selection.</summary>
public static class Util
{
    public const long ONEMINUTE = 60;
    public static readonly DateTime unixstart = new(1970, 1, 1);

    /// <summary>Returns the current Unix time in whole seconds.</summary>
    public static long GetTime() => GetTimestampFromDateTime(Clock.UtcNow);

    /// <summary>Converts a time to Unix time in whole seconds. A time of unspecified kind counts as local time.</summary>
    public static long GetTimestampFromDateTime(DateTime timestamp) => (long)(timestamp.ToUniversalTime() - unixstart).TotalSeconds;

    /// <summary>
    /// Calls an action after a delay in seconds of game time, but not before the next frame. Scene changes do not cancel the call.
    /// </summary>
    public static void DelayedCall(float delay, Action action) => SceneAttachment.AttachCoroutine(WaitOnAction(delay, action));

    public static IEnumerator WaitOnAction(float delay, Action action)
    {
        yield return Wait.Seconds(delay);
        action();
    }

    /// <summary>
    /// Returns a random key, with a probability proportional to its weight. Returns the default value if the sum of the weights is 0.
    /// </summary>
    public static TKey? weightedRandom<TKey>(Dictionary<TKey, int> weights)
        where TKey : notnull
    {
        var remainingWeight = GameRandom.Range(0, weights.Values.Sum());
        foreach (var (key, weight) in weights)
        {
            remainingWeight -= weight;
            if (remainingWeight < 0)
            {
                return key;
            }
        }

        return default;
    }
}
