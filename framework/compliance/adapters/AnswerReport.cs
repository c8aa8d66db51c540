using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Tells the backend an answer of the player, once for all who want it told. When he changes it while it is on its way, the new one follows,
/// so that only what holds now counts as known.
/// </summary>
/// <param name="read">The answer that holds now.</param>
/// <param name="send">Sends an answer, and calls one of both.</param>
/// <param name="confirm">Keeps that the backend knows the answer.</param>
/// <param name="shared">Logged when a request ends, once for each <see cref="Send"/> that came while it was under way.</param>
/// <param name="failed">Logged before the reason of a failure.</param>
internal sealed class AnswerReport<T>(
    Logger logger,
    Func<T> read,
    Action<T, Action<ComplianceResponseBase>, Action<URApiError>> send,
    Action confirm,
    string shared,
    string failed)
{
    private readonly SharedRequest<bool> _request = new(logger);

    /// <param name="onComplete">Told whether the backend knows it now.</param>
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
