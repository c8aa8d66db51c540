/*
 * Passes platform life-cycle signals from one adapter to two kinds of listeners: handlers of the
 * public static events, and registered SortedEventSubscriber objects, which are called in
 * ascending Order. Initialize creates the adapter and gives it one private handler per signal.
 * Each handler raises the events through SafeInvoker and calls SortAndNotifyEvents, and the order
 * of these calls decides which listeners come first. After Dispose or Reset, Initialize must be
 * called again before signals arrive, and sorted subscribers must be registered again.
 */
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.Adapter;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.SortedEventSubscribers;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;

/// <summary>
/// Raises events when the program pauses, resumes, gains or loses focus or quits, and when its internet connection changes.
/// </summary>
/// <remarks>
/// Each <see cref="SortedEventSubscriber"/> is notified after the events when the program pauses, quits or its connection changes, and
/// before the events in all other cases.
/// </remarks>
public static class AppLifeCycleManager
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(AppLifeCycleManager));
    private static readonly List<SortedEventSubscriber> SortedEventSubscribers = [];
    /// <summary>
    /// Null means disconnected: Initialize then creates an adapter, Dispose has none to release,
    /// and EnqueueLateUpdateCallback rejects the callback.
    /// </summary>
    private static IAppLifeCycleAdapter? _adapter;

    static AppLifeCycleManager()
    {
        StaticState.OnReset(Reset);

        // Another thread may use this class first, but cannot connect to the platform.
        if (MainThread.IsCurrent)
        {
            // This runs at most once, because a static constructor does not run again after
            // Dispose or Reset. Later connections need an explicit call.
            Initialize();
        }
    }

    /// <summary>
    /// Follows OnPause with IsPaused set to true, and OnResume with false. The sender is null, as
    /// for the other events of this class.
    /// </summary>
    public static event EventHandler<PauseStateChangeEventArgs>? OnPauseStateChanged;

    public static event EventHandler? OnPause;

    public static event EventHandler? OnResume;

    public static event EventHandler<FocusStateChangeEventArgs>? OnFocusStateChanged;

    public static event EventHandler? OnGainFocus;

    public static event EventHandler? OnLooseFocus;

    public static event EventHandler? OnQuit;

    public static event EventHandler<InternetAvailabilityChangeEventArgs>? OnInternetAvailabilityChange;

    /// <summary>Connects to the platform. This happens automatically if the class is first used on the main thread.</summary>
    public static void Initialize()
    {
        // A repeated call keeps the existing adapter, so callers such as SceneAttachment need not
        // check first.
        if (_adapter != null)
        {
            return;
        }

        _adapter = AppLifeCycleAdapterFactory.Create();
        _adapter.SetOnPauseHandler(HandlePauseEvents);
        _adapter.SetOnResumeHandler(HandleResumeEvents);
        _adapter.SetOnGainFocusHandler(HandleGainFocusEvents);
        _adapter.SetOnLooseFocusHandler(HandleLooseFocusEvents);
        _adapter.SetOnQuitHandler(HandleOnQuitEvents);
        _adapter.SetOnInternetAvailabilityHandler(HandOnInternetAvailabilityEvents);
    }

    /// <summary>
    /// Disconnects from the platform and removes all subscribers that were added with <see cref="RegisterSortedEventSubscriber"/>.
    /// </summary>
    public static void Dispose()
    {
        if (_adapter != null)
        {
            _adapter.SetOnPauseHandler(null);
            _adapter.SetOnResumeHandler(null);
            _adapter.SetOnGainFocusHandler(null);
            _adapter.SetOnLooseFocusHandler(null);
            _adapter.SetOnQuitHandler(null);
            _adapter.SetOnInternetAvailabilityHandler(null);
            _adapter.Dispose();
            _adapter = null;
        }

        // Also runs if there is no adapter. The public events keep their handlers here, unlike in
        // Reset, so those handlers are called again after a new Initialize.
        SortedEventSubscribers.Clear();
    }

    public static void RegisterSortedEventSubscriber(SortedEventSubscriber subscriber)
    {
        Logger.Debug("Registering a new sorted event subscriber: " + subscriber.Name);
        // SortedEventSubscriber defines no equality of its own, so objects are compared by
        // reference: two with the same order and name are both added, but the same object is added
        // once.
        if (!SortedEventSubscribers.Contains(subscriber))
        {
            SortedEventSubscribers.Add(subscriber);
        }
    }

    public static void UnregisterSortedEventSubscriber(SortedEventSubscriber subscriber)
    {
        Logger.Debug("Unregistering sorted event subscriber: " + subscriber.Name);
        SortedEventSubscribers.Remove(subscriber);
    }

    /// <summary>Runs a callback once, after all updates of the current frame.</summary>
    public static void EnqueueLateUpdateCallback(Action callback)
    {
        if (_adapter == null)
        {
            // The callback is dropped, not stored for a later connection.
            Logger.Error("Please use Initialize() method after Dispose() before calling this.");
            return;
        }

        Logger.Debug("Enqueueing late-update callback");
        _adapter.EnqueueLateUpdateCallback(callback);
    }

    private static void HandlePauseEvents()
    {
        Logger.Debug("Pause Events received. Broadcasting...");
        SafeInvoker.Raise(OnPause, sender: null);
        SafeInvoker.Raise(OnPauseStateChanged, sender: null, new PauseStateChangeEventArgs(true));
        // Subscribers run in ascending order here too, not in reverse. With orders -10 and 0,
        // pausing calls OnPause, OnPauseStateChanged, -10, 0, and resuming calls -10, 0, OnResume,
        // OnPauseStateChanged.
        SortAndNotifyEvents(static subscriber => subscriber.NotifyPause());
    }

    private static void HandleResumeEvents()
    {
        Logger.Debug("Resume Events received. Broadcasting...");
        SortAndNotifyEvents(static subscriber => subscriber.NotifyResume());
        SafeInvoker.Raise(OnResume, sender: null);
        SafeInvoker.Raise(OnPauseStateChanged, sender: null, new PauseStateChangeEventArgs(false));
    }

    private static void HandleGainFocusEvents()
    {
        Logger.Debug("Resume Gain Focus received. Broadcasting...");
        SortAndNotifyEvents(static subscriber => subscriber.NotifyGainFocus());
        SafeInvoker.Raise(OnGainFocus, sender: null);
        SafeInvoker.Raise(OnFocusStateChanged, sender: null, new FocusStateChangeEventArgs(true));
    }

    private static void HandleLooseFocusEvents()
    {
        Logger.Debug("Resume Loose Focus received. Broadcasting...");
        // Unlike pausing, losing focus reaches the subscribers first, so they have already reacted
        // when OnLooseFocus is raised.
        SortAndNotifyEvents(static subscriber => subscriber.NotifyLooseFocus());
        SafeInvoker.Raise(OnLooseFocus, sender: null);
        SafeInvoker.Raise(OnFocusStateChanged, sender: null, new FocusStateChangeEventArgs(false));
    }

    private static void HandleOnQuitEvents()
    {
        Logger.Debug("Quit Events received. Broadcasting...");
        SafeInvoker.Raise(OnQuit, sender: null);
        SortAndNotifyEvents(static subscriber => subscriber.NotifyQuit());
    }

    /// <summary>
    /// The value is not compared with the previous one, so each call from the adapter raises the
    /// event, even if isOnline has not changed.
    /// </summary>
    private static void HandOnInternetAvailabilityEvents(bool isOnline)
    {
        Logger.Debug("Internet Availability Events received. Broadcasting...");
        SafeInvoker.Raise(OnInternetAvailabilityChange, sender: null, new InternetAvailabilityChangeEventArgs(isOnline));
        SortAndNotifyEvents(subscriber => subscriber.NotifyInternetAvailabilityChange(isOnline));
    }

    private static void SortAndNotifyEvents(Action<SortedEventSubscriber> notify)
    {
        // OrderBy is stable, so equal orders keep their registration order: 5, -10, 5 runs as -10,
        // first 5, second 5. ToArray makes a copy, so subscribers can be registered or
        // unregistered during the loop, which takes effect at the next signal.
        foreach (var subscriber in SortedEventSubscribers.OrderBy(static item => item.Order).ToArray())
        {
            // Exceptions are caught per subscriber so that the others are still notified. The
            // failing subscriber's own remaining handlers are skipped: if its OnPause throws, its
            // OnPauseStateChanged is not raised.
            try
            {
                notify(subscriber);
            }
            catch (Exception e)
            {
                Logger.Error("Callback throws an exception during the execution", e);
            }
        }
    }

    // The scene component does not survive a reset, so the next use must connect again.
    private static void Reset()
    {
        _adapter = null;
        SortedEventSubscribers.Clear();
        OnPauseStateChanged = null;
        OnPause = null;
        OnResume = null;
        OnGainFocus = null;
        OnLooseFocus = null;
        OnQuit = null;
        OnFocusStateChanged = null;
        OnInternetAvailabilityChange = null;
    }
}
