using System.Collections;
using Nexo;
using Outside.Consent;

namespace Quenza.Ads;

/// <summary>
/// Sends requests to the consent platform with a timeout. A missing response is treated as an error, and a late response is ignored.
/// </summary>
internal static class ConsentPlatformRequest
{
    /// <summary>
    /// The response timeout in seconds, measured in real time instead of game time. Consent dialogs have no timeout, because they wait for
    /// the player.
    /// </summary>
    private const float ResponseTimeout = 10;

    /// <summary>Sends a request and reports the result: the platform's response, its error message, or a timeout.</summary>
    /// <param name="sendRequest">Sends the request. Receives a success callback and an error callback.</param>
    public static void Send(Action<Action<ConsentReadyStatus>, Action<string>> sendRequest, Action<CallbackExecutionContext> onComplete)
    {
        SendWithTimeout<CallbackExecutionContext>(
            complete => sendRequest(
                status => complete(new CallbackExecutionContext(HasExecuted: true, status, ErrorMessage: null)),
                error => complete(new CallbackExecutionContext(HasExecuted: true, Status: null, error))),
            result => onComplete(result ?? CreateTimeoutResult()));
    }

    private static CallbackExecutionContext CreateTimeoutResult() =>
        new(HasExecuted: false, Status: null, $"The platform has not responded within {ResponseTimeout} seconds.");

    /// <summary>Sends a request and calls <paramref name="onComplete"/> with the response, or with null after a timeout.</summary>
    public static void SendWithTimeout<T>(Action<Action<T>> sendRequest, Action<T?> onComplete)
        where T : class
    {
        var isComplete = false;
        sendRequest(Complete);
        if (!isComplete)
        {
            AdCoroutines.Start(WaitForTimeout());
        }

        void Complete(T? response)
        {
            if (!isComplete)
            {
                isComplete = true;
                onComplete(response);
            }
        }

        IEnumerator WaitForTimeout()
        {
            yield return Wait.RealSeconds(ResponseTimeout);
            Complete(null);
        }
    }
}
