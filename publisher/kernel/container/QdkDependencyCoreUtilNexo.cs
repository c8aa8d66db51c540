using Quenza.Core.Util;

namespace Quenza.Core.NexoUtil;

/// <summary>Replaces the portable thread dispatcher and preferences with those of the engine.</summary>
public class QdkDependencyCoreUtilNexo : Qdk.Dependency<QdkDependencyCoreUtil>
{
    public override void Init(Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory<ThreadDispatcherBase>(static _ => new NexoThreadDispatcher());
        qdkBuilder.SetFactory<PreferencesBase>(static _ => new NexoPreferences());
    }
}
