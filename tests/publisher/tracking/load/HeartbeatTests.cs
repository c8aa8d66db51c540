using Publisher.Tests.Tracking.Batched;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Load;

public class HeartbeatTests : BatchedTrackServiceTestBase
{
    [Theory]
    [InlineData(2000, false, 2)]
    [InlineData(2001, false, 0)]
    [InlineData(null, false, 0)]
    [InlineData(null, true, 2)]
    public void HeartbeatsAreSentForSomePlayersAndAllServers(int? player, bool isServer, int expectedHeartbeats)
    {
        using var track = StartService();
        if (player == null)
        {
            Services.SetSession(null);
        }
        else
        {
            SignIn(player.Value);
        }

        using var heartbeat = CreateHeartbeat(track, isServer);
        track.LogCount("bread");
        AdvanceTime(59);
        track.LogCount("milk");
        var logged = StoredEventNames.Length;
        AdvanceTime(1);
        AdvanceTime(60);

        Assert.Equal(expectedHeartbeats, StoredEventNames.Length - logged);
    }

    [Fact]
    public void AHeartbeatContainsItsNumberAndTheCallsOfEachType()
    {
        using var track = StartService();
        SignIn(1000);
        using var heartbeat = CreateHeartbeat(track, isServer: false);
        track.LogCount("bread");
        AdvanceTime(60);
        TrackClient.AcceptBatch();
        AdvanceTime(5);

        var beat = TrackClient.SentBatches[1].Single().SerializeData();
        Assert.Contains("\"counter\":\"csharp\"", beat);
        Assert.Contains("\"kingdom\":\"MobileQDKHeartbeatV1.0\"", beat);
        Assert.Contains("\"class\":\"77\",\"family\":\"0\",\"genus\":\"0:0;1:0;2:0;3:0;4:1;5:0;", beat);
        Assert.Contains("5005067", beat);
    }

    [Fact]
    public void HeartbeatsStopWhileEventsCannotBeSent()
    {
        using var track = StartService();
        SignIn(1000);
        using var heartbeat = CreateHeartbeat(track, isServer: false);
        NetStatus.Reachability = 0;
        track.LogEvent(CreateEvent("a"));
        for (var i = 0; i < 10; i++)
        {
            Assert.Equal(PeriodicJobSchedulerState.Running, heartbeat.JobScheduler!.State);
            AdvanceTime(5);
        }

        Assert.Equal(PeriodicJobSchedulerState.Stopped, heartbeat.JobScheduler!.State);
        NetStatus.Reachability = 2;
        AdvanceTime(5);
        TrackClient.AcceptBatch();
        Assert.Equal(PeriodicJobSchedulerState.Running, heartbeat.JobScheduler!.State);
    }

    private TrackHeartbeat CreateHeartbeat(BatchedTrackServiceBase track, bool isServer) => new(
        track, HeartBeat, Hooks, Services, new TrackHeartbeatSettings.Builder { InitializeForServer = isServer }.Build());
}
