using Quenza.Core.Util;

namespace Quenza.Core.NexoUtil;

/// <summary>Puts the engine's main thread and its preferences in place of the portable ones.</summary>
public class QdkDependencyCoreUtilNexo : Qdk.Dependency<QdkDependencyCoreUtil>
{
    public override void Init(Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory<ThreadDispatcherBase>(static _ => new NexoThreadDispatcher());
        qdkBuilder.SetFactory<PreferencesBase>(static _ => new NexoPreferences());
    }
}
