using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Sends batches and handles their results. Runs on the main thread, unless a caller sends a batch immediately.</content>
public partial class BatchedTrackService
{
    private const string CallsSentFlood = "CallsSentMaxFloodControl";
    private const string BatchesSentFlood = "BatchesSentMaxFloodControl";

    private readonly FloodWindow _batchFloodWindow = new();
    private readonly FloodWindow _callSentFloodWindow = new();
    private AddPlayerToAllowListRequester? _allowListRequester;
    private volatile AutoCollectedEventsConfig? _autoCollectedEventsConfig;
    private volatile bool _isSessionExpired;
    private bool _isConfigAsked;

    private void OnSessionExpired(object? sender, EventArgs args) => _isSessionExpired = true;

    private void OnSessionReady(object? sender, EventArgs args)
    {
        _isSessionExpired = false;
        AskForConfig();
    }

    /// <summary>Requests the configuration of automatically collected events, but only once.</summary>
    /// <remarks>Called after sign-in. The server would not respond before, and the request would slow down the start of the game.</remarks>
    private void AskForConfig()
    {
        var wasAsked = Interlocked.Exchange(ref _isConfigAsked, true);
        if (wasAsked)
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
    /// <remarks>A batch that has to wait does not count towards the flood limits.</remarks>
    private void PrepareBatch(TrackLane lane, List<CancelableJob<TrackEventBase>> jobs)
    {
        var canceledCalls = RaiseOnBeforeSend(lane, jobs);
        lane.IsHeldBack = IsHeldBack();
        if (!lane.IsHeldBack)
        {
            var excessBatches = _batchFloodWindow.Pass(1, _settings.MaxBatchesSentBeforeFlood, _settings.FloodTime);
            if (excessBatches > 0)
            {
                Cancel(jobs, jobs.Count, BatchesSentFlood);
                return;
            }
        }

        foreach (var (job, call) in canceledCalls)
        {
            job.IsCanceled = true;
            job.CancelReason = call.CancelReason;
        }

        if (!lane.IsHeldBack)
        {
            var count = jobs.Count(static job => !job.IsCanceled);
            var excess = _callSentFloodWindow.Pass(count, _settings.MaxCallsSentBeforeFlood, _settings.FloodTime);
            Cancel(jobs, excess, CallsSentFlood);
        }
    }

    /// <summary>Cancels the newest jobs that are not canceled yet.</summary>
    private static void Cancel(List<CancelableJob<TrackEventBase>> jobs, int count, string reason)
    {
        for (var i = jobs.Count - 1; i >= 0 && count > 0; i--)
        {
            if (!jobs[i].IsCanceled)
            {
                jobs[i].IsCanceled = true;
                jobs[i].CancelReason = reason;
                count--;
            }
        }
    }

    /// <summary>Raises <see cref="OnBeforeSend"/>, and returns the jobs whose track calls were canceled.</summary>
    private List<(CancelableJob<TrackEventBase> Job, CancelableJob<TrackCallBase> Call)> RaiseOnBeforeSend(
        TrackLane lane, List<CancelableJob<TrackEventBase>> jobs)
    {
        if (OnBeforeSend == null)
        {
            return [];
        }

        var calls = jobs.FindAll(static job => job.Job.TrackCall != null)
            .ConvertAll(static job => (Job: job, Call: new CancelableJob<TrackCallBase>(job.Job.TrackCall!)));
        var events = jobs.FindAll(static job => job.Job.TrackCall == null);
        var args = new CancelableTrackBatchEventArgs(calls.ConvertAll(static pair => pair.Call), events, lane.IsHighPriority);
        OnBeforeSend.SafeInvoke(Logger, this, args);
        return calls.FindAll(static pair => pair.Call.IsCanceled);
    }

    /// <summary>
    /// Returns whether a batch has to wait, because the server would reject it now or because the configuration that filters its events is
    /// missing.
    /// </summary>
    private bool IsHeldBack()
    {
        if (!_netStatus.IsOnline || _isSessionExpired || !_serviceClient.HasUserAuth)
        {
            return true;
        }

        var isPlayerKnown = _trackService.IsThisDraft4Strategy || _serviceClient.Session?.HasPlayerId == true;
        if (!isPlayerKnown)
        {
            return true;
        }

        if (_settings.EnableQtrackTrace)
        {
            // Created here if tracing was enabled after the service was created.
            _allowListRequester ??= new AddPlayerToAllowListRequester(_serviceClient);
            if (!_allowListRequester.IsRequested)
            {
                Logger.Trace("addPlayerToAllowListRequester.IsRequested is false.");
                return true;
            }
        }

        if (_autoCollectedEventsConfig == null)
        {
            AskForConfig();
            Logger.Trace("autoCollectedEventsConfig is null. Waiting for response");
            return true;
        }

        return false;
    }

    private void SendTrackBatch(TrackLane lane, List<TrackEventBase> events, Action<BatchRetryType> callback)
    {
        if (lane.IsHeldBack)
        {
            callback(BatchRetryType.UncountedRetry);
            RaiseOnBatchFlush(success: false, lane.IsHighPriority);
            return;
        }

        var enabledEvents = RemoveDisabledEvents(lane, events);
        if (enabledEvents.Count == 0)
        {
            callback(BatchRetryType.None);
            RaiseOnBatchFlush(success: true, lane.IsHighPriority);
            return;
        }

        enabledEvents.ForEach(static trackEvent => trackEvent.TrackCall?.Tag |= TrackCallTag.ProcessedThroughBatchedTrackService);

        // Creates an app load ID if there is none yet, and queues the events about it here. Otherwise, _trackService would create the ID,
        // and send these events separately.
        _appLoadIdProvider.CurrentAppLoadId(this);

        var session = _serviceClient.Session;
        var batchId = lane.Storage?.BeginBatch() ?? 0;
        _trackService.LogEvents(enabledEvents).Callback(responseTask =>
        {
            var retryType = Judge(responseTask, session);
            OnBatchSent(lane, batchId, enabledEvents, retryType, callback);
        });
    }

    private List<TrackEventBase> RemoveDisabledEvents(TrackLane lane, List<TrackEventBase> events)
    {
        var config = _autoCollectedEventsConfig!;
        var disabledEvents = events.FindAll(config.IsUnwanted);
        if (disabledEvents.Count == 0)
        {
            return events;
        }

        lane.Storage?.Remove(disabledEvents);
        return events.FindAll(trackEvent => !config.IsUnwanted(trackEvent));
    }

    private void OnBatchSent(
        TrackLane lane, int batchId, List<TrackEventBase> events, BatchRetryType retryType, Action<BatchRetryType> callback)
    {
        var isDone = retryType == BatchRetryType.None;
        EndStorageBatch(lane, batchId, events, isDone);
        callback(retryType);
        if (!_isDisposed)
        {
            lane.AddWaiting();
        }

        if (isDone)
        {
            OnAfterSent.SafeInvoke(Logger, this, new TrackBatchEventArgs(events, lane.IsHighPriority));
        }

        RaiseOnBatchFlush(isDone, lane.IsHighPriority);
    }

    /// <summary>Returns whether a batch has to be sent again after this response.</summary>
    private BatchRetryType Judge(Task<Result<LogEventsResult, LogEventsError>> responseTask, ServiceSession? session)
    {
        if (!responseTask.IsCompletedSuccessfully)
        {
            return BatchRetryType.CountedRetry;
        }

        var result = responseTask.Result;
        if (result.IsSuccessful)
        {
            WarnOfRefused(result.SuccessValue.EventResults);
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

        if (result.ErrorValue.IsUnanswered)
        {
            return BatchRetryType.CountedRetry;
        }

        Logger.Error("The server has rejected a batch of events, which is not sent again: {0}", result.ErrorInfo);
        return BatchRetryType.None;
    }

    private static void WarnOfRefused(IReadOnlyList<Result<TrackEventError>> results)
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

    private static void EndStorageBatch(TrackLane lane, int batchId, List<TrackEventBase> events, bool areDone)
    {
        if (lane.Storage == null)
        {
            return;
        }

        if (lane.Storage.IsDisposed)
        {
            Logger.Warn("Attempting to end batch but trackStorage has already been disposed.");
            return;
        }

        if (areDone)
        {
            lane.Storage.EndBatch(batchId, done: events, left: []);
        }
        else
        {
            lane.Storage.EndBatch(batchId, done: [], left: events);
        }
    }

    /// <summary>Reports a job that the batcher dropped.</summary>
    /// <remarks>Only canceled events are removed from the disk. The others are loaded and sent after the next start.</remarks>
    private void OnJobDropped(TrackLane lane, JobDroppedEventArgs<TrackEventBase> args)
    {
        var (cause, reason) = (args.Cause, args.CancelReason) switch
        {
            (JobDroppedCause.QueueSizeExceeded, _) => (TrackEventDroppedCause.QueueSizeExceeded, null),
            (JobDroppedCause.MaxRetriesReached, _) => (TrackEventDroppedCause.MaxRetriesReached, null),
            (JobDroppedCause.Canceled, CallsSentFlood) => (TrackEventDroppedCause.CallsSentMaxFloodControl, null),
            (JobDroppedCause.Canceled, BatchesSentFlood) => (TrackEventDroppedCause.BatchesSentMaxFloodControl, null),
            (JobDroppedCause.Canceled, _) => (TrackEventDroppedCause.Canceled, args.CancelReason),
            _ => (TrackEventDroppedCause.Canceled, "unknown"),
        };
        if (args.Cause == JobDroppedCause.Canceled)
        {
            lane.Storage?.Remove([args.Job]);
        }

        RaiseDropped(args.Job, lane.IsHighPriority, cause, reason);
    }

    private void RaiseOnBatchFlush(bool success, bool isHighPriority)
    {
        if (_isDisposed)
        {
            Logger.Warn("Attempting to raise event on batch flush but service has already been disposed.");
            return;
        }

        var args = new OnBatchFlushEventArgs(success, isHighPriority);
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
