using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Base class of notices about changed terms or policies. Provides their texts and their link.</summary>
public abstract class PolicyChangeNoticeViewControllerAbstract : NoticeViewControllerAbstract, IPolicyChangeNoticeViewController
{
    public event EventHandler? OnPolicyLinkRequested;

    public abstract string GetShownPersistencyKey();

    public abstract string GetShownTimestampPersistencyKey();

    public abstract DateTime? GetEffectivenessDateFrom();

    public abstract DateTime? GetEffectivenessDateTo();

    public abstract string GetPolicyUrl();

    public override string? GetLocalization<TKey>(TKey key) =>
        key is PolicyChangeDialogLocalizationKeys dialogKey ? GetLocalization(dialogKey) : null;

    /// <summary>Returns the text of one element of the notice, or null if the notice does not have this element.</summary>
    public virtual string? GetLocalization(PolicyChangeDialogLocalizationKeys key) => key switch
    {
        PolicyChangeDialogLocalizationKeys.Header => Localization.GetDefault("PolicyChange_H4_Header"),
        PolicyChangeDialogLocalizationKeys.Subheader => Localization.GetDefault("PolicyChange_H4_SubHeader"),
        PolicyChangeDialogLocalizationKeys.Body => Localization.GetDefault("PolicyChange_H4_Body"),
        PolicyChangeDialogLocalizationKeys.LinkText => Localization.GetDefault("PolicyChange_H4_LinkText"),
        _ => LogUnhandledKey(key),
    };

    protected string? LogUnhandledKey(PolicyChangeDialogLocalizationKeys key)
    {
        logger.Error("Unhandled PolicyChangeLocalizationKey: {0}", key);
        return null;
    }

    protected virtual void OnPolicyLink()
    {
        logger.Debug("OnPolicyLinkRequested");
        OnPolicyLinkRequested?.Invoke(this, EventArgs.Empty);
    }
}
