/*
 * Keeps the tracking prompt open until the test answers it. A request only stores the callback,
 * and Answer sets Status before it runs that callback, so code that asks for the status from
 * inside the callback already gets the new one.
 */
using Nexo;
using Vrelworks.Framework.Services.Compliance;

namespace Framework.Tests.Compliance;

/// <summary>A platform that asks its players whether they may be tracked.</summary>
internal sealed class TrackingPlatform : Component, IAppTrackingTransparencyScript
{
    private Action<AppTrackingAuthorizationStatus>? _asked;

    public event Action? OnInitialized;

    public bool IsInitialized { get; private set; }

    public AppTrackingAuthorizationStatus Status { get; set; }

    public bool IsAsking => _asked != null;

    public bool IsInSettings { get; set; }

    public void RequestTrackingAuthorization(Action<AppTrackingAuthorizationStatus> responseCallback) => _asked = responseCallback;

    /// <summary>
    /// Needs a pending request, because the callback is called without a null check. IsAsking stays
    /// true until the callback has returned.
    /// </summary>
    public void Answer(AppTrackingAuthorizationStatus status)
    {
        Status = status;
        _asked!(status);
        _asked = null;
    }

    public AppTrackingAuthorizationStatus TrackingAuthorizationStatus() => Status;

    public void OpenTrackingPreferences() => IsInSettings = true;

    public bool IsSupported() => true;

    protected override void OnStart()
    {
        IsInitialized = true;
        OnInitialized?.Invoke();
    }
}
