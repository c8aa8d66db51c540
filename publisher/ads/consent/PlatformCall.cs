using System.Collections;
using Outside.Consent;

namespace Quenza.Ads;

/// <summary>
/// Sends requests to the consent platform with a timeout. A missing response is treated as an error, and a late response is ignored.
/// </summary>
internal static class PlatformCall
{
    /// <summary>The timeout in real seconds. It does not apply to consent dialogs, which wait for the player.</summary>
    private const float Limit = 10;

    /// <param name="ask">Sends the request. Receives a success callback and an error callback.</param>
    public static void Ask(Action<Action<ConsentReadyStatus>, Action<string>> ask, Action<CallbackExecutionContext> then) => Within<CallbackExecutionContext>(
        answer => ask(status => answer(new CallbackExecutionContext(true, status, null)), error => answer(new CallbackExecutionContext(true, null, error))),
        answer => then(answer ?? new CallbackExecutionContext(false, null, $"The platform has not answered within {Limit} seconds.")));

    /// <summary>Sends a request and calls <paramref name="then"/> with the response, or with null after a timeout.</summary>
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
