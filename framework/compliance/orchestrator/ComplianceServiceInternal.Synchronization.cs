using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;

namespace Vrelworks.Framework.Services.Compliance;

/// <content>Synchronizes the player's choices with the backend, and stores their publisher ID (QID).</content>
internal sealed partial class ComplianceServiceInternal
{
    /// <summary>
    /// The time limit for the synchronization of one adapter, in seconds. Requests end sooner, so only a broken adapter reaches it.
    /// </summary>
    private const float SynchronizationTimeout = 60;
    private bool _isSynchronizationScheduled;

    private string? Qid => _provider.Persistency.GetString(ComplianceServiceConsts.PersistencyComplianceQidValue, null);

    /// <summary>Synchronizes one adapter, and waits until this has ended or the time limit has expired.</summary>
    internal static async Task<bool> Synchronize(IComplianceAdapter adapter)
    {
        var completion = new TaskCompletionSource<bool>();
        adapter.Synchronize(isSuccess => completion.TrySetResult(isSuccess));
        var timeoutCoroutine = completion.Task.IsCompleted ? null : SceneAttachment.AttachCoroutine(FailAfterTimeout());
        var isSynchronized = await completion.Task;
        SceneAttachment.KillCoroutine(timeoutCoroutine);
        return isSynchronized;

        IEnumerator FailAfterTimeout()
        {
            yield return Wait.RealSeconds(SynchronizationTimeout);
            completion.TrySetResult(false);
        }
    }

    private void SynchronizeAdapters()
    {
        if (_isSynchronizationScheduled)
        {
            _logger.Warn("Synchronization scheduled to be executed when the device has access to internet. So skipping this action.");
            return;
        }

        _logger.Debug("Synchronizing the adapters...");
        _isSynchronizationScheduled = true;
        var isOnline = ComplianceInvokingUtils.InvokeOnline(
            _logger, _platformLayer, () => _ = SynchronizeAdaptersAsync(), nameof(SynchronizeAdapters));
        if (!isOnline)
        {
            _logger.Warn(
                "Synchronizing Compliance Adapters scheduled to execute when internet is available. Because there is no internet.");
        }
    }

    private async Task SynchronizeAdaptersAsync()
    {
        _isSynchronizationScheduled = false;
        foreach (var (type, adapter) in _adapters)
        {
            if (adapter.IsDisabled)
            {
                continue;
            }

            var description = $"Synchronization of Compliance Adapter '{type.Name}'";
            try
            {
                if (!adapter.ShouldSynchronize())
                {
                    continue;
                }

                if (!await Synchronize(adapter))
                {
                    _logger.Warn(description + " result in failure. Rest of the adapters won't be synchronizing.");
                    break;
                }

                _logger.Debug(description + " success.");
            }
            catch (Exception e)
            {
                _logger.Error($"{description} has thrown an exception: {e.Message}", e);
                break;
            }
        }

        _logger.Debug("Synchronization has been completed and unlocked to be used again.");
    }

    /// <summary>Requests the player's publisher ID (QID), unless it is already stored.</summary>
    private void TryGetQid()
    {
        if (!string.IsNullOrEmpty(Qid))
        {
            _rest.SetDefaultQid(Qid);
            return;
        }

        ComplianceInvokingUtils.InvokeOnline(_logger, _platformLayer, RequestQid, nameof(TryGetQid));

        void RequestQid() => _provider.QidService.Get(SaveQid, () => _logger.Warn("Qid retrieval failed for the compliance."));
    }

    /// <summary>
    /// Stores the new ID after a change of account, so that the player's choices are not sent under the ID of another account.
    /// </summary>
    private void HandleQidChange(object key, object? value)
    {
        if (value is string { Length: > 0 } qid)
        {
            SaveQid(qid);
        }
    }

    private void SaveQid(string qid)
    {
        _rest.SetDefaultQid(qid);
        if (qid != Qid)
        {
            _provider.Persistency.SetString(ComplianceServiceConsts.PersistencyComplianceQidValue, qid, flush: true);
        }
    }
}
