using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The base of notices about changes: their link and their texts.</summary>
public abstract class PolicyChangeNoticeViewControllerAbstract : NoticeViewControllerAbstract, IPolicyChangeNoticeViewController
{
    public event EventHandler? OnPolicyLinkRequested;

    public abstract string GetShownPersistencyKey();

    public abstract string GetShownTimestampPersistencyKey();

    public abstract DateTime? GetEffectivenessDateFrom();

    public abstract DateTime? GetEffectivenessDateTo();

    public abstract string GetPolicyUrl();

    public override string? GetLocalization<TKey>(TKey key) =>
        key is PolicyChangeDialogLocalizationKeys part ? GetLocalization(part) : null;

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

    protected virtual void OnPolicyLink()
    {
        logger.Debug("OnPolicyLinkRequested");
        OnPolicyLinkRequested?.Invoke(this, EventArgs.Empty);
    }
}
