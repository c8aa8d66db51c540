using Nexo;
using Outside.Apple;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <summary>Updates the platform's Apple sign-in in every frame. Without these updates, it does not report its results.</summary>
public sealed class AppleSignInServiceUpdater : Component
{
    private readonly Logger _logger = Logger.Factory.Create<AppleSignInServiceUpdater>();
    private IAppleSignInPlatform? _platform;

    public void Init(IAppleSignInPlatform platform)
    {
        _logger.Debug("Init Scheduler");
        _platform = platform;
    }

    public void Destroy() => Object.Destroy();

    protected override void OnCreated() => Object.KeepAcrossScenes();

    protected override void OnUpdate() => _platform?.Update();
}
