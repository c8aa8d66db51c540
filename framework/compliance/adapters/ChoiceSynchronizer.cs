using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Sends the player's current choice to the backend. Concurrent calls share one request. If the choice changes during the request, the new
/// choice is sent before the callers are notified.
/// </summary>
/// <param name="getChoice">Returns the current choice.</param>
/// <param name="sendChoice">Sends a choice, then calls one of the two callbacks.</param>
/// <param name="markSynchronized">Stores that the backend knows the current choice.</param>
/// <param name="sharedRequestMessage">Log message for each call to <see cref="Send"/> that joined a running request.</param>
/// <param name="failureMessage">Start of the log message for a failed request. The reason is appended.</param>
internal sealed class ChoiceSynchronizer<T>(
    Logger logger,
    Func<T> getChoice,
    Action<T, Action<ComplianceResponseBase>, Action<URApiError>> sendChoice,
    Action markSynchronized,
    string sharedRequestMessage,
    string failureMessage)
{
    private readonly SharedRequest<bool> _request = new(logger);

    /// <param name="onComplete">Receives true if the backend knows the current choice.</param>
    public void Send(Action<bool>? onComplete)
    {
        var isRequestRunning = _request.IsRunning;
        _request.SendOrJoin(
            isSynchronized =>
            {
                if (isRequestRunning)
                {
                    logger.Debug(sharedRequestMessage);
                }

                onComplete?.Invoke(isSynchronized);
            },
            SendCurrentChoice);
    }

    private void SendCurrentChoice(Action<bool> onComplete)
    {
        var choice = getChoice();
        sendChoice(
            choice,
            _ =>
            {
                // If the choice has changed during the request, the backend does not know the current one yet.
                if (!Equals(choice, getChoice()))
                {
                    SendCurrentChoice(onComplete);
                    return;
                }

                markSynchronized();
                onComplete(true);
            },
            error =>
            {
                logger.Error(failureMessage + error.ErrorMessage);
                onComplete(false);
            });
    }
}
