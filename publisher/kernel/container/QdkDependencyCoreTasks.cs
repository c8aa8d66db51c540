using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <summary>Makes delayed tasks continue on the <see cref="ThreadDispatcherBase"/> of the container.</summary>
public class QdkDependencyCoreTasks : Qdk.Dependency<QdkDependencyCoreUtil>
{
    public override void Init(Qdk.Builder qdkBuilder) => qdkBuilder.AddDecorator<ThreadDispatcherBase>(static (initializer, dispatcher) =>
    {
        // Later decorators may replace the dispatcher; a torn-down container keeps giving its last, disposed one.
        var last = dispatcher;
        TaskUtil.SetThreadDispatcherFactory(() => last = initializer.GetReady<ThreadDispatcherBase>() ?? last);
        return dispatcher;
    });
}
