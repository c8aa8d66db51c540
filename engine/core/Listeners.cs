namespace Nexo;

/// <summary>Actions that are called in the order in which they were added. One that fails is logged and the others are called all the same.</summary>
public sealed class Listeners
{
    private Action[] _actions = [];

    public void Add(Action action) => _actions = [.. _actions, action];

    /// <summary>Removes an action once; nothing happens when it is not there.</summary>
    public void Remove(Action action) => _actions = Without(_actions, action);

    public void Clear() => _actions = [];

    /// <summary>Calls all that are there now; what they add or remove counts from the next call on.</summary>
    public void Call()
    {
        foreach (var action in _actions)
        {
            Guard.Run(action);
        }
    }

    internal static T[] Without<T>(T[] actions, T action)
    {
        var index = Array.IndexOf(actions, action);
        return index < 0 ? actions : [.. actions[..index], .. actions[(index + 1)..]];
    }
}

/// <summary>Actions that take what has happened; see <see cref="Listeners"/>.</summary>
public sealed class Listeners<T>
{
    private Action<T>[] _actions = [];

    public void Add(Action<T> action) => _actions = [.. _actions, action];

    /// <summary>Removes an action once; nothing happens when it is not there.</summary>
    public void Remove(Action<T> action) => _actions = Listeners.Without(_actions, action);

    public void Clear() => _actions = [];

    /// <summary>Calls all that are there now; what they add or remove counts from the next call on.</summary>
    public void Call(T argument)
    {
        foreach (var action in _actions)
        {
            Guard.Run(action, argument);
        }
    }
}
