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

/// <summary>
/// Tests the prompt for permission to track the player, on platforms that require one. The game shows its own screen first, which explains
/// why it asks.
/// </summary>
public sealed class TrackingTests : IDisposable
{
    /// <summary>The time that a dialog needs to open or close.</summary>
    private const double DialogAnimationSeconds = 0.5;

    private readonly HeadlessHost _host = new();
    private readonly KRVNCoreComplianceService _coreCompliance = new();
    private readonly TestScreen _explanationScreen = new();

    /// <summary>The analytics events, the results passed to the screen and the reported changes, in order.</summary>
    private readonly List<string> _events = [];

    public TrackingTests()
    {
        Permission.IsRequired = true;

        // The service starts only if its context exists.
        ContextBuilder.Create().BeginContext("KRVNCoreComplianceService");
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
            [typeof(IKRVNCoreComplianceService)] = _coreCompliance,
        });
        _coreCompliance.OnAppleAppTrackingTransparencyConsentChanged += (_, status) => _events.Add($"{status}");
        _explanationScreen.Disposed += (hasPromptBeenShown, status) =>
            _events.Add($"screen closed {(hasPromptBeenShown ? "after" : "without")} prompt: {status}");
        EventDispatcher.AddEventListener("analytics_event_track", (_, values) => _events.Add(string.Join(' ', values!.Values)));
        _host.Run(0.1);
    }

    private static TrackingPermission Permission => PlatformServices.TrackingPermission;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ThePlatformPromptFollowsTheGamesScreen()
    {
        _coreCompliance.ShowAppleAppTrackingTransparencyPopup(_explanationScreen);

        // The platform's prompt is not open yet.
        Assert.Empty(Scene.FindAll<Modal>());

        _explanationScreen.CloseWith(KRVNAppleTrackingOnboardingStatus.Ok);
        _host.Run(DialogAnimationSeconds);
        _host.Tap(SceneObject.Find("Do not allow")!);

        // The reason for opening the screen is called "barn".
        Assert.Equal(
            [
                "pre_att_popup barn show",
                "pre_att_popup barn allow",
                "att_funnel att_popup_show shown notdetermined app_start",
                "screen closed after prompt: Denied",
                "Denied",
                "att_funnel att_popup_result denied notdetermined",
            ],
            _events);
        Assert.Equal(1, Preferences.GetInt("krvn-compiance-att-onboarding-displayed-app-boot"));

        // The player has decided, so nothing is shown again.
        _events.Clear();
        _coreCompliance.ShowAppleAppTrackingTransparencyPopup(_explanationScreen);
        Assert.Equal(["Denied"], _events);
    }

    [Fact]
    public void OnlyOneScreenCanBeOpen()
    {
        _coreCompliance.ShowAppleAppTrackingTransparencyPopup(_explanationScreen);
        var exception = Assert.Throws<VXException>(
            () => _coreCompliance.RequestUserConsentForAppleAppTrackingTransparency(new TestScreen()));
        Assert.Equal("There is already Apple Tracking Onboarding in progress. Wait for it to finish.", exception.Message);
    }

    /// <summary>The platform shows its prompt only once. Later, the player can allow tracking only in the platform's settings.</summary>
    [Fact]
    public void APlayerWhoDeniedTrackingIsSentToTheSettings()
    {
        Permission.Status = TrackingPermissionStatus.Denied;
        _coreCompliance.RequestUserConsentForAppleAppTrackingTransparency(_explanationScreen);
        _explanationScreen.CloseWith(KRVNAppleTrackingOnboardingStatus.Ok);
        _events.Clear();
        _host.Run(DialogAnimationSeconds);

        // The platform's settings contain only the switch that allows tracking.
        _host.Tap(Scene.FindAll<Toggle>().Single().Object);
        Assert.Empty(_events);
        _host.Tap(SceneObject.Find("Back to the game")!);
        _host.RunFrames(2);
        Assert.Equal(["screen closed without prompt: Authorized", "Authorized"], _events);

        _coreCompliance.RequestUserConsentForAppleAppTrackingTransparency(_explanationScreen);
        Assert.Equal("screen closed without prompt: Authorized", _events[^1]);
    }

    [Fact]
    public void ABrokenOrCancelledScreenShowsNoPrompt()
    {
        _coreCompliance.ShowAppleAppTrackingTransparencyPopup(new TestScreen { IsBroken = true });
        _coreCompliance.ShowAppleAppTrackingTransparencyPopup(_explanationScreen);
        _explanationScreen.CloseWith(KRVNAppleTrackingOnboardingStatus.Cancel);
        Assert.Equal(["pre_att_popup barn close", "screen closed without prompt: NotDetermined", "NotDetermined"], _events[^3..]);
        Assert.Empty(Scene.FindAll<Modal>());
    }

    private sealed class TestScreen() : KRVNAbstractAppleTrackingOnboardingViewController(new LaunchReason())
    {
        public event Action<bool, Status>? Disposed;

        public bool IsBroken { get; init; }

        public void CloseWith(KRVNAppleTrackingOnboardingStatus status) => Complete(status);

        public override void Dispose(bool popupRequested, Status status) => Disposed?.Invoke(popupRequested, status);

        protected override void _Show(IKRVNCoreComplianceService service)
        {
            if (IsBroken)
            {
                throw new InvalidOperationException("The barn door is stuck.");
            }
        }
    }

    private sealed class LaunchReason : IKRVNAppleTrackingOnboardingLaunchReason
    {
        public string ToAnalyticsEventType() => "barn";
    }
}
