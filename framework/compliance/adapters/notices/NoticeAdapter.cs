/*
 * Decides whether a notice may be shown, connects its events to the browser and to persistence,
 * and remembers when the player closed it. EnqueuePolicyChangeNoticeDialog asks CanShowDialog
 * first, then prepares and shows the notice, and its dismissal handler stores the data that blocks
 * the next attempt. Shutdown notices only get their link handled here, through
 * OpenLinkWhenRequested. Both kinds of event handlers remove themselves when the notice is
 * dismissed.
 */
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Shows each notice of the game once, during its period. Never delays startup.</summary>
public sealed class NoticeAdapter(ILocalization localization) : InteractiveComplianceAdapterAbstract, INoticeAdapter
{
    /// <summary>
    /// Null until ShouldInteractOnBoot first needs the setting. The value is then kept for the
    /// lifetime of the adapter, so later changes of the context have no effect.
    /// </summary>
    private bool? _isPopupDisabled;

    /// <summary>
    /// Read anew on each access. The period check and the stored closing time both use this clock,
    /// so a debug time affects them alike.
    /// </summary>
    private long CurrentTimestamp => ComplianceDebugUtils.GetDebuggableDateTimeUtc(logger).ToEpochSeconds();

    public override void Initialize(Action<bool>? onComplete)
    {
        DoCompleteInitialization(isSuccess: true, onComplete);
        ResolveIfNoInteractionNeeded();
    }

    public override bool ShouldInteractOnBoot()
    {
        if (SunsetActivation.State == SunsetState.None)
        {
            return false;
        }

        // A missing value, or one that is not a Boolean, counts as false and leaves the popup
        // enabled. For example, the string "true" does not disable it.
        _isPopupDisabled ??= Services.Context!.GetData(
            ComplianceServiceConsts.Context.Name, ComplianceServiceConsts.Context.KeySunsetDisablePopupOnBoot) is true;
        return !_isPopupDisabled.Value;
    }

    /// <summary>Calls back immediately without showing a dialog, because the game has no shutdown notice yet.</summary>
    public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss)
    {
        onDismiss?.Invoke();
        DoResolve();
    }

    /// <summary>
    /// Checks for null, then for an earlier dismissal, then for the period. The last two checks
    /// depend on optional interfaces: a notice that is not persistent can be shown repeatedly, and
    /// one without a date range has no time limit.
    /// </summary>
    public bool CanShowDialog(INoticeViewController? viewController)
    {
        if (viewController == null)
        {
            logger.Error("Notice Popup should not be a NULL object.");
            return false;
        }

        if (viewController is INoticeViewControllerPersistent persistent
            && Services.Persistency.GetBool(persistent.GetShownPersistencyKey(), false))
        {
            logger.Debug("Notice Popup is already shown. No need to be shown again.");
            return false;
        }

        return viewController is not INoticeViewControllerDateRanged ranged || IsWithinPeriod(ranged, viewController.GetType().Name);
    }

    public void EnqueuePolicyChangeNoticeDialog(IDialogManager dialogManager, IPolicyChangeNoticeViewController viewController)
    {
        // The caller is not told that the notice was skipped. CanShowDialog only logs the reason.
        if (!CanShowDialog(viewController))
        {
            return;
        }

        var noticeName = viewController.GetType().Name;
        logger.Debug("Showing the '{0}' Notice Popup...", noticeName);
        (viewController as IInternalNoticeViewAdapter)?.SetDialogManager(dialogManager);
        // The dialog manager, the handlers and the localization all have to be in place before
        // Show, which may use them or raise the events.
        viewController.OnPolicyLinkRequested += HandleLinkRequested;
        viewController.OnShown += HandleShown;
        viewController.OnDismissed += HandleDismissed;
        viewController.Initialize(localization);
        viewController.Show(Services.Parent!);

        void HandleLinkRequested(object? sender, EventArgs args)
        {
            logger.Debug("Policy Change Notice Popup Link requested: " + viewController.GetPolicyUrl());
            PlatformLayer.OpenURL(viewController.GetPolicyUrl());
        }

        void HandleShown(object? sender, EventArgs args) => logger.Debug($"Notice Popup shown: '{noticeName}'");

        void HandleDismissed(object? sender, EventArgs args)
        {
            logger.Debug("Policy Change Notice Popup has been dismissed: True");
            logger.Debug("Notice Popup '{0}' dismissed. Persistent: True", noticeName);
            // Without this, showing the same controller again would run each handler twice.
            viewController.OnShown -= HandleShown;
            viewController.OnPolicyLinkRequested -= HandleLinkRequested;
            viewController.OnDismissed -= HandleDismissed;
            // The timestamp is set without a flush, and the flush of the next line then saves both
            // values together. They are stored on dismissal rather than on display, so a notice
            // that the player never closed can appear again.
            Services.Persistency.SetLong(viewController.GetShownTimestampPersistencyKey(), CurrentTimestamp, flush: false);
            Services.Persistency.SetBool(viewController.GetShownPersistencyKey(), true, flush: true);
        }
    }

    /// <summary>
    /// Opens the web page of a shutdown notice each time the player taps the notice's link. Stops when the notice is dismissed.
    /// </summary>
    public void OpenLinkWhenRequested(ISunsetNoticeViewController viewController)
    {
        // Has to be called before the notice is dismissed, because only the dismissal removes the
        // handlers. This method neither shows the notice nor stores anything.
        viewController.OnLearnMoreLinkRequested += HandleLinkRequested;
        viewController.OnDismissed += HandleDismissed;

        void HandleLinkRequested(object? sender, EventArgs args)
        {
            logger.Debug("Sunset Notice Popup Link requested: " + viewController.GetLearnMoreLink());
            PlatformLayer.OpenURL(viewController.GetLearnMoreLink());
        }

        void HandleDismissed(object? sender, EventArgs args)
        {
            logger.Debug("Sunset Notice Popup has been dismissed: True");
            viewController.OnLearnMoreLinkRequested -= HandleLinkRequested;
            viewController.OnDismissed -= HandleDismissed;
        }
    }

    /// <summary>Returns the time at which the player closed the notice, in seconds since 1970, or 0 if they have not closed it.</summary>
    public long GetDismissalTime(INoticeViewControllerPersistent notice) =>
        Services.Persistency.GetLong(notice.GetShownTimestampPersistencyKey(), 0);

    /// <summary>Allows the notice to be shown again.</summary>
    public void Reset(INoticeViewControllerPersistent notice)
    {
        // The first key blocks the notice and the second one holds its dismissal time. Both have
        // to go, or GetDismissalTime would still report the old dismissal.
        Services.Persistency.Remove(notice.GetShownPersistencyKey());
        Services.Persistency.Remove(notice.GetShownTimestampPersistencyKey());
        Services.Persistency.PersistData();
    }

    /// <summary>
    /// Both ends belong to the period. With a start of 100 and an end of 200, the times 100 and 200
    /// pass, while 99 and 201 do not. If start and end are both 200, the period is rejected as
    /// invalid.
    /// </summary>
    private bool IsWithinPeriod(INoticeViewControllerDateRanged notice, string noticeName)
    {
        var startTimestamp = notice.GetEffectivenessDateFrom()?.ToEpochSeconds();
        var endTimestamp = notice.GetEffectivenessDateTo()?.ToEpochSeconds();
        var currentTimestamp = CurrentTimestamp;

        // If one of the dates is missing, the period is open on that side, because comparisons with null are always false.
        if (startTimestamp >= endTimestamp)
        {
            logger.Error($"Dates are invalid for Notice: '{noticeName}'. Begin date cannot be equal or greater than the End date.");
            return false;
        }

        if (startTimestamp > currentTimestamp)
        {
            logger.Debug($"Notice: '{noticeName}' is not yet reached to begin date. No need to be shown.");
            return false;
        }

        if (endTimestamp < currentTimestamp)
        {
            logger.Debug($"Notice: '{noticeName}' reached its end of life. No need to be shown.");
            return false;
        }

        return true;
    }
}
