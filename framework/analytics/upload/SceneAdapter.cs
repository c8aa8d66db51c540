/*
 * Relays the pause and quit events of AppLifeCycleManager to one pair of callbacks, and runs
 * coroutines for callers through its own component. The event subscriptions last from OnCreated to
 * OnDestroyed, while AddListeners and RemoveListeners only change the two stored delegates. An
 * event that arrives while no callback is stored is therefore logged and then dropped.
 */
using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Analytics.Events.Upload;

/// <inheritdoc cref="ISceneAdapter"/>
public sealed class SceneAdapter : Component, ISceneAdapter
{
    private static readonly Logger Logger = Logger.Factory.Create<SceneAdapter>();
    private Action<bool>? _onPause;
    private Action? _onApplicationQuit;

    /// <summary>
    /// Replaces the stored pair, so a second call drops the callbacks of the first. A null argument
    /// mutes that event.
    /// </summary>
    public void AddListeners(Action<bool>? onPause, Action? onApplicationQuit)
    {
        Logger.Debug("Added listeners.");
        _onPause = onPause;
        _onApplicationQuit = onApplicationQuit;
    }

    public void RemoveListeners()
    {
        Logger.Debug("Removing listeners.");
        _onPause = null;
        _onApplicationQuit = null;
    }

    public Coroutine AttachCoroutine(IEnumerator coroutine) => StartCoroutine(coroutine);

    public void DetachCoroutine(Coroutine? coroutine) => coroutine?.Stop();

    protected override void OnCreated()
    {
        Object.KeepAcrossScenes();
        AppLifeCycleManager.OnPauseStateChanged += HandlePause;
        AppLifeCycleManager.OnQuit += HandleQuit;
    }

    protected override void OnDestroyed()
    {
        // The manager's static events hold a reference to this object, so handlers left subscribed
        // would still run after its destruction.
        AppLifeCycleManager.OnPauseStateChanged -= HandlePause;
        AppLifeCycleManager.OnQuit -= HandleQuit;
    }

    private void HandlePause(object? sender, PauseStateChangeEventArgs args)
    {
        Logger.Debug("Pause Received: {0}", args.IsPaused);
        _onPause?.Invoke(args.IsPaused);
    }

    private void HandleQuit(object? sender, EventArgs args)
    {
        Logger.Debug("Quit Received.");
        _onApplicationQuit?.Invoke();
    }
}
