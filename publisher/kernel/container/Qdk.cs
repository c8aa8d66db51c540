using Quenza.Core.QLogger;

namespace Quenza.Core;

/// <summary>The publisher's dependency injection container, which stores one service for each registered type.</summary>
/// <remarks>
/// <see cref="Builder"/> creates all services at once. Afterwards, services can be retrieved from any thread. Disposing the container
/// disposes the services in reverse order of their creation.
/// </remarks>
public sealed partial class Qdk : IDisposable
{
    private readonly QdkState _state;

    private Qdk(QdkState state) => _state = state;

    /// <summary>Creates a service, using the initializer to get other services that it needs.</summary>
    public delegate T Factory<out T>(Initializer initializer);

    /// <summary>Returns the service to use instead of the current one: either the current service itself or a wrapper around it.</summary>
    public delegate T Decorator<T>(Initializer initializer, T current);

    /// <summary>Returns the service of the given type, or null if its factory returned null.</summary>
    public T Get<T>() => Cast<T>(Get(typeof(T)));

    /// <inheritdoc cref="Get{T}"/>
    public object? Get(Type type)
    {
        ArgumentNullException.ThrowIfNull(type);
        return _state.Instances.TryGetValue(type, out var instance) ? instance : throw CreateNotRegisteredException(type);
    }

    /// <summary>Adds an action that runs just before the service is disposed. The most recently added action runs first.</summary>
    public void OnDispose<T>(Action action) => OnDispose(typeof(T), action);

    /// <inheritdoc cref="OnDispose{T}"/>
    public void OnDispose(Type type, Action action) => _state.InstancesDisposalActions.Add(type, action);

    public void Dispose() => _state.Dispose();

    private static T Cast<T>(object? instance) => instance == null ? default! : (T)instance;

    private static InvalidOperationException CreateNotRegisteredException(Type type) =>
        new("Attempting to get " + type.Name + " which has not been registered with set or set factory");

    /// <summary>The disposal actions for each service type, in the order they were added.</summary>
    internal sealed class DisposalActions
    {
        private readonly Dictionary<Type, List<Action>> _actions = [];

        public void Add(Type type, Action action)
        {
            Log<Qdk>.Trace("OnDispose {0}", type?.Name ?? "");
            ArgumentNullException.ThrowIfNull(type);
            ArgumentNullException.ThrowIfNull(action);
            if (!_actions.TryGetValue(type, out var actions))
            {
                actions = [];
                _actions[type] = actions;
            }

            actions.Add(action);
        }

        /// <summary>
        /// Removes and returns the disposal action that was added last for a service type, or returns null if none is left.
        /// </summary>
        public Action? RemoveLast(Type type)
        {
            if (!_actions.TryGetValue(type, out var actions) || actions.Count == 0)
            {
                return null;
            }

            var lastAction = actions[^1];
            actions.RemoveAt(actions.Count - 1);
            return lastAction;
        }

        public DisposalActions Copy()
        {
            var copy = new DisposalActions();
            foreach (var (type, actions) in _actions)
            {
                copy._actions[type] = [.. actions];
            }

            return copy;
        }

        public void Clear() => _actions.Clear();
    }
}
