using Nexo;
using Outside;
using Outside.Identifiers;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The component for phones that ask the player for permission to track them.</summary>
public sealed class PhoneAppTrackingTransparencyScript : Component, IAppTrackingTransparencyScript
{
    public event Action? OnInitialized;

    public bool IsInitialized { get; private set; }

    public void RequestTrackingAuthorization(Action<AppTrackingAuthorizationStatus> responseCallback) =>
        PlatformServices.TrackingQuestion.Ask(answer => responseCallback(ToAuthorizationStatus(answer)));

    public AppTrackingAuthorizationStatus TrackingAuthorizationStatus() => ToAuthorizationStatus(PlatformServices.TrackingQuestion.Answer);

    public void OpenTrackingPreferences() => PlatformServices.TrackingQuestion.OpenSettings();

    public bool IsSupported() => true;

    protected override void OnStart()
    {
        IsInitialized = true;
        OnInitialized?.Invoke();
    }

    private static AppTrackingAuthorizationStatus ToAuthorizationStatus(TrackingAnswer answer) => answer switch
    {
        TrackingAnswer.Restricted => AppTrackingAuthorizationStatus.Restricted,
        TrackingAnswer.Refused => AppTrackingAuthorizationStatus.Denied,
        TrackingAnswer.Allowed => AppTrackingAuthorizationStatus.Authorized,
        _ => AppTrackingAuthorizationStatus.NotDetermined,
    };
}
