using System.Collections;
using Nexo;

namespace Quenza.Core.Tasks;

public interface INexoTaskRunner
{
    /// <summary>Starts an engine routine; its first step runs inside this call.</summary>
    Routine RunCoroutine(IEnumerator routine);
}

/// <summary>The component on which the routines of tasks run. When it goes, their tasks end cancelled.</summary>
public class NexoTaskRunnerComponent : Component, INexoTaskRunner
{
    private static NexoTaskRunnerComponent? _instance;

    static NexoTaskRunnerComponent() => ProcessState.OnReset(() => _instance = null);

    public static NexoTaskRunnerComponent GetOrCreateInstance()
    {
        MainThread.VerifyAccess("NexoTaskRunnerComponent.GetOrCreateInstance");
        if (!_instance.Exists())
        {
            var carrier = SceneObject.Create("Nexo Task Runner");
            carrier.KeepAcrossScenes();
            _instance = carrier.Add<NexoTaskRunnerComponent>();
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

    public Routine RunCoroutine(IEnumerator routine) => StartRoutine(routine);

    /// <summary>The engine ends the routines of an object that is switched off or destroyed.</summary>
    protected override void OnDisabled() => NexoTaskUtil.EndAll();
}

public static class NexoTaskRunnerProvider
{
    public static INexoTaskRunner GetOrCreateInstance() => NexoTaskRunnerComponent.GetOrCreateInstance();

    public static void Cleanup() => NexoTaskRunnerComponent.Cleanup();
}
