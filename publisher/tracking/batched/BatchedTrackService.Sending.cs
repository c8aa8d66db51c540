using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Sends batches and handles their results. Runs on the main thread, unless a caller sends a batch immediately.</content>
public partial class BatchedTrackService
{
    private const string CallsSentFloodReason = "CallsSentMaxFloodControl";
    private const string BatchesSentFloodReason = "BatchesSentMaxFloodControl";

    private readonly FloodLimiter _sentBatchesLimiter = new();
    private readonly FloodLimiter _sentCallsLimiter = new();
    private AddPlayerToAllowListRequester? _allowListRequester;
    private volatile AutoCollectedEventsConfig? _autoCollectedEventsConfig;
    private volatile bool _isSessionExpired;
    private bool _isConfigRequested;

    private void OnSessionExpired(object? sender, EventArgs args) => _isSessionExpired = true;

    private void OnSessionReady(object? sender, EventArgs args)
    {
        _isSessionExpired = false;
        RequestConfigOnce();
    }

    /// <summary>Requests the configuration for automatically collected events, but only once.</summary>
    /// <remarks>Called after sign-in. Before that, the server would not respond, and the request would slow down startup.</remarks>
    private void RequestConfigOnce()
    {
        var wasRequested = Interlocked.Exchange(ref _isConfigRequested, true);
        if (wasRequested)
        {
            return;
        }

        _configProvider.GetConfigAsync().Callback(configTask =>
        {
            var config = configTask.IsCompletedSuccessfully ? configTask.Result : null;
            _autoCollectedEventsConfig = config ?? new AutoCollectedEventsConfig();
        });
    }

    /// <summary>Cancels events that subscribers reject or that exceed the flood limits.</summary>
    /// <remarks>A batch that must wait does not count towards the flood limits.</remarks>
    private void PrepareBatch(TrackEventQueue queue, List<CancelableJob<TrackEventBase>> jobs)
    {
        var rejectedCalls = RaiseOnBeforeSend(queue, jobs);
        queue.IsBatchDelayed = ShouldDelayBatch();
        if (queue.IsBatchDelayed)
        {
            CancelRejectedCalls(rejectedCalls);
            return;
        }

        var excessBatchCount = _sentBatchesLimiter.AddAndGetExcess(
            count: 1, _settings.MaxBatchesSentBeforeFlood, _settings.FloodTime);
        if (excessBatchCount > 0)
        {
            // The whole batch is cancelled for this reason, which takes precedence over the reasons given by subscribers.
            CancelNewest(jobs, jobs.Count, BatchesSentFloodReason);
            return;
        }

        CancelRejectedCalls(rejectedCalls);
        var callCount = jobs.Count(static job => !job.IsCanceled);
        var excessCallCount = _sentCallsLimiter.AddAndGetExcess(callCount, _settings.MaxCallsSentBeforeFlood, _settings.FloodTime);
        CancelNewest(jobs, excessCallCount, CallsSentFloodReason);
    }

    private static void CancelRejectedCalls(List<(CancelableJob<TrackEventBase> Job, CancelableJob<TrackCallBase> Call)> rejectedCalls)
    {
        foreach (var (job, call) in rejectedCalls)
        {
            job.IsCanceled = true;
            job.CancelReason = call.CancelReason;
        }
    }

    /// <summary>Cancels the newest jobs that have not been cancelled yet.</summary>
    private static void CancelNewest(List<CancelableJob<TrackEventBase>> jobs, int count, string reason)
    {
        var activeJobs = jobs.FindAll(static job => !job.IsCanceled);
        foreach (var job in activeJobs.TakeLast(count))
        {
            job.IsCanceled = true;
            job.CancelReason = reason;
        }
    }

    /// <summary>Raises <see cref="OnBeforeSend"/>, and returns the jobs whose track calls were cancelled.</summary>
    private List<(CancelableJob<TrackEventBase> Job, CancelableJob<TrackCallBase> Call)> RaiseOnBeforeSend(
        TrackEventQueue queue, List<CancelableJob<TrackEventBase>> jobs)
    {
        if (OnBeforeSend == null)
        {
            return [];
        }

        var calls = jobs.FindAll(static job => job.Job.TrackCall != null)
            .ConvertAll(static job => (Job: job, Call: new CancelableJob<TrackCallBase>(job.Job.TrackCall!)));
        var events = jobs.FindAll(static job => job.Job.TrackCall == null);
        var args = new CancelableTrackBatchEventArgs(calls.ConvertAll(static pair => pair.Call), events, queue.IsHighPriority);
        OnBeforeSend.SafeInvoke(Logger, this, args);
        return calls.FindAll(static pair => pair.Call.IsCanceled);
    }

    /// <summary>
    /// Returns whether a batch must wait, because it cannot be sent yet or because the requests that must precede it have not ended.
    /// </summary>
    /// <remarks>Starts these requests if necessary: the one that enables tracing, and the one for the list of disabled events.</remarks>
    private bool ShouldDelayBatch()
    {
        if (!_netStatus.IsOnline || _isSessionExpired || !_serviceClient.HasUserAuth)
        {
            return true;
        }

        // With the Draft 4 strategy, requests identify the player by Qid, so the player ID is not needed.
        var isPlayerKnown = _trackService.IsThisDraft4Strategy || _serviceClient.Session?.HasPlayerId == true;
        if (!isPlayerKnown)
        {
            return true;
        }

        if (_settings.EnableQtrackTrace)
        {
            // The requester is created here if tracing was enabled after the service was created.
            _allowListRequester ??= new AddPlayerToAllowListRequester(_serviceClient);
            if (!_allowListRequester.IsRequested)
            {
                Logger.Trace("addPlayerToAllowListRequester.IsRequested is false.");
                return true;
            }
        }

        if (_autoCollectedEventsConfig == null)
        {
            RequestConfigOnce();
            Logger.Trace("autoCollectedEventsConfig is null. Waiting for response");
            return true;
        }

        return false;
    }

    /// <summary>Sends a batch, unless it must wait.</summary>
    /// <param name="onCompleted">Receives whether the batcher must send the batch again.</param>
    private void SendTrackBatch(TrackEventQueue queue, List<TrackEventBase> events, Action<BatchRetryType> onCompleted)
    {
        if (queue.IsBatchDelayed)
        {
            onCompleted(BatchRetryType.UncountedRetry);
            RaiseOnBatchFlush(isSuccess: false, queue.IsHighPriority);
            return;
        }

        var enabledEvents = RemoveDisabledEvents(queue, events);
        if (enabledEvents.Count == 0)
        {
            onCompleted(BatchRetryType.None);
            RaiseOnBatchFlush(isSuccess: true, queue.IsHighPriority);
            return;
        }

        enabledEvents.ForEach(static trackEvent => trackEvent.TrackCall?.Tag |= TrackCallTag.ProcessedThroughBatchedTrackService);

        // Create the app load ID now if there is none yet, so that the events about the new ID are queued by this service. Otherwise,
        // _trackService would create the ID and send these events separately.
        _appLoadIdProvider.CurrentAppLoadId(this);

        var session = _serviceClient.Session;
        var batchId = queue.Storage?.BeginBatch() ?? 0;
        _trackService.LogEvents(enabledEvents).Callback(responseTask =>
        {
            var retryType = GetRetryType(responseTask, session);
            HandleBatchResult(queue, batchId, enabledEvents, retryType, onCompleted);
        });
    }

    /// <summary>Returns the events enabled by the configuration, and removes the others from storage.</summary>
    private List<TrackEventBase> RemoveDisabledEvents(TrackEventQueue queue, List<TrackEventBase> events)
    {
        var config = _autoCollectedEventsConfig!;
        var disabledEvents = events.FindAll(config.IsDisabled);
        if (disabledEvents.Count == 0)
        {
            return events;
        }

        queue.Storage?.Remove(disabledEvents);
        return events.FindAll(trackEvent => !config.IsDisabled(trackEvent));
    }

    private void HandleBatchResult(
        TrackEventQueue queue, int batchId, List<TrackEventBase> events, BatchRetryType retryType, Action<BatchRetryType> onCompleted)
    {
        var isDone = retryType == BatchRetryType.None;
        EndStorageBatch(queue, batchId, events, isDone);
        onCompleted(retryType);
        if (!_isDisposed)
        {
            queue.AddWaitingEvents();
        }

        if (isDone)
        {
            OnAfterSent.SafeInvoke(Logger, this, new TrackBatchEventArgs(events, queue.IsHighPriority));
        }

        RaiseOnBatchFlush(isDone, queue.IsHighPriority);
    }

    /// <summary>Returns whether a batch must be sent again, and whether this counts towards the maximum number of retries.</summary>
    private BatchRetryType GetRetryType(Task<Result<LogEventsResult, LogEventsError>> responseTask, ServiceSession? session)
    {
        if (!responseTask.IsCompletedSuccessfully)
        {
            return BatchRetryType.CountedRetry;
        }

        var result = responseTask.Result;
        if (result.IsSuccessful)
        {
            LogRejectedEvents(result.SuccessValue.EventResults);
            return BatchRetryType.None;
        }

        if (result.ErrorValue.IsRetryable)
        {
            return BatchRetryType.CountedRetry;
        }

        if (_isDisposed || _isSessionExpired || _serviceClient.Session != session)
        {
            // The batch failed because its session ended, not because of its content.
            return BatchRetryType.UncountedRetry;
        }

        if (result.ErrorValue.IsResponseMissing)
        {
            return BatchRetryType.CountedRetry;
        }

        Logger.Error("The server has rejected a batch of events, which is not sent again: {0}", result.ErrorInfo);
        return BatchRetryType.None;
    }

    private static void LogRejectedEvents(IReadOnlyList<Result<TrackEventError>> results)
    {
        var errors = results.Where(static result => !result.IsSuccessful).Select(static result => result.ErrorValue).ToList();
        if (errors.Count > 0)
        {
            Logger.Warn(
                "The server has rejected {0} events. The first error has code {1}: {2}",
                errors.Count,
                errors[0].ErrorCode,
                errors[0].ErrorMsg);
        }
    }

    private static void EndStorageBatch(TrackEventQueue queue, int batchId, List<TrackEventBase> events, bool isDone)
    {
        if (queue.Storage == null)
        {
            return;
        }

        if (queue.Storage.IsDisposed)
        {
            Logger.Warn("Attempting to end batch but trackStorage has already been disposed.");
            return;
        }

        if (isDone)
        {
            queue.Storage.EndBatch(batchId, done: events, left: []);
        }
        else
        {
            queue.Storage.EndBatch(batchId, done: [], left: events);
        }
    }

    /// <summary>Notifies subscribers that the batcher has dropped an event.</summary>
    /// <remarks>Only canceled events are removed from disk. The others are loaded and sent after the next start.</remarks>
    private void OnJobDropped(TrackEventQueue queue, JobDroppedEventArgs<TrackEventBase> args)
    {
        var (cause, reason) = (args.Cause, args.CancelReason) switch
        {
            (JobDroppedCause.QueueSizeExceeded, _) => (TrackEventDroppedCause.QueueSizeExceeded, null),
            (JobDroppedCause.MaxRetriesReached, _) => (TrackEventDroppedCause.MaxRetriesReached, null),
            (JobDroppedCause.Canceled, CallsSentFloodReason) => (TrackEventDroppedCause.CallsSentMaxFloodControl, null),
            (JobDroppedCause.Canceled, BatchesSentFloodReason) => (TrackEventDroppedCause.BatchesSentMaxFloodControl, null),
            (JobDroppedCause.Canceled, _) => (TrackEventDroppedCause.Canceled, args.CancelReason),
            _ => (TrackEventDroppedCause.Canceled, "unknown"),
        };
        if (args.Cause == JobDroppedCause.Canceled)
        {
            queue.Storage?.Remove([args.Job]);
        }

        RaiseDropped(args.Job, queue.IsHighPriority, cause, reason);
    }

    private void RaiseOnBatchFlush(bool isSuccess, bool isHighPriority)
    {
        if (_isDisposed)
        {
            Logger.Warn("Attempting to raise event on batch flush but service has already been disposed.");
            return;
        }

        var args = new OnBatchFlushEventArgs(isSuccess, isHighPriority);
        foreach (var subscriber in Delegate.EnumerateInvocationList(OnBatchFlush))
        {
            try
            {
                subscriber(this, args);
            }
            catch (Exception e)
            {
                Logger.Error(e, "OnBatchFlush() failed");
            }
        }
    }
}
