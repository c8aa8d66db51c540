using Nexo;
using Outside;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Keeps the script that speaks to the platform about tracking.</summary>
public sealed class AppTrackingTransparencyController
{
    private const string SceneObjectName = "AppTrackingTransparency";
    private IAppTrackingTransparencyScript? _script;
    private SceneObject? _sceneObject;

    private IAppTrackingTransparencyScript Script => _script is { IsInitialized: true }
        ? _script
        : throw new InvalidOperationException(
            "Must initialize controller first using Init(callback) method. Wait for initialization callback to ensure the controller is ready");

    /// <param name="callback">Called before the script's first frame, never inside this call.</param>
    public void Init(Action callback)
    {
        if (_script != null)
        {
            return;
        }

        _sceneObject = SceneObject.Create(SceneObjectName);
        _sceneObject.KeepAcrossScenes();
        var script = _script = PlatformServices.TrackingQuestion.IsWanted
            ? _sceneObject.Add<PhoneAppTrackingTransparencyScript>()
            : _sceneObject.Add<EmptyAppTrackingTransparencyScript>();
        script.OnInitialized += Handle;

        void Handle()
        {
            script.OnInitialized -= Handle;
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
        (_sceneObject, _script) = (null, null);
    }
}
