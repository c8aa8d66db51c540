namespace Quenza.Core.Util;

/// <summary>Registers the portable variants of the core services, which do not need the engine.</summary>
public class QdkDependencyCoreUtil : Qdk.Dependency
{
    public override void Init(Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory<ThreadDispatcherBase>(static _ => new SingleThreadDispatcher());
        qdkBuilder.SetFactory<PreferencesBase>(static _ => new InMemoryPreferences());
        qdkBuilder.SetFactory(static _ => new ApplicationLifecycle());
        qdkBuilder.SetFactory<IApplicationLifecycleProducer>(static initializer => initializer.Get<ApplicationLifecycle>());
        qdkBuilder.SetFactory<IApplicationLifecycleConsumer>(static initializer => initializer.Get<ApplicationLifecycle>());
        qdkBuilder.SetFactory(static initializer => initializer.Get<ThreadDispatcherBase>().GenerateHeartBeat());
    }
}
