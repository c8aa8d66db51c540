namespace Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.SortedEventSubscribers;

/// <summary>Subscribes to life-cycle events. Subscribers are notified in ascending order of <see cref="Order"/>.</summary>
public interface ISortedEventSubscriber
{
    event EventHandler? OnPause;

    event EventHandler? OnResume;

    event EventHandler? OnGainFocus;

    event EventHandler? OnLooseFocus;

    event EventHandler? OnQuit;

    int Order { get; }

    string Name { get; }
}

public class SortedEventSubscriber : ISortedEventSubscriber
{
    /// <param name="order">Subscribers with a lower number are notified first. Negative numbers are reserved for the framework.</param>
    /// <param name="name">The name of the subscriber in the log.</param>
    public SortedEventSubscriber(int order, string name)
    {
        if (order < 0 && this is not InternalEventSubscriber)
        {
            throw new ArgumentException("Below zero order reserved for frameworks.");
        }

        Order = order;
        Name = name;
    }

    public event EventHandler<PauseStateChangeEventArgs>? OnPauseStateChanged;

    public event EventHandler? OnPause;

    public event EventHandler? OnResume;

    public event EventHandler<FocusStateChangeEventArgs>? OnFocusStateChanged;

    public event EventHandler? OnGainFocus;

    public event EventHandler? OnLooseFocus;

    public event EventHandler? OnQuit;

    public event EventHandler<InternetAvailabilityChangeEventArgs>? OnInternetAvailabilityChange;

    public int Order { get; }

    public string Name { get; }

    internal void NotifyPause()
    {
        OnPause?.Invoke(this, EventArgs.Empty);
        OnPauseStateChanged?.Invoke(this, new PauseStateChangeEventArgs(true));
    }

    internal void NotifyResume()
    {
        OnResume?.Invoke(this, EventArgs.Empty);
        OnPauseStateChanged?.Invoke(this, new PauseStateChangeEventArgs(false));
    }

    internal void NotifyGainFocus()
    {
        OnGainFocus?.Invoke(this, EventArgs.Empty);
        OnFocusStateChanged?.Invoke(this, new FocusStateChangeEventArgs(true));
    }

    internal void NotifyLooseFocus()
    {
        OnLooseFocus?.Invoke(this, EventArgs.Empty);
        OnFocusStateChanged?.Invoke(this, new FocusStateChangeEventArgs(false));
    }

    internal void NotifyQuit() => OnQuit?.Invoke(this, EventArgs.Empty);

    internal void NotifyInternetAvailabilityChange(bool isOnline) =>
        OnInternetAvailabilityChange?.Invoke(this, new InternetAvailabilityChangeEventArgs(isOnline));
}

/// <summary>
/// A life-cycle subscriber that belongs to the framework. Unlike the game's subscribers, it can have a negative order number.
/// </summary>
public class InternalEventSubscriber(int order, string name) : SortedEventSubscriber(order, name);
