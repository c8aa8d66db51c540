/*
 * Holds a dialog's root controller, options and view, and forwards the steps of its life to the
 * view. The root controller and options must be set before Initialize, because derived classes
 * read them in InitializeView. Once Initialize has stored the view, localization, Open, Close and
 * Reset can reach it; with a null view they do nothing. The Pre and Post methods are empty hooks
 * for derived classes.
 */
namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Base class of all dialogs. A dialog is created when it is about to be shown.</summary>
public abstract class DialogBaseAbstract : IDialogBase
{
    public event EventHandler<IDialogResult>? OnResult;

    public IDialogView? View { get; private set; }

    public IDialogOptions? Options { get; private set; }

    public virtual string? TrackEventName => null;

    public virtual AnalyticsOptions TrackingOptions => AnalyticsOptions.Default;

    internal virtual string Name => GetType().Name;

    protected IDialogRootViewController RootViewController { get; private set; } = null!;

    public void SetRootViewController(IDialogRootViewController rootViewController) => RootViewController = rootViewController;

    public void SetOptions(IDialogOptions? options) => Options = options;

    public abstract IDialogView? InitializeView();

    public virtual void Initialize()
    {
        View = InitializeView();
        View?.SetRootViewController(RootViewController);
        // The view gets no options here; a dialog such as GDPRDialog passes them on after calling
        // base.Initialize.
        View?.Initialize();
    }

    public virtual void RegisterLocalization(ILocalization localization)
    {
        if (View != null)
        {
            localization.RegisterLocalizationView(View);
        }
    }

    public virtual void UnregisterLocalization(ILocalization localization)
    {
        if (View != null)
        {
            localization.UnregisterLocalizationView(View);
        }
    }

    public virtual void PreOpen()
    {
    }

    public virtual void Open() => View?.Show();

    public virtual void PostOpen()
    {
    }

    public virtual void PreClose()
    {
    }

    public virtual void Close() => View?.Dismiss();

    public virtual void PostClose()
    {
    }

    public virtual void Reset() => View?.Reset();

    /// <summary>
    /// Raises only the untyped event. The typed overload in DialogAbstract raises its own event
    /// first and then calls this.
    /// </summary>
    protected void DispatchResult(IDialogResult result) => OnResult?.Invoke(this, result);
}
