using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>
/// Registers the network services for programs without an engine. The registered web client is only a placeholder, whose requests always
/// fail.
/// </summary>
public class QdkDependencyCoreNet : Qdk.Dependency<QdkDependencyCoreTasks, QdkDependencyCoreUtil>
{
    public override void Init(Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory<WebClientBase>(static _ => new WebClientNoOp());
        qdkBuilder.SetFactory(static _ => new NetSettings.Builder().Build());
        qdkBuilder.SetFactory<NetStatusBase>(static initializer => new NetStatus(
            initializer.Get<WebClientBase>(), initializer.Get<ThreadDispatcherBase>(), initializer.Get<NetSettings>()));
        qdkBuilder.SetFactory<TransportFactoryBase>(static _ => new TcpTransportFactory());
    }
}
