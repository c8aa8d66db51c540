using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>Retries failed requests with increasing delays, which are measured in game time.</summary>
internal sealed class RetryScheduler(Logger logger, string operation)
{
    private readonly Dictionary<string, int> _retryCounts = [];

    /// <param name="key">The user, group or incident that the request is about. Retries are counted separately for each.</param>
    public void Schedule(string key, string? details, Action retry)
    {
        var retryCount = _retryCounts.GetValueOrDefault(key);
        var delay = SwiftmoteServiceConsts.GetRetryDelay(retryCount);
        logger.Error(operation + " failed. Will try again in {0} secs. Details: {1} ", delay, details);
        _retryCounts[key] = retryCount + 1;
        SceneAttachment.AttachCoroutine(RetryAfterDelay());

        IEnumerator RetryAfterDelay()
        {
            yield return Wait.Seconds(delay);
            retry();
        }
    }

    public void Reset(string key) => _retryCounts.Remove(key);
}
