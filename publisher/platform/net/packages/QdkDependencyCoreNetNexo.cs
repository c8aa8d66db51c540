using Quenza.Core.Util;

namespace Quenza.Core.Net.Nexo;

/// <summary>
/// Registers the web client that sends requests through the engine, and a probe that detects when the device is online again.
/// </summary>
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
