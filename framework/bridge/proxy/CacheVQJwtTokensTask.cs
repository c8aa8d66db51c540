using Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Fetches the studio's and the publisher's token in advance, for games that cannot wait for them later. Retries on failure.
/// </summary>
public sealed class CacheVQJwtTokensTask(IQH4ProxyService proxyService) : FrameControlledTaskRunnableAbstract
{
    private State _state;

    private enum State
    {
        None = 0,
        Done = 1,
        Retry = 2,
        InProgress = 3,
    }

    public override string Subject => "Caches both VJWT & QJWT tokens";

    /// <summary>Requests the tokens in the first call, and returns the state of the request in later calls.</summary>
    public override FrameControlledTaskExecutionState Run()
    {
        switch (_state)
        {
            case State.None:
                _logger.Debug("Caching Tokens begin process.");
                _state = State.InProgress;

                // Also caches the studio's token, which the request for the publisher's token needs.
                proxyService.GetQJwtToken(
                    _ => FinishRequest("Caching Tokens ended with successful result.", State.Done),
                    () => FinishRequest("Caching Tokens ended with failure result.", State.Retry));
                return FrameControlledTaskExecutionState.InProgress;
            case State.InProgress:
                _logger.Debug("Caching Tokens in progress...");
                return FrameControlledTaskExecutionState.InProgress;
            case State.Retry:
                _logger.Debug("Caching Tokens failed. Going to reschedule.");
                _state = State.None;
                return FrameControlledTaskExecutionState.Retry;
            default:
                _logger.Debug("Caching Tokens done.");
                return FrameControlledTaskExecutionState.Done;
        }
    }

    private void FinishRequest(string logMessage, State nextState)
    {
        _logger.Debug(logMessage);
        _state = nextState;
    }
}
