/*
 * Times the life cycle of a container with the kernel's services and 60 extra ones, and then a
 * single lookup. BuildContainer creates a fresh container for each repetition of the first
 * measurement, and one more that stays alive for the lookup.
 */
using Nexo;
using Quenza.Core;
using Quenza.Core.NexoUtil;
using Quenza.Core.Tasks;

namespace Benchmarks;

internal sealed class PublisherContainerTopic : Topic
{
    /// <summary>
    /// Exported types of the core library serve as ready-made distinct keys. They are never
    /// instantiated, because the factories return arrays or plain objects.
    /// </summary>
    private readonly Type[] _serviceKeys = [.. typeof(object).Assembly.GetExportedTypes().Take(60)];

    public override string Name => "publisher container: the kernel's services and 60 more, each with two dependencies";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();
        table.Measure("register, build and dispose", () =>
        {
            BuildContainer().Dispose();
            host.RunFrames();
        }, limit: 1);
        using var qdk = BuildContainer();
        table.Measure("get a service", () => qdk.Get<QdkSettings>());
    }

    private Qdk BuildContainer()
    {
        var builder = new Qdk.Builder(new QdkSettings("benchmark", "1.0"));
        builder.Register<QdkDependencyCoreUtilNexo>();
        builder.Register<QdkDependencyCoreTasks>();

        // Each service depends on two later ones: the next one and the seventh, or the last one if there are fewer. The last service has no
        // dependencies.
        for (var i = 0; i < _serviceKeys.Length - 1; i++)
        {
            var firstDependency = _serviceKeys[i + 1];
            // With 60 keys, service 0 depends on 1 and 7, and service 55 on 56 and 59, because 62
            // is capped.
            var secondDependency = _serviceKeys[Math.Min(i + 7, _serviceKeys.Length - 1)];
            // The factory captures locals declared inside the loop, so each one keeps its own pair
            // of keys.
            builder.SetFactory(_serviceKeys[i], container => new[] { container.Get(firstDependency), container.Get(secondDependency) });
        }

        builder.SetFactory(_serviceKeys[^1], static _ => new object());

        return builder.Build(validateDependencyUnions: true);
    }
}
