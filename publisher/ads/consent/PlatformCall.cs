using System.Collections;
using Outside.Consent;

namespace Quenza.Ads;

/// <summary>What the consent platform has answered: the player's decisions, or why not.</summary>
internal sealed record PlatformAnswer(ConsentReadyStatus? Status, string? Error);

/// <summary>
/// Asks the consent platform, which need not answer. What comes after its limit is an error, and what comes later still is no answer to
/// the next question.
/// </summary>
internal static class PlatformCall
{
    /// <summary>Real seconds that the platform has for an answer. Screens are none of its calls: they wait for the player.</summary>
    private const float Limit = 10;

    /// <param name="ask">Gets what to do with a good answer and with a bad one.</param>
    public static void Ask(Action<Action<ConsentReadyStatus>, Action<string>> ask, Action<PlatformAnswer> then) => Within<PlatformAnswer>(
        answer => ask(status => answer(new PlatformAnswer(status, null)), error => answer(new PlatformAnswer(null, error))),
        answer => then(answer ?? new PlatformAnswer(null, $"The platform has not answered within {Limit} seconds.")));

    /// <summary>Goes on with the answer, or without one when it does not come in time.</summary>
    public static void Within<T>(Action<Action<T>> ask, Action<T?> then)
        where T : class
    {
        var isOver = false;
        ask(End);
        if (!isOver)
        {
            AdRoutines.Start(Wait());
        }

        void End(T? answer)
        {
            if (!isOver)
            {
                isOver = true;
                then(answer);
            }
        }

        IEnumerator Wait()
        {
            yield return Nexo.Wait.RealSeconds(Limit);
            End(null);
        }
    }
}
