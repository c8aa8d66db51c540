using Nexo;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Forwards the application's life-cycle events to the publisher's SDK: frames, pauses, focus changes and exit.</summary>
public sealed class QdkController : Component
{
    private IApplicationLifecycleProducer? _lifecycle;
    private Quenza.Core.Qdk? _qdk;

    public void SetQdk(Quenza.Core.Qdk qdk)
    {
        _qdk = qdk;
        _lifecycle = qdk.Get<IApplicationLifecycleProducer>();
        if (!GameLoop.HasFocus)
        {
            // The player switched to another program during startup.
            OnFocus(focused: false);
        }
    }

    protected override void OnCreated()
    {
        Object.KeepAcrossScenes();
        Log<QdkController>.Debug("QdkController awake.");
    }

    protected override void OnUpdate() => _lifecycle?.Update(Time.DeltaTime);

    protected override void OnPause(bool paused) => _lifecycle?.Pause(paused);

    protected override void OnFocus(bool focused) => _lifecycle?.Pause(!focused);

    protected override void OnQuit()
    {
        _lifecycle?.Stop();

        // Must happen before other objects are destroyed, because the SDK's services store their unsent data.
        _qdk?.Dispose();
    }

    protected override void OnDestroyed() => _lifecycle?.Stop();
}
