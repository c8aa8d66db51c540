using System.Globalization;
using Publisher.Tests.Tracking.Batched;
using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Load;

public class AppLoadIdTests : BatchedTrackServiceTest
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
    public void AFactThatCannotBeHadCostsNoOther()
    {
        AppLoadIds = Create(new OddDevice());
        using var track = Start();
        var culture = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = new CultureInfo("sv-SE");
        track.LogEvent(Event("a"));
        CultureInfo.CurrentCulture = culture;
        Wait(5);

        var sent = Wire.Sent[0].ToDictionary(static e => e.EventName!, static e => e.SerializeData());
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
    public void AGameThatIsRefreshedGoesOnUnderANewIdThatNamesItsStart()
    {
        AppLoadIds = Create(new DeviceInfoDefault());
        using var track = Start();
        Assert.Null(HeaderOfNextRequest);
        var cold = track.AppLoadId!.Value;
        Assert.True(cold < 0 && cold % 2 != 0);
        Assert.Equal($"{cold - 1}", HeaderOfNextRequest);
        Wait(5);
        Wire.Accept();

        var warm = track.RefreshAppLoadId("OnRenewSession", false)!.Value;
        Assert.Equal((cold, warm), (track.AppLoadId, track.CurrentAppLoadId));
        Assert.Equal($"{warm - 1}", HeaderOfNextRequest);
        Wait(5);
        Assert.Equal(
            [
                $"count.warm_app_load_id of {cold}", $"count.warm_app_load_id of {warm}", $"count.server_load_id of {warm}",
                $"count.warm_app_load_counter of {warm}",
            ],
            Wire.Sent[1].Select(e => $"{e.EventName} of {(e.SerializeData()!.Contains($"{cold}\",", StringComparison.Ordinal) ? cold : warm)}"));
        Assert.False(Medium.HasKey(WarmKey));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ANewIdIsRememberedUntilTheServerKnowsIt(bool isAccepted)
    {
        var ids = Create(new DeviceInfoDefault());
        var wire = new FakeWire();
        ids.InitializeAppLoadId(wire);
        wire.Sent.Clear();
        ids.RefreshAppLoadId(wire);
        Assert.True(Medium.HasKey(WarmKey));
        wire.AnswerLast(isAccepted);
        Assert.Equal(!isAccepted, Medium.HasKey(WarmKey));
    }

    private TrackAppLoadIdProvider Create(DeviceInfoBase device) => new(Medium, Services, Hooks, device, "1.0", false);

    private sealed class OddDevice() : DeviceInfoWrapper(new DeviceInfoDefault())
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
