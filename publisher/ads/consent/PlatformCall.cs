using System.Collections;
using Outside.Consent;

namespace Quenza.Ads;

/// <summary>
/// Asks the consent platform, which need not answer. What comes after its limit is an error, and what comes later still is no answer to
/// the next question.
/// </summary>
internal static class PlatformCall
{
    /// <summary>Real seconds that the platform has for an answer. Screens are none of its calls: they wait for the player.</summary>
    private const float Limit = 10;

    /// <param name="ask">Gets what to do with a good answer and with a bad one.</param>
    public static void Ask(Action<Action<ConsentReadyStatus>, Action<string>> ask, Action<CallbackExecutionContext> then) => Within<CallbackExecutionContext>(
        answer => ask(status => answer(new CallbackExecutionContext(true, status, null)), error => answer(new CallbackExecutionContext(true, null, error))),
        answer => then(answer ?? new CallbackExecutionContext(false, null, $"The platform has not answered within {Limit} seconds.")));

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
