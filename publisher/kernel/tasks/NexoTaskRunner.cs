using System.Collections;
using Nexo;

namespace Quenza.Core.Tasks;

public interface INexoTaskRunner
{
    /// <summary>Starts an engine coroutine. Its first step runs during this call.</summary>
    Coroutine RunCoroutine(IEnumerator coroutine);
}

/// <summary>Runs the coroutines of tasks. The tasks are cancelled if the component is disabled or destroyed.</summary>
public class NexoTaskRunnerComponent : Component, INexoTaskRunner
{
    private static NexoTaskRunnerComponent? _instance;

    static NexoTaskRunnerComponent() => StaticState.OnReset(() => _instance = null);

    public static NexoTaskRunnerComponent GetOrCreateInstance()
    {
        MainThread.VerifyAccess("NexoTaskRunnerComponent.GetOrCreateInstance");
        if (!_instance.Exists())
        {
            var sceneObject = SceneObject.Create("Nexo Task Runner");
            sceneObject.KeepAcrossScenes();
            _instance = sceneObject.Add<NexoTaskRunnerComponent>();
        }

        return _instance;
    }

    public static void Cleanup()
    {
        if (_instance.Exists())
        {
            _instance.Object.DestroyNow();
        }

        _instance = null;
    }

    public Coroutine RunCoroutine(IEnumerator coroutine) => StartCoroutine(coroutine);

    /// <summary>Cancels the running tasks, because the engine has stopped their coroutines.</summary>
    protected override void OnDisabled() => NexoTaskUtil.CancelAll();
}

public static class NexoTaskRunnerProvider
{
    public static INexoTaskRunner GetOrCreateInstance() => NexoTaskRunnerComponent.GetOrCreateInstance();

    public static void Cleanup() => NexoTaskRunnerComponent.Cleanup();
}
