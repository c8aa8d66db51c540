using Nexo;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Keeps the script that speaks to the platform about tracking.</summary>
public sealed class AppTrackingTransparencyController
{
    private const string SceneObjectName = "AppTrackingTransparency";
    private IAppTrackingTransparencyScript? _script;
    private SceneObject? _sceneObject;

    static AppTrackingTransparencyController() => ProcessState.OnReset(static () => CreateScript = CreateEmptyScript);

    /// <summary>Makes the component of this platform, an <see cref="IAppTrackingTransparencyScript"/>.</summary>
    internal static Func<Component> CreateScript { get; set; } = CreateEmptyScript;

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
        var component = CreateScript();
        var script = _script = (IAppTrackingTransparencyScript)component;
        script.OnInitialized += Handle;
        _sceneObject.Add(component);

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

    private static Component CreateEmptyScript() => new EmptyAppTrackingTransparencyScript();
}
