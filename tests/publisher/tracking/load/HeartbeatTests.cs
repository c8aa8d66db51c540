using Publisher.Tests.Tracking.Batched;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Load;

public class HeartbeatTests : BatchedTrackServiceTest
{
    [Theory]
    [InlineData(2000, false, 2)]
    [InlineData(2001, false, 0)]
    [InlineData(null, false, 0)]
    [InlineData(null, true, 2)]
    public void SomePlayersAndAllServersReportTheirCalls(int? player, bool isServer, int beats)
    {
        using var track = Start();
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
        Wait(59);
        track.LogCount("milk");
        var logged = Stored.Length;
        Wait(1);
        Wait(60);

        Assert.Equal(beats, Stored.Length - logged);
    }

    [Fact]
    public void ABeatNamesItsNumberAndTheCallsOfEachType()
    {
        using var track = Start();
        SignIn(1000);
        using var heartbeat = CreateHeartbeat(track, false);
        track.LogCount("bread");
        Wait(60);
        Wire.Accept();
        Wait(5);

        var beat = Wire.Sent[1].Single().SerializeData();
        Assert.Contains("\"counter\":\"csharp\"", beat);
        Assert.Contains("\"kingdom\":\"MobileQDKHeartbeatV1.0\"", beat);
        Assert.Contains("\"class\":\"77\",\"family\":\"0\",\"genus\":\"0:0;1:0;2:0;3:0;4:1;5:0;", beat);
        Assert.Contains("5005067", beat);
    }

    [Fact]
    public void WhileNothingReachesTheServerItRests()
    {
        using var track = Start();
        SignIn(1000);
        using var heartbeat = CreateHeartbeat(track, false);
        NetStatus.Reachability = 0;
        track.LogEvent(Event("a"));
        for (var i = 0; i < 10; i++)
        {
            Assert.Equal(PeriodicJobSchedulerState.Running, heartbeat.JobScheduler!.State);
            Wait(5);
        }

        Assert.Equal(PeriodicJobSchedulerState.Stopped, heartbeat.JobScheduler!.State);
        NetStatus.Reachability = 2;
        Wait(5);
        Wire.Accept();
        Assert.Equal(PeriodicJobSchedulerState.Running, heartbeat.JobScheduler!.State);
    }

    private TrackHeartbeat CreateHeartbeat(BatchedTrackServiceBase track, bool isServer) => new(
        track, HeartBeat, Hooks, Services, new TrackHeartbeatSettings.Builder { InitializeForServer = isServer }.Build());
}
