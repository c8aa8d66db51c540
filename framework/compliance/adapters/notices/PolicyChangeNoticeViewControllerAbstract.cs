using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The base of notices about changes: their state, their events and their texts.</summary>
public abstract class PolicyChangeNoticeViewControllerAbstract : IPolicyChangeNoticeViewController
{
    protected PolicyChangeNoticeViewControllerAbstract() => logger = Logger.Factory.Create(GetType());

    public event EventHandler? OnDismissed;

    public event EventHandler? OnShown;

    public event EventHandler? OnPolicyLinkRequested;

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

    public abstract string GetShownPersistencyKey();

    public abstract string GetShownTimestampPersistencyKey();

    public abstract DateTime? GetEffectivenessDateFrom();

    public abstract DateTime? GetEffectivenessDateTo();

    public abstract string GetPolicyUrl();

    /// <summary>One part of the notice; null for one that it does not have.</summary>
    public virtual string? GetLocalization(PolicyChangeDialogLocalizationKeys key) => key switch
    {
        PolicyChangeDialogLocalizationKeys.Header => Localization.GetDefault("PolicyChange_H4_Header"),
        PolicyChangeDialogLocalizationKeys.Subheader => Localization.GetDefault("PolicyChange_H4_SubHeader"),
        PolicyChangeDialogLocalizationKeys.Body => Localization.GetDefault("PolicyChange_H4_Body"),
        PolicyChangeDialogLocalizationKeys.LinkText => Localization.GetDefault("PolicyChange_H4_LinkText"),
        _ => Refuse(key),
    };

    protected string? Refuse(PolicyChangeDialogLocalizationKeys key)
    {
        logger.Error("Unhandled PolicyChangeLocalizationKey: {0}", key);
        return null;
    }

    protected virtual void OnShow()
    {
        logger.Debug("OnShown");
        IsShowing = true;
        OnShown?.Invoke(this, EventArgs.Empty);
    }

    protected virtual void OnDismiss()
    {
        logger.Debug("OnDismissed");
        IsShowing = false;
        OnDismissed?.Invoke(this, EventArgs.Empty);
    }

    protected virtual void OnPolicyLink()
    {
        logger.Debug("OnPolicyLinkRequested");
        OnPolicyLinkRequested?.Invoke(this, EventArgs.Empty);
    }
}
