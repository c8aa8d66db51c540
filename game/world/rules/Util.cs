using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;

namespace Vrelworks.Orchado;

/// <summary>Small things that rules and menus share.</summary>
public static class Util
{
    public const long ONEMINUTE = 60;
    public static readonly DateTime unixstart = new(1970, 1, 1);

    /// <summary>Whole seconds since 1970.</summary>
    public static long GetTime() => GetTimestampFromDateTime(Clock.UtcNow);

    /// <summary>Whole seconds from 1970 to a time; one without a zone is the device's.</summary>
    public static long GetTimestampFromDateTime(DateTime timestamp) => (long)(timestamp.ToUniversalTime() - unixstart).TotalSeconds;

    /// <summary>Runs an action after some seconds of game time, in the next frame at the earliest, whatever becomes of the scene.</summary>
    public static void DelayedCall(float delay, Action action) => SceneAttachment.AttachCoroutine(WaitOnAction(delay, action));

    public static IEnumerator WaitOnAction(float delay, Action action)
    {
        yield return Wait.Seconds(delay);
        action();
    }

    /// <summary>A key, the likelier the higher its weight; none when all weigh nothing.</summary>
    public static TKey? weightedRandom<TKey>(Dictionary<TKey, int> weights)
        where TKey : notnull
    {
        var drawn = GameRandom.Range(0, weights.Values.Sum());
        foreach (var (key, weight) in weights)
        {
            drawn -= weight;
            if (drawn < 0)
            {
                return key;
            }
        }

        return default;
    }
}
