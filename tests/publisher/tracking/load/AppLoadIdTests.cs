using System.Globalization;
using Publisher.Tests.Tracking.Batched;
using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Load;

public class AppLoadIdTests : BatchedTrackServiceTestBase
{
    private const string WarmKey = "Quenza_QDK_Services_Track_warm_app_load_id";

    private string? HeaderOfNextRequest
    {
        get
        {
            Services.RequestString("barn", WebMethod.Get);
            return LastAttempt.Headers.GetValueOrDefault("Qv-App-Load-Id");
        }
    }

    [Fact]
    public void UnavailableDeviceInformationDoesNotAffectOtherEvents()
    {
        AppLoadIds = CreateAppLoadIds(new FaultyDevice());
        using var track = StartService();
        var culture = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = new CultureInfo("sv-SE");
        track.LogEvent(CreateEvent("a"));
        CultureInfo.CurrentCulture = culture;
        AdvanceTime(5);

        var sent = TrackClient.SentBatches[0].ToDictionary(static e => e.EventName!, static e => e.SerializeData());
        Assert.Equal(["count.cold_app_load_id", "count.server_load_id"], sent.Keys.Take(2));
        Assert.Equal(["demographic.player_demographics", "a"], sent.Keys.TakeLast(2));
        Assert.DoesNotContain("count.client_make", sent.Keys);
        Assert.DoesNotContain("count.time_zone", sent.Keys);
        Assert.DoesNotContain("count.device_audio", sent.Keys);
        Assert.Contains("\"value\":2", sent["count.device_ram_profile"]);
        Assert.Contains("\"kingdom\":\"unknown\"", sent["count.device_ram_profile"]);
        Assert.Contains("1080.5x-1", sent["count.device_display"]);
        Assert.Contains("\"no_notch\"", sent["count.device_display"]);
        Assert.Contains("left_right", sent["count.device_controller"]);
        Assert.Single(LoggedMessages);
    }

    [Fact]
    public void ARefreshedGameHasANewIdLinkedToThatOfItsStart()
    {
        AppLoadIds = CreateAppLoadIds(new DeviceInfoDefault());
        using var track = StartService();
        Assert.Null(HeaderOfNextRequest);
        var initialId = track.AppLoadId!.Value;
        Assert.True(initialId < 0);
        Assert.True(initialId % 2 != 0);
        Assert.Equal($"{initialId - 1}", HeaderOfNextRequest);
        AdvanceTime(5);
        TrackClient.AcceptBatch();

        var refreshedId = track.RefreshAppLoadId("OnRenewSession", analyticsTriggered: false)!.Value;
        Assert.Equal(initialId, track.AppLoadId);
        Assert.Equal(refreshedId, track.CurrentAppLoadId);
        Assert.Equal($"{refreshedId - 1}", HeaderOfNextRequest);
        AdvanceTime(5);
        Assert.Equal(
            [
                $"count.warm_app_load_id of {initialId}", $"count.warm_app_load_id of {refreshedId}", $"count.server_load_id of {refreshedId}",
                $"count.warm_app_load_counter of {refreshedId}",
            ],
            TrackClient.SentBatches[1].Select(
                e => $"{e.EventName} of {(e.SerializeData()!.Contains($"{initialId}\",", StringComparison.Ordinal) ? initialId : refreshedId)}"));
        Assert.False(Preferences.HasKey(WarmKey));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ANewIdIsStoredUntilTheServerHasAcceptedIt(bool isAccepted)
    {
        var ids = CreateAppLoadIds(new DeviceInfoDefault());
        var trackClient = new FakeTrackClient();
        ids.InitializeAppLoadId(trackClient);
        trackClient.SentBatches.Clear();
        ids.RefreshAppLoadId(trackClient);
        Assert.True(Preferences.HasKey(WarmKey));
        trackClient.RespondToLastBatch(isAccepted);
        Assert.Equal(!isAccepted, Preferences.HasKey(WarmKey));
    }

    private TrackAppLoadIdProvider CreateAppLoadIds(DeviceInfoBase device) => new(Preferences, Services, Hooks, device, "1.0", false);

    private sealed class FaultyDevice() : DeviceInfoWrapper(new DeviceInfoDefault())
    {
        private const MemoryType NewerMemory = (MemoryType)34;

        public override string Manufacturer => throw new InvalidOperationException("boom");

        public override IReadOnlyList<DeviceStorageInfo> DeviceStorageInfos => null!;

        public override string TimeZone => "Unknown";

        public override Size MainDisplaySize => new(1080.5f, -1);

        public override IReadOnlyList<PhysicalMemoryInfo> PhysicalMemoryInfos => [null!, new("maker", "name", NewerMemory, 1, 2)];

        public override IReadOnlyList<DeviceControllerInfo> DeviceControllerInfos =>
            [new(DeviceControllerType.Mouse, "left", "api"), new(DeviceControllerType.Mouse, "right", "api")];
    }
}
