using Nexo;
using Outside;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Asks the platform for permission to track the player. Creates and uses a component that depends on the platform.</summary>
public sealed class AppTrackingTransparencyController
{
    private const string SceneObjectName = "AppTrackingTransparency";
    private IAppTrackingTransparencyScript? _script;
    private SceneObject? _sceneObject;

    private IAppTrackingTransparencyScript Script
    {
        get
        {
            if (_script is not { IsInitialized: true })
            {
                throw new InvalidOperationException(
                    "Must initialize controller first using Init(callback) method. Wait for initialization callback to ensure the controller is ready");
            }

            return _script;
        }
    }

    /// <param name="callback">Called before the component's first frame, never inside this call.</param>
    public void Init(Action callback)
    {
        if (_script != null)
        {
            return;
        }

        _sceneObject = SceneObject.Create(SceneObjectName);
        _sceneObject.KeepAcrossScenes();
        IAppTrackingTransparencyScript script = PlatformServices.TrackingPermission.IsRequired
            ? _sceneObject.Add<PhoneAppTrackingTransparencyScript>()
            : _sceneObject.Add<EmptyAppTrackingTransparencyScript>();
        _script = script;
        script.OnInitialized += HandleInitialized;

        void HandleInitialized()
        {
            script.OnInitialized -= HandleInitialized;
            callback();
        }
    }

    public bool IsSupported() => Script.IsSupported();

    public AppTrackingAuthorizationStatus TrackingAuthorizationStatus() => Script.TrackingAuthorizationStatus();

    public void RequestTrackingAuthorization(Action<AppTrackingAuthorizationStatus> responseCallback) =>
        Script.RequestTrackingAuthorization(responseCallback);

    public void OpenTrackingPreferences() => Script.OpenTrackingPreferences();

    public void Destroy()
    {
        _sceneObject?.Destroy();
        _sceneObject = null;
        _script = null;
    }
}
