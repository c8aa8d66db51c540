using Nexo;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Tracking authorization where the platform has none: never supported, never determined, unless an answer is set.</summary>
public class KRVNAppleAppTrackingComplianceService(bool isEnabled) : AbstractService, IKRVNAppleAppTrackingComplianceService
{
    static KRVNAppleAppTrackingComplianceService() => ProcessState.OnReset(static () => Answer = null);

    public event Action? OnInitialized;

    /// <summary>Stands in for the answer of a player whose platform asks for tracking; set before the start.</summary>
    public static AppTrackingAuthorizationStatus? Answer { get; set; }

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

    public bool IsSupported() => Answer != null;

    public AppTrackingAuthorizationStatus TrackingAuthorizationStatus() => Answer ?? AppTrackingAuthorizationStatus.NotDetermined;

    private sealed class FirstFrame(Action onFrame) : Component
    {
        protected override void OnUpdate()
        {
            Enabled = false;
            onFrame();
        }
    }
}
