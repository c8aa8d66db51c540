using System.Globalization;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Counts track calls, and reports the counts at regular intervals. Pauses while no batch can be sent.</summary>
/// <remarks>Servers always send these reports. Games send them for only one player in a thousand.</remarks>
public class TrackHeartbeat : TrackHeartbeatBase
{
    private const string HeartbeatAppId = "5005067";
    private const int ClientSampleRate = 1000;
    private const int ServerSampleRate = 1;
    private const int BatchFlushFailureHeartbeatPauseCount = 10;

    private readonly Lock _statsLock = new();
    private readonly int[] _callCountsByTypeId = new int[TrackApi.TrackApis.Count];
    private readonly BatchedTrackServiceBase? _batchedTrackService;
    private readonly TrackHooksBase? _trackHooks;
    private readonly ServiceClientBase? _serviceClient;
    private readonly string _kingdom = "MobileQDKHeartbeatV1.0";
    private long? _coldAppLoadId;
    private long _sequenceId;
    private int _consecutiveBatchFlushFailureCount;
    private bool _isDisposed;

    /// <param name="settings">If null, the default settings for games are used, with one report per minute.</param>
    public TrackHeartbeat(
        BatchedTrackServiceBase? batchedTrackService,
        IHeartBeat? heartBeat,
        TrackHooksBase? trackHooks,
        ServiceClientBase? serviceClient,
        TrackHeartbeatSettings? settings)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(batchedTrackService, nameof(batchedTrackService));
        checks.NotNull(heartBeat, nameof(heartBeat));
        checks.NotNull(trackHooks, nameof(trackHooks));
        checks.NotNull(serviceClient, nameof(serviceClient));
        if (!checks.IsSuccessful)
        {
            return;
        }

        Settings = settings ?? new TrackHeartbeatSettings.Builder().Build()!;
        if (Settings.InitializeForServer)
        {
            SampleRate = ServerSampleRate;
            _kingdom = "ServerQDKHeartbeatV1.0";
        }

        _batchedTrackService = batchedTrackService!;
        _trackHooks = trackHooks!;
        _serviceClient = serviceClient!;
        JobScheduler = new PeriodicJobScheduler(
            heartBeat!, new PeriodicJobSchedulerSettings.Builder { Interval = Settings.Interval }.Build()!);
        JobScheduler.Start(initialDelay: Settings.Interval);
        JobScheduler.OnUpdate += (_, _) => SendReport();
        _trackHooks.AppLoadIdInitialized += OnAppLoadIdInitialized;
        _trackHooks.TrackCallsGenerated += OnTrackCallsGenerated;
        _batchedTrackService.OnBatchFlush += OnBatchFlush;
    }

    /// <summary>Triggers the periodic reports. Null if a required constructor argument was null.</summary>
    public PeriodicJobSchedulerBase? JobScheduler { get; }

    public TrackHeartbeatSettings? Settings { get; }

    /// <summary>Reports are sent only for players whose ID is a multiple of this number.</summary>
    public int SampleRate { get; } = ClientSampleRate;

    protected override void Dispose(bool disposing)
    {
        if (_isDisposed)
        {
            return;
        }

        _isDisposed = true;
        if (JobScheduler != null)
        {
            JobScheduler.Dispose();
            _trackHooks!.AppLoadIdInitialized -= OnAppLoadIdInitialized;
            _trackHooks.TrackCallsGenerated -= OnTrackCallsGenerated;
            _batchedTrackService!.OnBatchFlush -= OnBatchFlush;
        }
    }

    private void OnAppLoadIdInitialized(object? sender, AppLoadIdInitializedEventArgs args) => _coldAppLoadId = args.AppLoadId;

    private void OnTrackCallsGenerated(object? sender, TrackCallsGeneratedEventArgs args)
    {
        lock (_statsLock)
        {
            _callCountsByTypeId[TrackApi.TrackApiByType(args.TrackType).Id] += args.Count;
        }
    }

    /// <summary>
    /// Stops the periodic reports if batches with normal priority repeatedly cannot be sent, and restarts them after a success.
    /// </summary>
    private void OnBatchFlush(object? sender, OnBatchFlushEventArgs args)
    {
        if (args.IsHighPriority)
        {
            return;
        }

        if (args.Success)
        {
            _consecutiveBatchFlushFailureCount = 0;
            if (JobScheduler!.State == PeriodicJobSchedulerState.Stopped)
            {
                JobScheduler.Start();
            }

            return;
        }

        var failureCount = Interlocked.Increment(ref _consecutiveBatchFlushFailureCount);
        if (failureCount >= BatchFlushFailureHeartbeatPauseCount && JobScheduler!.State == PeriodicJobSchedulerState.Running)
        {
            JobScheduler.Stop();
        }
    }

    private void SendReport()
    {
        // The counts are reset even if this report is not sent, so that each report covers a single interval.
        var (countsByType, totalCount) = GetAndResetCallCounts();
        if (!IsSampled())
        {
            return;
        }

        var appId = _serviceClient!.Settings?.QuenzaAppId;
        var taxonomy = new Taxonomy(
            _kingdom, phylum: null, clazz: appId, family: StringUtil.ToStringInvariant(_sequenceId), genus: countsByType);
        _sequenceId++;

        var call = _batchedTrackService!.GetTrackCallFactory()?.CreateCountTrack(
            counter: "csharp",
            value: totalCount,
            taxonomy,
            attribute: _coldAppLoadId?.ToString(CultureInfo.InvariantCulture),
            sampleByUser: null,
            sampleRate: null,
            overrideFromTime: null,
            overrideAppId: HeartbeatAppId);
        if (call != null)
        {
            call.Tag = TrackCallTag.HeartbeatStat;
            _batchedTrackService.LogBatch([call]);
        }
    }

    private bool IsSampled()
    {
        if (SampleRate == ServerSampleRate)
        {
            return true;
        }

        var session = _serviceClient!.Session;
        return session?.HasPlayerId == true && session.PlayerId.Value % SampleRate == 0;
    }

    /// <summary>Returns the counts as "0:0;1:0;2:3" (ID and count of each call type) and their total, then resets them.</summary>
    private (string CountsByType, long TotalCount) GetAndResetCallCounts()
    {
        lock (_statsLock)
        {
            var countsByType = string.Join(';', _callCountsByTypeId.Select(static (count, id) => $"{id}:{count}"));
            var totalCount = _callCountsByTypeId.Sum(static count => (long)count);
            Array.Clear(_callCountsByTypeId);
            return (countsByType, totalCount);
        }
    }
}
