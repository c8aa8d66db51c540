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
        PlatformServices.TrackingPermission.Request(answer => responseCallback(ToAuthorizationStatus(answer)));

    public AppTrackingAuthorizationStatus TrackingAuthorizationStatus() => ToAuthorizationStatus(PlatformServices.TrackingPermission.Status);

    public void OpenTrackingPreferences() => PlatformServices.TrackingPermission.OpenSettings();

    public bool IsSupported() => true;

    protected override void OnStart()
    {
        IsInitialized = true;
        OnInitialized?.Invoke();
    }

    private static AppTrackingAuthorizationStatus ToAuthorizationStatus(TrackingPermissionStatus answer) => answer switch
    {
        TrackingPermissionStatus.Restricted => AppTrackingAuthorizationStatus.Restricted,
        TrackingPermissionStatus.Denied => AppTrackingAuthorizationStatus.Denied,
        TrackingPermissionStatus.Authorized => AppTrackingAuthorizationStatus.Authorized,
        _ => AppTrackingAuthorizationStatus.NotDetermined,
    };
}
