using Quenza.Core.QLogger;

namespace Quenza.Core;

/// <summary>
/// The publisher's services, one instance for each type. <see cref="Builder"/> makes them all at once; lookups may then come from any
/// thread. Disposing tears them down, newest first.
/// </summary>
public sealed partial class Qdk : IDisposable
{
    private readonly QdkState _state;

    private Qdk(QdkState state) => _state = state;

    /// <summary>Makes a service; it gets what it needs from the initializer.</summary>
    public delegate T Factory<out T>(Initializer initializer);

    /// <summary>Gives the service to keep in place of the current one: the same, or another around it.</summary>
    public delegate T Decorator<T>(Initializer initializer, T current);

    /// <summary>The service of a type; none only where its factory gave none.</summary>
    public T Get<T>() => Cast<T>(Get(typeof(T)));

    /// <inheritdoc cref="Get{T}"/>
    public object? Get(Type type)
    {
        ArgumentNullException.ThrowIfNull(type);
        return _state.Instances.TryGetValue(type, out var instance) ? instance : throw NotRegistered(type);
    }

    /// <summary>Adds an action that runs just before the type's service is disposed; the last one added runs first.</summary>
    public void OnDispose<T>(Action action) => OnDispose(typeof(T), action);

    /// <inheritdoc cref="OnDispose{T}"/>
    public void OnDispose(Type type, Action action) => _state.InstancesDisposalActions.Add(type, action);

    public void Dispose() => _state.Dispose();

    private static T Cast<T>(object? instance) => instance == null ? default! : (T)instance;

    private static InvalidOperationException NotRegistered(Type type) =>
        new("Attempting to get " + type.Name + " which has not been registered with set or set factory");

    /// <summary>Actions by type, in the order of adding.</summary>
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
                _actions[type] = actions = [];
            }

            actions.Add(action);
        }

        /// <summary>Takes out the action that was added last.</summary>
        public Action? TakeLast(Type type)
        {
            if (!_actions.TryGetValue(type, out var actions) || actions.Count == 0)
            {
                return null;
            }

            var last = actions[^1];
            actions.RemoveAt(actions.Count - 1);
            return last;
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
