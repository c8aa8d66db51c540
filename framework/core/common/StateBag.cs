using System.Globalization;
using System.Numerics;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Common;

public interface IStateBag<T>
    where T : struct, Enum
{
    event EventHandler<T>? OnResolved;

    bool HasFlag(T flag);

    void AddFlag(T flag);

    void RemoveFlag(T flag);

    T[] GetRemainingFlags();

    bool WhenResolved(T flag, Action? onResolved);
}

public interface IStateBagBase
{
    event EventHandler? OnAllResolved;

    bool IsAllResolved { get; }

    bool WhenAllResolved(Action? onResolved);

    string? DumpRemainingFlags();

    void Reset();
}

/// <summary>
/// Tracks conditions that are fulfilled one by one. Each condition is a flag of <typeparamref name="T"/>, and callers can wait for one or
/// for all of them.
/// </summary>
public sealed class StateBag<T> : IStateBag<T>, IStateBagBase
    where T : struct, Enum
{
    private static readonly Logger Logger = Logger.Factory.Create("StateBag." + typeof(T).Name);

    private readonly uint _initialState;
    private readonly uint _completeState;
    private uint _state;

    public StateBag(T initialState)
    {
        _completeState = CompleteState();
        _initialState = _state = Number(initialState);
        Logger.Debug("Initiating the state bag with initials: {0} ({1}) Max={2}", initialState, _state, _completeState);
        CheckResolved(silently: true);
    }

    public event EventHandler<T>? OnResolved;

    public event EventHandler? OnAllResolved;

    public bool IsAllResolved { get; private set; }

    public bool HasFlag(T flag) => (_state & Number(flag)) == Number(flag);

    public void AddFlag(T flag)
    {
        if (HasFlag(flag))
        {
            return;
        }

        _state |= Number(flag);
        OnResolved?.Invoke(this, flag);
        CheckResolved(silently: false);
    }

    /// <summary>Removes a flag. Has no effect once all flags have been set.</summary>
    public void RemoveFlag(T flag)
    {
        if (!IsAllResolved && HasFlag(flag))
        {
            _state &= ~Number(flag);
        }
    }

    public T[] GetRemainingFlags() => [.. Enum.GetValues<T>().Where(flag => !HasFlag(flag))];

    public string? DumpRemainingFlags()
    {
        var remaining = GetRemainingFlags();
        return remaining.Length == 0 ? null : string.Join(", ", remaining);
    }

    /// <summary>
    /// Calls the callback now if the flag is set, or once when exactly this flag is added. Returns whether the flag was already set.
    /// </summary>
    public bool WhenResolved(T flag, Action? onResolved)
    {
        if (HasFlag(flag))
        {
            onResolved?.Invoke();
            return true;
        }

        OnResolved += Handle;
        return false;

        void Handle(object? sender, T added)
        {
            if (EqualityComparer<T>.Default.Equals(added, flag))
            {
                OnResolved -= Handle;
                onResolved?.Invoke();
            }
        }
    }

    public bool WhenAllResolved(Action? onResolved)
    {
        if (IsAllResolved)
        {
            onResolved?.Invoke();
            return true;
        }

        OnAllResolved += Handle;
        return false;

        void Handle(object? sender, EventArgs e)
        {
            OnAllResolved -= Handle;
            onResolved?.Invoke();
        }
    }

    public void Reset()
    {
        _state = _initialState;
        IsAllResolved = false;
    }

    private static uint Number(T flag) => Convert.ToUInt32(flag, CultureInfo.InvariantCulture);

    private static uint CompleteState()
    {
        if (Enum.GetUnderlyingType(typeof(T)) != typeof(uint))
        {
            throw new ArgumentException("Enum should be extended from uint.");
        }

        uint complete = 0;
        foreach (var value in Enum.GetValues<T>())
        {
            var number = Number(value);
            if (number != 0 && !BitOperations.IsPow2(number))
            {
                throw new ArgumentException("Please use power of two values including zero on your Enum.");
            }

            complete |= number;
        }

        if (complete == 0)
        {
            throw new ArgumentException("Please provide an enum that has at least power of two integer value.");
        }

        return complete;
    }

    private void CheckResolved(bool silently)
    {
        if (IsAllResolved || (_state & _completeState) != _completeState)
        {
            return;
        }

        IsAllResolved = true;
        if (!silently)
        {
            Logger.Debug("Resolving the state. Current={0} Max={1}", _state, _completeState);
            OnAllResolved?.Invoke(this, EventArgs.Empty);
        }
    }
}
