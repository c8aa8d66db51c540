using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <summary>Makes delayed tasks continue on the <see cref="ThreadDispatcherBase"/> of the container.</summary>
public class QdkDependencyCoreTasks : Qdk.Dependency<QdkDependencyCoreUtil>
{
    public override void Init(Qdk.Builder qdkBuilder) => qdkBuilder.AddDecorator<ThreadDispatcherBase>(static (initializer, dispatcher) =>
    {
        // Look up the dispatcher for each delay, because later decorators may replace it. After the container is disposed, keep
        // returning the last dispatcher, which is disposed too.
        var lastDispatcher = dispatcher;
        TaskUtil.SetThreadDispatcherFactory(() =>
        {
            lastDispatcher = initializer.FindExisting<ThreadDispatcherBase>() ?? lastDispatcher;
            return lastDispatcher;
        });
        return dispatcher;
    });
}
