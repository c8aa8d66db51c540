/*
 * Gives notices their logger, localization and display state, while derived classes supply the
 * actual Show and Close. These classes have to call OnShow and OnDismiss when the notice appears
 * and disappears. Initialize has to run before any text is looked up, because Localization is null
 * until then.
 */
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Base class of notices. Tracks whether the notice is on screen, and raises its events.</summary>
public abstract class NoticeViewControllerAbstract : INoticeViewController
{
    /// <summary>
    /// GetType returns the concrete class even in this constructor, so log entries carry the name
    /// of the derived notice.
    /// </summary>
    protected NoticeViewControllerAbstract() => logger = Logger.Factory.Create(GetType());

    public event EventHandler? OnDismissed;

    public event EventHandler? OnShown;

    public bool IsShowing { get; protected set; }

    protected Logger logger { get; }

    protected ILocalization Localization { get; private set; } = null!;

    public virtual void Initialize(ILocalization localization)
    {
        Localization = localization;
        logger.Debug("Initializes the Policy Change Notification Popup: '{0}'", GetType().Name);
    }

    public abstract void Show(IComplianceService service);

    public abstract void Close(IComplianceService service);

    public abstract string? GetLocalization<TKey>(TKey key)
        where TKey : struct, Enum;

    protected virtual void OnShow()
    {
        logger.Debug("OnShown");
        // Set before the event is raised, so that handlers already see the new state.
        IsShowing = true;
        OnShown?.Invoke(this, EventArgs.Empty);
    }

    protected virtual void OnDismiss()
    {
        logger.Debug("OnDismissed");
        IsShowing = false;
        OnDismissed?.Invoke(this, EventArgs.Empty);
    }
}
