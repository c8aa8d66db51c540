/*
 * Sets up the service, holds its shared state and shuts it down. The constructor builds three
 * queues, each with a batcher and optional storage, and connects their callbacks. Before a batch
 * goes out, PrepareBatch cancels events or marks the batch as delayed, and SendTrackBatch then
 * sends it through _trackService or asks for a retry. Storages hand the events they load from disk
 * to OnEventLoaded. _isDisposed is set by Dispose, but also when a required constructor argument
 * is missing, so both cases look the same to the methods that check it.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Queues events, stores them on disk until the server has received them, and sends them in batches.</summary>
/// <remarks>
/// Logging never blocks. Even after a successful result, an event can be dropped. If the event is invalid, this is only logged. Otherwise,
/// the events of this class report what happens to it.
/// </remarks>
public partial class BatchedTrackService : BatchedTrackServiceBase
{
    /// <summary>
    /// These fields stay null if the constructor's checks fail, so code must check _isDisposed, or
    /// use ?. as CurrentQid does, before it relies on them.
    /// </summary>
    private readonly TrackServiceBase _trackService = null!;
    private readonly ServiceClientBase _serviceClient = null!;
    private readonly NetStatusBase _netStatus = null!;
    private readonly BatchedTrackSettings _settings = null!;
    private readonly Predicate<TrackCallBase> _isHighPriorityTrackCall = static _ => false;
    private readonly TrackAppLoadIdProviderBase _appLoadIdProvider = null!;
    private readonly TrackHooks _trackHooks = null!;
    private readonly TrackAppTransparencyProviderBase _appTransparencyProvider = null!;
    private readonly AutoCollectedEventsRemoteConfigProvider _configProvider = null!;
    private readonly TrackEventQueue _normalPriorityQueue = null!;
    private readonly TrackEventQueue _highPriorityQueue = null!;
    private readonly TrackEventQueue _semiStructuredEventQueue = null!;
    /// <summary>
    /// Stays empty if the constructor's checks fail, so loops over the queues then do nothing.
    /// </summary>
    private readonly TrackEventQueue[] _queues = [];
    /// <summary>
    /// Volatile because logging calls on any thread read it while another thread may dispose the
    /// service. Nothing sets it back to false.
    /// </summary>
    private volatile bool _isDisposed;

    /// <param name="trackService">Sends the batches and creates track calls.</param>
    /// <param name="checkHighPriority">Returns whether a track call has high priority. If null, no call has high priority.</param>
    public BatchedTrackService(
        TrackServiceBase? trackService,
        ServiceClientBase? serviceClient,
        NetStatusBase? netStatus,
        IHeartBeat? heartBeat,
        BatchedTrackSettings? batchedTrackSettings,
        IBatchedTrackStorage? normalPriorityStorage,
        IBatchedTrackStorage? highPriorityStorage,
        IBatchedTrackStorage? semiStructuredEventStorage,
        Predicate<TrackCallBase>? checkHighPriority,
        TrackAppLoadIdProviderBase? appLoadIdProvider,
        TrackHooks? trackHooks,
        TrackAppTransparencyProviderBase? appTransparencyProvider,
        AutoCollectedEventsRemoteConfigProvider? autoCollectedEventsRemoteConfigProvider)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(trackService, nameof(trackService));
        checks.NotNull(serviceClient, nameof(serviceClient));
        checks.NotNull(netStatus, nameof(netStatus));
        checks.NotNull(heartBeat, nameof(heartBeat));
        checks.NotNull(batchedTrackSettings, nameof(batchedTrackSettings));
        checks.NotNull(appLoadIdProvider, nameof(appLoadIdProvider));
        checks.NotNull(appTransparencyProvider, nameof(appTransparencyProvider));
        checks.NotNull(trackHooks, nameof(trackHooks));
        checks.NotNull(autoCollectedEventsRemoteConfigProvider, nameof(autoCollectedEventsRemoteConfigProvider));
        // A failed check leaves an instance that acts as disposed: logging returns errors, and
        // Dispose has nothing to release. The storages and checkHighPriority are not checked,
        // because they may be null.
        if (!checks.IsSuccessful)
        {
            _isDisposed = true;
            return;
        }

        _trackService = trackService!;
        _serviceClient = serviceClient!;
        _netStatus = netStatus!;
        _settings = batchedTrackSettings!;
        _isHighPriorityTrackCall = checkHighPriority ?? _isHighPriorityTrackCall;
        _appLoadIdProvider = appLoadIdProvider!;
        _appTransparencyProvider = appTransparencyProvider!;
        _trackHooks = trackHooks!;
        _configProvider = autoCollectedEventsRemoteConfigProvider!;
        _allowListRequester = _settings.EnableQtrackTrace ? new AddPlayerToAllowListRequester(serviceClient) : null;
        // OnSessionReady uses _configProvider, so that field must be set before this point.
        // Dispose has to remove both handlers again.
        _serviceClient.SessionExpired += OnSessionExpired;
        _serviceClient.Ready += OnSessionReady;

        _normalPriorityQueue = CreateQueue(
            heartBeat!, _settings.NormalPrioritySettings, normalPriorityStorage, isHighPriority: false, maxEventsPerBatchUuid: 100);
        _highPriorityQueue = CreateQueue(
            heartBeat!, _settings.HighPrioritySettings, highPriorityStorage, isHighPriority: true, maxEventsPerBatchUuid: 50);
        _semiStructuredEventQueue = CreateQueue(
            heartBeat!,
            _settings.SemiStructuredEventSettings,
            semiStructuredEventStorage,
            isHighPriority: false,
            maxEventsPerBatchUuid: 35);
        // QueuedEventCounts returns its numbers in this order, so a change here changes their
        // meaning for callers.
        _queues = [_normalPriorityQueue, _highPriorityQueue, _semiStructuredEventQueue];
        foreach (var queue in _queues)
        {
            if (queue.Storage != null)
            {
                // Subscribed before Init, so that no event loaded by it is missed. The loop
                // variable is new in each pass, so each handler keeps its own queue.
                queue.Storage.OnTrackEventsLoaded += (_, args) => OnEventLoaded(queue, args);
                queue.Storage.Init();
            }
        }

        // If the user is already signed in, the service may have missed the Ready event, so the
        // request starts here. A later Ready does no harm, because RequestConfigOnce ignores
        // repeated calls.
        if (_serviceClient.HasUserAuth)
        {
            RequestConfigOnce();
        }
    }

    public override event EventHandler<CancelableTrackBatchEventArgs>? OnBeforeSend;

    public override event EventHandler<TrackCallDroppedEventArgs>? OnCallDropped;

    /// <summary>
    /// Also raised when the server has rejected a whole batch for good, because that batch is
    /// finished too. Not raised if the configuration has disabled all events of the batch.
    /// </summary>
    public override event EventHandler<TrackBatchEventArgs>? OnAfterSent;

    /// <summary>
    /// Without subscribers here, a loaded track call is reported through OnTrackEventLoaded
    /// instead.
    /// </summary>
    public override event EventHandler<TrackCallEventArgs>? OnTrackCallLoaded;

    /// <summary>
    /// Reports success even if all events of a batch were disabled and nothing was sent, and
    /// failure if the batch must wait or be sent again. Not raised after disposal.
    /// </summary>
    public override event EventHandler<OnBatchFlushEventArgs>? OnBatchFlush;

    public override event EventHandler<TrackEventDroppedEventArgs>? OnTrackEventDropped;

    public override event EventHandler<TrackEventEventArgs>? OnTrackEventLoaded;

    public override long? AppLoadId => _isDisposed ? null : _appLoadIdProvider.ColdAppLoadId(this);

    public override long? CurrentAppLoadId => _isDisposed ? null : _appLoadIdProvider.CurrentAppLoadId(this);

    public override string? CurrentQid => _serviceClient?.Session?.Qid.ToString();

    /// <summary>The player's ID, "0" if the session has no player ID, or null if there is no session.</summary>
    public override string? CurrentPlayerId => _serviceClient?.Session?.PlayerId.ToString();

    /// <summary>
    /// The numbers of queued events in this order: normal priority, high priority, semi-structured data.
    /// </summary>
    public IReadOnlyList<int> QueuedEventCounts => Array.ConvertAll(_queues, static queue => queue.Batcher.QueuedJobs);

    private static LoggerBase Logger => Log<BatchedTrackService>.Instance;

    public override void SendImmediately()
    {
        if (IsUsable())
        {
            // Events may remain queued afterwards, because SendTrackBatch still holds back a batch
            // whose queue is marked as delayed.
            foreach (var queue in _queues)
            {
                queue.Batcher.SendBatchImmediately();
            }
        }
    }

    public override void PauseBatchers() => Array.ForEach(_queues, static queue => queue.Batcher.Pause());

    public override void ResumeBatchers() => Array.ForEach(_queues, static queue => queue.Batcher.Resume());

    public override TrackCallFactoryBase? GetTrackCallFactory() => IsUsable() ? _trackService.GetTrackCallFactory() : null;

    public override long? InitializeAppLoadId() => InitializeAppLoadId("DeprecatedAPI", analyticsTriggered: false);

    public override long? InitializeAppLoadId(string? action, bool analyticsTriggered) =>
        _isDisposed ? null : _appLoadIdProvider.InitializeAppLoadId(this, action, analyticsTriggered);

    public override long? RefreshAppLoadId() => RefreshAppLoadId("DeprecatedAPI", analyticsTriggered: false);

    public override long? RefreshAppLoadId(string? action, bool analyticsTriggered) =>
        _isDisposed ? null : _appLoadIdProvider.RefreshAppLoadId(this, action, analyticsTriggered);

    protected override void Dispose(bool disposing)
    {
        // Also covers an instance whose constructor checks failed, where _serviceClient is null.
        if (_isDisposed)
        {
            return;
        }

        // Set before the queues are disposed, so that a batch ending from now on counts as
        // interrupted: GetRetryType returns UncountedRetry for an error that is not retryable,
        // instead of giving up the events, and HandleBatchResult adds no waiting events.
        _isDisposed = true;
        if (disposing)
        {
            _serviceClient.SessionExpired -= OnSessionExpired;
            _serviceClient.Ready -= OnSessionReady;
            _allowListRequester?.Dispose();
            Array.ForEach(_queues, static queue => queue.Dispose());
        }
    }

    private PreconditionsResult IsUsable() => Preconditions.False(_isDisposed, "disposed");

    private TrackEventQueue CreateQueue(
        IHeartBeat heartBeat, BatcherSettings? settings, IBatchedTrackStorage? storage, bool isHighPriority, int maxEventsPerBatchUuid)
    {
        // The batcher calls this delegate only after the queue has been created below.
        TrackEventQueue queue = null!;
        // The batcher needs this delegate and the queue needs the batcher, so the lambda captures
        // the variable and reads it only when a batch is sent.
        RunJobRetryTypeDelegate<TrackEventBase> sendBatch = (events, callback) => SendTrackBatch(queue, [.. events], callback);
        var batcher = new Batcher<TrackEventBase>(heartBeat, sendBatch, settings);
        queue = new TrackEventQueue(batcher, storage, isHighPriority, maxEventsPerBatchUuid);
        // PrepareBatch sets IsBatchDelayed, which SendTrackBatch reads, so it must run first. The
        // list is a copy, but it holds the batcher's own job objects, so cancelling a job takes
        // effect there.
        batcher.OnBeforeBatch += (_, args) => PrepareBatch(queue, [.. args.Jobs]);
        batcher.OnJobDropped += (_, args) => OnJobDropped(queue, args);
        return queue;
    }
}
