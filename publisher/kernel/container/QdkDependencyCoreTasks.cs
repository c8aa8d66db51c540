using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <summary>Makes delayed tasks continue on the container's <see cref="ThreadDispatcherBase"/>.</summary>
public class QdkDependencyCoreTasks : Qdk.Dependency<QdkDependencyCoreUtil>
{
    public override void Init(Qdk.Builder qdkBuilder) => qdkBuilder.AddDecorator<ThreadDispatcherBase>(static (initializer, dispatcher) =>
    {
        // Look up the dispatcher for each delay, because later decorators may replace it. After the container has been disposed, keep
        // returning the last dispatcher, which has been disposed as well.
        var lastDispatcher = dispatcher;
        TaskUtil.SetThreadDispatcherFactory(() =>
        {
            lastDispatcher = initializer.FindExisting<ThreadDispatcherBase>() ?? lastDispatcher;
            return lastDispatcher;
        });
        return dispatcher;
    });
}
