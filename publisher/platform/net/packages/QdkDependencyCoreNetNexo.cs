using Quenza.Core.Util;

namespace Quenza.Core.Net.Nexo;

/// <summary>Lets requests go out through the engine, and asks for the connection while the device seems offline.</summary>
public class QdkDependencyCoreNetNexo : Qdk.Dependency<QdkDependencyCoreUtil, QdkDependencyCoreNet>
{
    public override void Init(Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory<WebClientBase>(static initializer => new NexoWebClient(
            initializer.Get<NetSettings>(), initializer.Get<ThreadDispatcherBase>()));
        qdkBuilder.SetFactory(static initializer => new OfflineProbe(
            initializer.Get<WebClientBase>(),
            initializer.Get<NetStatusBase>(),
            initializer.Get<NetSettings>(),
            initializer.Get<ThreadDispatcherBase>()));
    }
}
