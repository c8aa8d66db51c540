namespace Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.SortedEventSubscribers;

/// <summary>A listener to the application's life that is told in the order of its number.</summary>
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
    /// <param name="order">Lower numbers hear first; those below zero belong to the framework.</param>
    /// <param name="name">For the log.</param>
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

/// <summary>A subscriber of the framework itself; it may come before all others.</summary>
public class InternalEventSubscriber(int order, string name) : SortedEventSubscriber(order, name);
