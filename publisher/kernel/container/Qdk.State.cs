using System.Collections.Concurrent;
using Quenza.Core.QLogger;

namespace Quenza.Core;

public sealed partial class Qdk
{
    /// <summary>All registrations of a <see cref="Builder"/>. Several containers can be built from them.</summary>
    internal sealed class BuilderState
    {
        /// <summary>The registered <see cref="Dependency"/> classes, in the order in which their registration began.</summary>
        public List<Type> DependenciesRegistered { get; } = [];

        /// <summary>The factories, in the order their types were first registered. Services are created in this order.</summary>
        public OrderedDictionary<Type, Factory<object?>> FactoryMethods { get; } = [];

        public Dictionary<Type, List<Decorator<object?>>> DecoratorLists { get; } = [];

        public DisposalActions InstancesDisposalActions { get; } = new();
    }

    /// <summary>
    /// The services of one container. <see cref="Instances"/> can be read from any thread; all other access is not thread-safe.
    /// </summary>
    internal sealed class QdkState(DisposalActions disposalActions)
    {
        private readonly Stack<(Type Type, object? Instance)> _instancesInCreationOrder = new();

        public ConcurrentDictionary<Type, object?> Instances { get; } = new();

        public DisposalActions InstancesDisposalActions { get; } = disposalActions;

        public bool IsDisposed { get; private set; }

        public void Add(Type type, object? instance)
        {
            Instances[type] = instance;
            _instancesInCreationOrder.Push((type, instance));
        }

        public void Dispose()
        {
            IsDisposed = true;
            while (_instancesInCreationOrder.TryPop(out var service))
            {
                var instanceName = GetTypeName(service.Instance);
                RunDisposalActions(service.Type, instanceName);
                DisposeInstance(service.Type, service.Instance as IDisposable, instanceName);
            }

            Instances.Clear();
            InstancesDisposalActions.Clear();
        }

        private static void DisposeInstance(Type type, IDisposable? instance, string instanceName)
        {
            if (instance == null)
            {
                return;
            }

            Log<Qdk>.Trace("Disposing {0} of {1}", type.Name, instanceName);
            try
            {
                instance.Dispose();
            }
            catch (Exception e)
            {
                Log<Qdk>.Error(e, "Exception thrown during disposal {0} of {1}: {2}", type.Name, instanceName, e.Message);
            }
        }

        /// <summary>Runs the disposal actions of a type, beginning with the one that was registered last.</summary>
        private void RunDisposalActions(Type type, string instanceName)
        {
            while (InstancesDisposalActions.RemoveLast(type) is { } action)
            {
                try
                {
                    action();
                }
                catch (Exception e)
                {
                    Log<Qdk>.Error(
                        e, "Exception thrown during registered disposal action {0} of {1}: {2}", type.Name, instanceName, e.Message);
                }
            }
        }
    }

    private static string GetTypeName(object? instance) => instance?.GetType().Name ?? "<null>";
}
