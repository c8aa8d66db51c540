/*
 * Checks when periodic heartbeats are logged, what one of them contains, and how failed requests
 * pause them. Each test starts the service, sets the player, and then creates a heartbeat on top
 * of that service. AdvanceTime moves the time on which both heartbeats and batches depend, so the
 * order of the steps decides which batch an event ends up in.
 */
using Publisher.Tests.Tracking.Batched;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Load;

public class HeartbeatTests : BatchedTrackServiceTestBase
{
    /// <summary>The number of seconds between two heartbeats.</summary>
    private const double HeartbeatInterval = 60;

    /// <summary>The ID of a player for whom heartbeats are sent. Only IDs that are multiples of 1,000 qualify.</summary>
    private const long SampledPlayerId = 1000;

    [Theory]
    [InlineData(2000, false, 2)]
    [InlineData(2001, false, 0)]
    [InlineData(null, false, 0)]
    [InlineData(null, true, 2)]
    public void HeartbeatsAreSentForEveryThousandthPlayerAndAllServers(int? playerId, bool isServer, int expectedHeartbeatCount)
    {
        using var trackService = StartService();
        if (playerId == null)
        {
            Services.SetSession(null);
        }
        else
        {
            SignIn(playerId.Value);
        }

        using var heartbeat = CreateHeartbeat(trackService, isServer);
        // One second before the first interval ends, nothing may be stored. The next two steps
        // reach 60 and 120 seconds, which makes two heartbeats for player 2000 and none for 2001.
        AdvanceTime(HeartbeatInterval - 1);
        Assert.Empty(StoredEventNames);

        AdvanceTime(1);
        AdvanceTime(HeartbeatInterval);
        Assert.Equal(expectedHeartbeatCount, StoredEventNames.Length);
    }

    [Fact]
    public void AHeartbeatContainsItsNumberAndTheCallsOfEachType()
    {
        using var trackService = StartService();
        SignIn(SampledPlayerId);
        using var heartbeat = CreateHeartbeat(trackService, isServer: false);
        trackService.LogCount("bread");
        AdvanceTime(HeartbeatInterval);
        // Batch 0 has to be accepted first, so that batch 1 holds nothing but the heartbeat.
        // Single() fails if it holds another event.
        TrackClient.AcceptBatch();
        AdvanceTime(BatchInterval);

        var heartbeatData = TrackClient.SentBatches[1].Single().SerializeData();
        Assert.Contains("\"counter\":\"csharp\"", heartbeatData);
        Assert.Contains("\"kingdom\":\"MobileQDKHeartbeatV1.0\"", heartbeatData);

        // The class is the ID of the game, and the family is the number of the heartbeat.
        Assert.Contains("\"class\":\"77\",\"family\":\"0\"", heartbeatData);

        // Calls of type 4 are counts.
        Assert.Contains("\"genus\":\"0:0;1:0;2:0;3:0;4:1;5:0;", heartbeatData);

        // Heartbeats belong to an app of the publisher, not to the game.
        Assert.Contains("5005067", heartbeatData);
    }

    [Fact]
    public void HeartbeatsStopAfterTenFailuresUntilEventsCanBeSentAgain()
    {
        using var trackService = StartService();
        SignIn(SampledPlayerId);
        using var heartbeat = CreateHeartbeat(trackService, isServer: false);
        NetStatus.Reachability = NoNetwork;
        // The event gives the service something to send, so that each batch interval without a
        // network counts as a failure.
        trackService.LogEvent(CreateEvent("a"));
        for (var failureCount = 0; failureCount < 10; failureCount++)
        {
            // The state is checked before each step, so the tenth failure must be the one that
            // stops the scheduler: it still runs after nine.
            Assert.Equal(PeriodicJobSchedulerState.Running, heartbeat.JobScheduler!.State);
            AdvanceTime(BatchInterval);
        }

        Assert.Equal(PeriodicJobSchedulerState.Stopped, heartbeat.JobScheduler!.State);
        NetStatus.Reachability = LocalNetwork;
        AdvanceTime(BatchInterval);
        TrackClient.AcceptBatch();
        Assert.Equal(PeriodicJobSchedulerState.Running, heartbeat.JobScheduler!.State);
    }

    private TrackHeartbeat CreateHeartbeat(BatchedTrackServiceBase trackService, bool isServer) => new(
        trackService, HeartBeat, Hooks, Services, new TrackHeartbeatSettings.Builder { InitializeForServer = isServer }.Build());
}
