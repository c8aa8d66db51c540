using Nexo;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Passes on to the publisher's services what happens to the program: frames, pauses, focus and the end.</summary>
public sealed class QdkController : Component
{
    private IApplicationLifecycleProducer? _lifecycle;
    private Quenza.Core.Qdk? _qdk;

    public void SetQdk(Quenza.Core.Qdk qdk)
    {
        (_qdk, _lifecycle) = (qdk, qdk.Get<IApplicationLifecycleProducer>());
        if (!GameLoop.HasFocus)
        {
            // The player has turned to another program while this one started.
            OnFocus(false);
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

        // While everything still stands: services write down what they have not sent yet.
        _qdk?.Dispose();
    }

    protected override void OnDestroyed() => _lifecycle?.Stop();
}
