using System.Globalization;
using System.Numerics;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Common;

/// <summary>Tracks which conditions are fulfilled. Each flag of <typeparamref name="T"/> represents one condition.</summary>
public interface IStateBag<T>
    where T : struct, Enum
{
    event EventHandler<T>? OnResolved;

    bool HasFlag(T flag);

    void AddFlag(T flag);

    void RemoveFlag(T flag);

    T[] GetRemainingFlags();

    bool WhenResolved(T flag, Action? callback);
}

/// <summary>Tracks whether all conditions in a group are fulfilled.</summary>
public interface IStateBagBase
{
    event EventHandler? OnAllResolved;

    bool IsAllResolved { get; }

    bool WhenAllResolved(Action? callback);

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
        _completeState = GetCompleteState();
        _initialState = ToNumber(initialState);
        _state = _initialState;
        Logger.Debug("Initiating the state bag with initials: {0} ({1}) Max={2}", initialState, _state, _completeState);
        ResolveIfComplete(isSilent: true);
    }

    public event EventHandler<T>? OnResolved;

    public event EventHandler? OnAllResolved;

    public bool IsAllResolved { get; private set; }

    public bool HasFlag(T flag) => (_state & ToNumber(flag)) == ToNumber(flag);

    public void AddFlag(T flag)
    {
        if (HasFlag(flag))
        {
            return;
        }

        _state |= ToNumber(flag);
        OnResolved?.Invoke(this, flag);
        ResolveIfComplete(isSilent: false);
    }

    /// <summary>Removes a flag. Has no effect once all flags have been set.</summary>
    public void RemoveFlag(T flag)
    {
        if (!IsAllResolved && HasFlag(flag))
        {
            _state &= ~ToNumber(flag);
        }
    }

    public T[] GetRemainingFlags() => [.. Enum.GetValues<T>().Where(flag => !HasFlag(flag))];

    public string? DumpRemainingFlags()
    {
        var remainingFlags = GetRemainingFlags();
        return remainingFlags.Length == 0 ? null : string.Join(", ", remainingFlags);
    }

    /// <summary>
    /// Calls the callback immediately if the flag is set, or otherwise when the flag is added. Returns whether the flag was already set.
    /// </summary>
    /// <remarks>The callback is not called if the flag is added together with others in one call.</remarks>
    public bool WhenResolved(T flag, Action? callback)
    {
        if (HasFlag(flag))
        {
            callback?.Invoke();
            return true;
        }

        OnResolved += HandleResolved;
        return false;

        void HandleResolved(object? sender, T resolvedFlag)
        {
            if (EqualityComparer<T>.Default.Equals(resolvedFlag, flag))
            {
                OnResolved -= HandleResolved;
                callback?.Invoke();
            }
        }
    }

    /// <returns>Whether the callback was called immediately.</returns>
    public bool WhenAllResolved(Action? callback)
    {
        if (IsAllResolved)
        {
            callback?.Invoke();
            return true;
        }

        OnAllResolved += HandleAllResolved;
        return false;

        void HandleAllResolved(object? sender, EventArgs e)
        {
            OnAllResolved -= HandleAllResolved;
            callback?.Invoke();
        }
    }

    public void Reset()
    {
        _state = _initialState;
        IsAllResolved = false;
    }

    private static uint ToNumber(T flag) => Convert.ToUInt32(flag, CultureInfo.InvariantCulture);

    /// <summary>Returns the state in which all flags are set. Throws if a flag is not a power of two.</summary>
    private static uint GetCompleteState()
    {
        if (Enum.GetUnderlyingType(typeof(T)) != typeof(uint))
        {
            throw new ArgumentException("Enum should be extended from uint.");
        }

        uint allFlags = 0;
        foreach (var value in Enum.GetValues<T>())
        {
            var flagNumber = ToNumber(value);
            if (flagNumber != 0 && !BitOperations.IsPow2(flagNumber))
            {
                throw new ArgumentException("Please use power of two values including zero on your Enum.");
            }

            allFlags |= flagNumber;
        }

        if (allFlags == 0)
        {
            throw new ArgumentException("Please provide an enum that has at least power of two integer value.");
        }

        return allFlags;
    }

    /// <param name="isSilent">Whether to raise no event. Set by the constructor, because there are no subscribers yet.</param>
    private void ResolveIfComplete(bool isSilent)
    {
        if (IsAllResolved || (_state & _completeState) != _completeState)
        {
            return;
        }

        IsAllResolved = true;
        if (!isSilent)
        {
            Logger.Debug("Resolving the state. Current={0} Max={1}", _state, _completeState);
            OnAllResolved?.Invoke(this, EventArgs.Empty);
        }
    }
}
