using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Sends the player's current choice to the backend. Concurrent calls share one request. If the choice changes during the request, the new choice
/// is sent before the callers are notified.
/// </summary>
/// <param name="read">Returns the current choice.</param>
/// <param name="send">Sends a choice, then calls one of the two callbacks.</param>
/// <param name="confirm">Stores that the backend knows the current choice.</param>
/// <param name="shared">Log message for each call of <see cref="Send"/> that joined a running request.</param>
/// <param name="failed">Start of the log message for a failed request. The reason is appended.</param>
internal sealed class AnswerReport<T>(
    Logger logger,
    Func<T> read,
    Action<T, Action<ComplianceResponseBase>, Action<URApiError>> send,
    Action confirm,
    string shared,
    string failed)
{
    private readonly SharedRequest<bool> _request = new(logger);

    /// <param name="onComplete">Called with whether the backend knows the current choice.</param>
    public void Send(Action<bool>? onComplete)
    {
        var isShared = _request.IsUnderWay;
        _request.Join(
            isKnown =>
            {
                if (isShared)
                {
                    logger.Debug(shared);
                }

                onComplete?.Invoke(isKnown);
            },
            Ask);
    }

    private void Ask(Action<bool> end)
    {
        var answer = read();
        send(
            answer,
            _ =>
            {
                if (!Equals(answer, read()))
                {
                    Ask(end);
                    return;
                }

                confirm();
                end(true);
            },
            error =>
            {
                logger.Error(failed + error.ErrorMessage);
                end(false);
            });
    }
}
