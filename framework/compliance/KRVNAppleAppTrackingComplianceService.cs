using Nexo;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Tracking authorization where the platform has none: never supported, never determined.</summary>
public class KRVNAppleAppTrackingComplianceService(bool isEnabled) : AbstractService, IKRVNAppleAppTrackingComplianceService
{
    public event Action? OnInitialized;

    public void Awake()
    {
    }

    public void Start()
    {
        var bridge = SceneObject.Create("AppTrackingTransparency");
        bridge.KeepAcrossScenes();
        bridge.Add(new FirstFrame(() => OnInitialized?.Invoke()));
    }

    public void Destroy()
    {
    }

    public bool IsEnabled() => isEnabled;

    public bool IsSupported() => false;

    public AppTrackingAuthorizationStatus TrackingAuthorizationStatus() => AppTrackingAuthorizationStatus.NotDetermined;

    private sealed class FirstFrame(Action onFrame) : Component
    {
        protected override void OnUpdate()
        {
            Enabled = false;
            onFrame();
        }
    }
}
