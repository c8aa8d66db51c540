using Nexo;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>A component that asks the platform for permission to track the player.</summary>
public interface IAppTrackingTransparencyScript
{
    event Action? OnInitialized;

    bool IsInitialized { get; }

    void RequestTrackingAuthorization(Action<AppTrackingAuthorizationStatus> responseCallback);

    AppTrackingAuthorizationStatus TrackingAuthorizationStatus();

    void OpenTrackingPreferences();

    bool IsSupported();
}

/// <summary>The component for platforms that do not require permission to track the player.</summary>
public sealed class EmptyAppTrackingTransparencyScript : Component, IAppTrackingTransparencyScript
{
    public event Action? OnInitialized;

    public bool IsInitialized { get; private set; }

    public void RequestTrackingAuthorization(Action<AppTrackingAuthorizationStatus> responseCallback) =>
        responseCallback(AppTrackingAuthorizationStatus.Authorized);

    public AppTrackingAuthorizationStatus TrackingAuthorizationStatus() => AppTrackingAuthorizationStatus.Authorized;

    public void OpenTrackingPreferences()
    {
    }

    public bool IsSupported() => false;

    protected override void OnStart()
    {
        IsInitialized = true;
        OnInitialized?.Invoke();
    }
}

public static class AppTrackingTransparencyConsts
{
    public const string SdkVersion = "1.1.4";
}
