using Nexo;
using Outside;
using Outside.Identifiers;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.EventSystem;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Xunit;
using Status = Vrelworks.Framework.Services.Compliance.AppTrackingAuthorizationStatus;

namespace Framework.Tests.Compliance;

/// <summary>How players are asked whether they may be tracked, on platforms that want that.</summary>
public sealed class TrackingTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly KRVNCoreComplianceService _core = new();
    private readonly Screen _screen = new();
    private readonly List<string> _seen = [];

    public TrackingTests()
    {
        Question.IsRequired = true;
        ContextBuilder.Create().BeginContext("KRVNCoreComplianceService");
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
            [typeof(IKRVNCoreComplianceService)] = _core,
        });
        _core.OnAppleAppTrackingTransparencyConsentChanged += (_, status) => _seen.Add($"{status}");
        _screen.Disposed += (isAsked, status) => _seen.Add($"screen {(isAsked ? "asked" : "not asked")} {status}");
        EventDispatcher.AddEventListener("analytics_event_track", (_, values) => _seen.Add(string.Join(' ', values!.Values)));
        _host.Run(0.1);
    }

    private static TrackingPermission Question => PlatformServices.TrackingPermission;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ThePlatformAsksAfterTheGamesOwnScreen()
    {
        _core.ShowAppleAppTrackingTransparencyPopup(_screen);
        Assert.Empty(Scene.FindAll<Modal>());
        Assert.Equal(
            "There is already Apple Tracking Onboarding in progress. Wait for it to finish.",
            Assert.Throws<VXException>(() => _core.RequestUserConsentForAppleAppTrackingTransparency(new Screen())).Message);

        _screen.Press(KRVNAppleTrackingOnboardingStatus.Ok);
        _host.Run(0.5);
        _host.Tap(SceneObject.Find("Do not allow")!);
        Assert.Equal(
            [
                "pre_att_popup barn show",
                "pre_att_popup barn allow",
                "att_funnel att_popup_show shown notdetermined app_start",
                "screen asked Denied",
                "Denied",
                "att_funnel att_popup_result denied notdetermined",
            ],
            _seen);
        Assert.Equal(1, Preferences.GetInt("krvn-compiance-att-onboarding-displayed-app-boot"));

        _seen.Clear();
        _core.ShowAppleAppTrackingTransparencyPopup(_screen);
        Assert.Equal(["Denied"], _seen);
    }

    [Fact]
    public void WhoHasRefusedIsLedToTheSettingsAndComesBackWithAnAnswer()
    {
        Question.Status = TrackingPermissionStatus.Denied;
        _core.RequestUserConsentForAppleAppTrackingTransparency(_screen);
        _screen.Press(KRVNAppleTrackingOnboardingStatus.Ok);
        _seen.Clear();
        _host.Run(0.5);
        _host.Tap(Scene.FindAll<Toggle>().Single().Object);
        Assert.Empty(_seen);
        _host.Tap(SceneObject.Find("Back to the game")!);
        _host.RunFrames(2);
        Assert.Equal(["screen not asked Authorized", "Authorized"], _seen);

        _core.RequestUserConsentForAppleAppTrackingTransparency(_screen);
        Assert.Equal("screen not asked Authorized", _seen[^1]);
    }

    [Fact]
    public void AScreenThatCannotBeShownIsOverAndCancellingAsksNobody()
    {
        _core.ShowAppleAppTrackingTransparencyPopup(new Screen { IsBroken = true });
        _core.ShowAppleAppTrackingTransparencyPopup(_screen);
        _screen.Press(KRVNAppleTrackingOnboardingStatus.Cancel);
        Assert.Equal(["pre_att_popup barn close", "screen not asked NotDetermined", "NotDetermined"], _seen[^3..]);
        Assert.Empty(Scene.FindAll<Modal>());
    }

    private sealed class Screen() : KRVNAbstractAppleTrackingOnboardingViewController(new Reason())
    {
        public event Action<bool, Status>? Disposed;

        public bool IsBroken { get; init; }

        public void Press(KRVNAppleTrackingOnboardingStatus status) => Complete(status);

        public override void Dispose(bool popupRequested, Status status) => Disposed?.Invoke(popupRequested, status);

        protected override void _Show(IKRVNCoreComplianceService service)
        {
            if (IsBroken)
            {
                throw new InvalidOperationException("The barn door is stuck.");
            }
        }
    }

    private sealed class Reason : IKRVNAppleTrackingOnboardingLaunchReason
    {
        public string ToAnalyticsEventType() => "barn";
    }
}
