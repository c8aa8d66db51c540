/*
 * Shows the notice as a dialog in the queue of a dialog manager, and supplies its period,
 * persistence keys and texts. SetDialogManager has to be called before Show or Close, which both
 * use the manager without checking it.
 */
using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Notifies the player of changed terms of service.</summary>
public class TOSNoticeViewController : PolicyChangeNoticeViewControllerAbstract, IInternalNoticeViewAdapter
{
    private IDialogManager? _dialogManager;

    public virtual void SetDialogManager(IDialogManager dialogManager) => _dialogManager = dialogManager;

    public override void Show(IComplianceService service)
    {
        logger.Debug("Showing Policy Change Notification Popup");
        // The inherited methods serve as the dialog's callbacks. They turn its link, show and
        // dismiss signals into the events of this notice.
        _dialogManager!.EnqueuePolicyChangeDialog(this, OnPolicyLink, OnShow, OnDismiss);
    }

    public override void Close(IComplianceService service)
    {
        logger.Debug("Closing Policy Change Notification Popup");
        // Dismiss is not told which dialog to close, so it is called only while this notice is on
        // screen.
        if (IsShowing)
        {
            _dialogManager!.Dismiss();
            // Cleared directly, so that a second Close does nothing even if OnDismiss has not been
            // called.
            IsShowing = false;
        }
    }

    public override string GetShownPersistencyKey() => ComplianceServiceConsts.PersistencyTOSChangeShown;

    public override string GetShownTimestampPersistencyKey() => ComplianceServiceConsts.PersistencyTOSChangeClosedTimestampUtc;

    /// <summary>
    /// Given in UTC, like the clock that NoticeAdapter compares it with.
    /// </summary>
    public override DateTime? GetEffectivenessDateFrom() => new DateTime(2024, 1, 10, 0, 0, 0, DateTimeKind.Utc);

    public override DateTime? GetEffectivenessDateTo() => new DateTime(2024, 2, 27, 23, 59, 59, DateTimeKind.Utc);

    public override string GetPolicyUrl() => ComplianceServiceConsts.Urls.H4PrivacyPolicy;

    /// <summary>
    /// Replaces the texts of the base class instead of extending them. The body is joined from two
    /// separately localized paragraphs.
    /// </summary>
    public override string? GetLocalization(PolicyChangeDialogLocalizationKeys key) => key switch
    {
        PolicyChangeDialogLocalizationKeys.Header => Localization.GetDefault("ToSPolicyChange_H4_Header"),
        PolicyChangeDialogLocalizationKeys.Subheader => "",
        PolicyChangeDialogLocalizationKeys.Body =>
            $"{Localization.GetDefault("ToSPolicyChange_H4_Body1")}<br><br>{Localization.GetDefault("ToSPolicyChange_H4_Body2")}",
        PolicyChangeDialogLocalizationKeys.LinkText => Localization.GetDefault("ToSPolicyChange_H4_LinkText"),
        _ => LogUnhandledKey(key),
    };
}
