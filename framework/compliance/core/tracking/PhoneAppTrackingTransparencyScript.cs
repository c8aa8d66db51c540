using Nexo;
using Outside;
using Outside.Identifiers;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>For phones that ask their owners themselves.</summary>
public sealed class PhoneAppTrackingTransparencyScript : Component, IAppTrackingTransparencyScript
{
    public event Action? OnInitialized;

    public bool IsInitialized { get; private set; }

    public void RequestTrackingAuthorization(Action<AppTrackingAuthorizationStatus> responseCallback) =>
        PlatformServices.TrackingQuestion.Ask(answer => responseCallback(Translate(answer)));

    public AppTrackingAuthorizationStatus TrackingAuthorizationStatus() => Translate(PlatformServices.TrackingQuestion.Answer);

    public void OpenTrackingPreferences() => PlatformServices.TrackingQuestion.OpenSettings();

    public bool IsSupported() => true;

    protected override void OnStart()
    {
        IsInitialized = true;
        OnInitialized?.Invoke();
    }

    private static AppTrackingAuthorizationStatus Translate(TrackingAnswer answer) => answer switch
    {
        TrackingAnswer.Restricted => AppTrackingAuthorizationStatus.Restricted,
        TrackingAnswer.Refused => AppTrackingAuthorizationStatus.Denied,
        TrackingAnswer.Allowed => AppTrackingAuthorizationStatus.Authorized,
        _ => AppTrackingAuthorizationStatus.NotDetermined,
    };
}
