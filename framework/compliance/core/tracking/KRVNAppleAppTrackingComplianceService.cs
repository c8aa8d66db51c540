using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <inheritdoc cref="IKRVNAppleAppTrackingComplianceService"/>
public class KRVNAppleAppTrackingComplianceService(bool enabled = false) : AbstractService, IKRVNAppleAppTrackingComplianceService
{
    private AppTrackingTransparencyController? _attController;

    public event Action? OnInitialized;

    public string Name => ComplianceServiceNames.AppleAppTrackingTransparency;

    public bool IsInitialized { get; private set; }

    private bool IsAvailable => enabled && IsSupported();

    public AppTrackingAuthorizationStatus TrackingAuthorizationStatus() =>
        IsAvailable ? _attController!.TrackingAuthorizationStatus() : AppTrackingAuthorizationStatus.NotDetermined;

    public void RequestTrackingAuthorization(Action<AppTrackingAuthorizationStatus> responseCallback)
    {
        if (IsAvailable)
        {
            _attController!.RequestTrackingAuthorization(responseCallback);
        }
        else
        {
            responseCallback(AppTrackingAuthorizationStatus.NotDetermined);
        }
    }

    public void OpenTrackingPreferences()
    {
        if (IsAvailable)
        {
            _attController!.OpenTrackingPreferences();
        }
    }

    public void Awake() => _attController = new AppTrackingTransparencyController();

    public void Start()
    {
        _attController!.Init(() =>
        {
            IsInitialized = true;
            OnInitialized?.Invoke();
        });
    }

    public void Destroy()
    {
        IsInitialized = false;
        _attController?.Destroy();
        _attController = null;
    }

    public bool IsEnabled() => enabled;

    /// <summary>
    /// Returns whether the platform requires permission to track players. Returns false until the platform has responded, so that startup
    /// can continue.
    /// </summary>
    public bool IsSupported() => IsInitialized && _attController!.IsSupported();
}
