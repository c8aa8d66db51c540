using System.Collections;
using Nexo;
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
    public static void Ask(Action<Action<ConsentReadyStatus>, Action<string>> ask, Action<CallbackExecutionContext> then)
    {
        Within<CallbackExecutionContext>(SendRequest, response => then(response ?? CreateTimeoutResult()));

        void SendRequest(Action<CallbackExecutionContext> complete) => ask(
            status => complete(new CallbackExecutionContext(HasExecuted: true, status, ErrorMessage: null)),
            error => complete(new CallbackExecutionContext(HasExecuted: true, Status: null, error)));
    }

    private static CallbackExecutionContext CreateTimeoutResult() =>
        new(HasExecuted: false, Status: null, $"The platform has not answered within {Limit} seconds.");

    /// <summary>Sends a request and calls <paramref name="then"/> with the response, or with null after a timeout.</summary>
    public static void Within<T>(Action<Action<T>> ask, Action<T?> then)
        where T : class
    {
        var isComplete = false;
        ask(Complete);
        if (!isComplete)
        {
            AdRoutines.Start(WaitForTimeout());
        }

        void Complete(T? response)
        {
            if (!isComplete)
            {
                isComplete = true;
                then(response);
            }
        }

        IEnumerator WaitForTimeout()
        {
            yield return Wait.RealSeconds(Limit);
            Complete(null);
        }
    }
}
