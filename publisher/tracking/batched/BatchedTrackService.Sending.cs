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
        if (!Interlocked.Exchange(ref _isConfigAsked, true))
        {
            _configProvider.GetConfigAsync().Callback(answered =>
                _autoCollectedEventsConfig = (answered.IsCompletedSuccessfully ? answered.Result : null) ?? new AutoCollectedEventsConfig());
        }
    }

    /// <summary>Cancels events that subscribers reject or that exceed the flood limits.</summary>
    /// <remarks>A batch that has to wait does not count towards the flood limits.</remarks>
    private void PrepareBatch(TrackLane lane, List<CancelableJob<TrackEventBase>> jobs)
    {
        var canceledCalls = RaiseOnBeforeSend(lane, jobs);
        lane.IsHeldBack = IsHeldBack();
        var isFlood = !lane.IsHeldBack
            && _batchFloodWindow.Pass(1, _settings.MaxBatchesSentBeforeFlood, _settings.FloodTime) > 0;
        if (isFlood)
        {
            Cancel(jobs, jobs.Count, BatchesSentFlood);
            return;
        }

        foreach (var (job, call) in canceledCalls)
        {
            (job.IsCanceled, job.CancelReason) = (true, call.CancelReason);
        }

        if (!lane.IsHeldBack)
        {
            var count = jobs.Count(static job => !job.IsCanceled);
            Cancel(jobs, _callSentFloodWindow.Pass(count, _settings.MaxCallsSentBeforeFlood, _settings.FloodTime), CallsSentFlood);
        }
    }

    /// <summary>Cancels the newest jobs that are not canceled yet.</summary>
    private static void Cancel(List<CancelableJob<TrackEventBase>> jobs, int count, string reason)
    {
        for (var i = jobs.Count - 1; i >= 0 && count > 0; i--)
        {
            if (!jobs[i].IsCanceled)
            {
                (jobs[i].IsCanceled, jobs[i].CancelReason) = (true, reason);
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
        OnBeforeSend.SafeInvoke(
            Logger,
            this,
            new CancelableTrackBatchEventArgs(
                calls.ConvertAll(static pair => pair.Call), jobs.FindAll(static job => job.Job.TrackCall == null), lane.IsHighPriority));
        return calls.FindAll(static pair => pair.Call.IsCanceled);
    }

    /// <summary>
    /// Returns whether a batch has to wait, because the server would reject it now or because the configuration that filters its events is
    /// missing.
    /// </summary>
    private bool IsHeldBack()
    {
        if (!_netStatus.IsOnline
            || _isSessionExpired
            || !_serviceClient.HasUserAuth
            || !(_trackService.IsThisDraft4Strategy || _serviceClient.Session?.HasPlayerId == true))
        {
            return true;
        }

        // Tracing may have been switched on just now.
        if (_settings.EnableQtrackTrace && !(_allowListRequester ??= new AddPlayerToAllowListRequester(_serviceClient)).IsRequested)
        {
            Logger.Trace("addPlayerToAllowListRequester.IsRequested is false.");
            return true;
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
            RaiseOnBatchFlush(false, lane.IsHighPriority);
            return;
        }

        var config = _autoCollectedEventsConfig!;
        var wanted = events.FindAll(trackEvent => !config.IsUnwanted(trackEvent));
        if (wanted.Count < events.Count)
        {
            lane.Storage?.Remove(events.FindAll(config.IsUnwanted));
        }

        if (wanted.Count == 0)
        {
            callback(BatchRetryType.None);
            RaiseOnBatchFlush(true, lane.IsHighPriority);
            return;
        }

        wanted.ForEach(static trackEvent => trackEvent.TrackCall?.Tag |= TrackCallTag.ProcessedThroughBatchedTrackService);

        // What belongs to a new start of the game is logged here, and not by the wire client on a way of its own.
        _appLoadIdProvider.CurrentAppLoadId(this);
        var session = _serviceClient.Session;
        var batchId = lane.Storage?.BeginBatch() ?? 0;
        _trackService.LogEvents(wanted).Callback(answered =>
        {
            var retry = Judge(answered, session);
            EndStorageBatch(lane, batchId, wanted, retry == BatchRetryType.None);
            callback(retry);
            if (!_isDisposed)
            {
                lane.AddWaiting();
            }

            if (retry == BatchRetryType.None)
            {
                OnAfterSent.SafeInvoke(Logger, this, new TrackBatchEventArgs(wanted, lane.IsHighPriority));
            }

            RaiseOnBatchFlush(retry == BatchRetryType.None, lane.IsHighPriority);
        });
    }

    /// <summary>Returns whether a batch has to be sent again after this response.</summary>
    private BatchRetryType Judge(Task<Result<LogEventsResult, LogEventsError>> answered, ServiceSession? session)
    {
        if (!answered.IsCompletedSuccessfully)
        {
            return BatchRetryType.CountedRetry;
        }

        var result = answered.Result;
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

        Logger.Error("A batch of events was refused for good: {0}", result.ErrorInfo);
        return BatchRetryType.None;
    }

    private static void WarnOfRefused(IReadOnlyList<Result<TrackEventError>> results)
    {
        var refused = 0;
        TrackEventError? first = null;
        foreach (var result in results)
        {
            if (!result.IsSuccessful)
            {
                refused++;
                first ??= result.ErrorValue;
            }
        }

        if (first != null)
        {
            Logger.Warn("{0} events were refused, the first with code {1}: {2}", refused, first.ErrorCode, first.ErrorMsg);
        }
    }

    private static void EndStorageBatch(TrackLane lane, int batchId, List<TrackEventBase> events, bool areDone)
    {
        if (lane.Storage is not { } storage)
        {
            return;
        }

        if (storage.IsDisposed)
        {
            Logger.Warn("Attempting to end batch but trackStorage has already been disposed.");
            return;
        }

        storage.EndBatch(batchId, areDone ? events : [], areDone ? [] : events);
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
            (JobDroppedCause.Canceled, var given) => (TrackEventDroppedCause.Canceled, given),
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
