/*
 * Connects the framework to the ad engine's rewarded ads: requests go out by slot name, and engine
 * events come back through handlers that translate the engine's arguments into the framework's own
 * types. SubscribeRewardedAdEvents must run before the handlers can be reached. Most events
 * identify their ad through the sender, but the two credit validation events have no sender and
 * name the slot in their arguments. When an ad is dismissed or fails, it is destroyed first and
 * announced second. Notify works separately from this cycle and reports to the engine how the
 * offer of an ad was presented. In Phase 2 of the sunset, precache and show raise failure events,
 * while Notify does nothing.
 */
using Nexo;
using Quenza.Ads;
using Vrelworks.Framework.Services.Compliance;
using EngineArgs = Quenza.Ads.RewardedAdEventArgs;

namespace Vrelworks.Framework.Services.Advertising;

/// <content>Rewarded videos.</content>
internal sealed partial class QADEInternal
{
    /// <summary>
    /// Raised from the engine's credit validation, separately from the dismissal.
    /// OnRewardedAdDismissed carries its own DidReceiveCredit value, so a listener to both can hear
    /// about the same credit twice.
    /// </summary>
    public event EventHandler<RewardedAdCreditSuccessEventArgs>? OnCreditValidationSuccess;

    public event EventHandler<RewardedAdCreditFailureEventArgs>? OnCreditValidationFailure;

    /// <summary>
    /// The plain name RewardedAdEventArgs means the framework's type, which listeners receive. The
    /// engine's type of the same name is written as EngineArgs throughout, and CreateEventArgs
    /// converts one into the other.
    /// </summary>
    public event EventHandler<RewardedAdEventArgs>? OnRewardedAdLoaded;

    public event EventHandler<RewardedAdEventArgs>? OnRewardedAdDismissed;

    public event EventHandler<RewardedAdEventArgs>? OnRewardedAdDisplayed;

    public event EventHandler<RewardedAdFailedToDisplayEventArgs>? OnRewardedAdFailedToDisplay;

    public event EventHandler<RewardedAdFailedToLoadEventArgs>? OnRewardedAdFailedToLoad;

    public event EventHandler<RewardedAdEventArgs>? OnRewardedAdClicked;

    public event EventHandler<RewardedAdFailedMemoryThresholdEventArgs>? OnRewardedAdFailedMemoryThreshold;

    /// <summary>
    /// Every listener added here has its counterpart in UnsubscribeRewardedAdEvents, and the two
    /// lists must be changed together.
    /// </summary>
    public void SubscribeRewardedAdEvents()
    {
        var adEngine = GetActiveAdEngineOrLog("Cannot subscribe Rewarded Ad Events due to Sunset");
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Subscribing Rewarded Ad Events.");
        adEngine.OnCreditValidationSuccess.AddListener(HandleCreditValidationSuccess);
        adEngine.OnCreditValidationFailure.AddListener(HandleCreditValidationFailure);
        adEngine.OnRewardedAdLoaded.AddListener(HandleRewardedAdLoaded);
        // The engine event and the framework event differ in name here: the variant with a result
        // feeds OnRewardedAdDismissed, whose arguments include DidReceiveCredit.
        adEngine.OnRewardedAdDismissedWithResult.AddListener(HandleRewardedAdDismissed);
        adEngine.OnRewardedAdDisplayed.AddListener(HandleRewardedAdDisplayed);
        adEngine.OnRewardedAdFailedToDisplay.AddListener(HandleRewardedAdFailedToDisplay);
        adEngine.OnRewardedAdFailedToLoad.AddListener(HandleRewardedAdFailedToLoad);
        adEngine.OnRewardedAdClicked.AddListener(HandleRewardedAdClicked);
        adEngine.OnRewardedAdFailedMemoryThreshold.AddListener(HandleRewardedAdFailedMemoryThreshold);
    }

    public void UnsubscribeRewardedAdEvents()
    {
        var adEngine = ActiveAdEngine;
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Unsubscribing Rewarded Ad Events.");
        adEngine.OnCreditValidationSuccess.RemoveListener(HandleCreditValidationSuccess);
        adEngine.OnCreditValidationFailure.RemoveListener(HandleCreditValidationFailure);
        adEngine.OnRewardedAdLoaded.RemoveListener(HandleRewardedAdLoaded);
        adEngine.OnRewardedAdDismissedWithResult.RemoveListener(HandleRewardedAdDismissed);
        adEngine.OnRewardedAdDisplayed.RemoveListener(HandleRewardedAdDisplayed);
        adEngine.OnRewardedAdFailedToDisplay.RemoveListener(HandleRewardedAdFailedToDisplay);
        adEngine.OnRewardedAdFailedToLoad.RemoveListener(HandleRewardedAdFailedToLoad);
        adEngine.OnRewardedAdClicked.RemoveListener(HandleRewardedAdClicked);
        adEngine.OnRewardedAdFailedMemoryThreshold.RemoveListener(HandleRewardedAdFailedMemoryThreshold);
    }

    /// <summary>
    /// In Phase 2 the failure event is raised before this method returns, with a null slot name, so
    /// listeners cannot tell from it which slot was refused. Otherwise the result arrives through
    /// HandleRewardedAdLoaded or HandleRewardedAdFailedToLoad.
    /// </summary>
    public void PrecacheRewardedAd(string adSlot)
    {
        if (SunsetActivation.IsPhase2)
        {
            OnRewardedAdFailedToLoad?.Invoke(this, new RewardedAdFailedToLoadEventArgs(slotName: null));
            return;
        }

        _logger.Debug("Precaching Rewarded Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log("Precache Rewarded Ad");
        ActiveAdEngine?.PrecacheRewardedAd(adSlot);
    }

    public void ShowRewardedAd(string adSlot, string? surfaceName)
    {
        if (SunsetActivation.IsPhase2)
        {
            // Only the surface name is passed on. No ad is destroyed and no failed display is
            // tracked, because this path bypasses HandleRewardedAdFailedToDisplay.
            OnRewardedAdFailedToDisplay?.Invoke(this, new RewardedAdFailedToDisplayEventArgs(surfaceName));
            return;
        }

        _logger.Debug("Showing Rewarded Ad of '{0}' AdSlot.", adSlot);
        // Records whether an ad was ready at the moment of the request. The value does not decide
        // anything; the engine receives the request either way.
        BreadcrumbRecorder.Log($"Show Rewarded Ad, Available: {IsRewardedAdAvailable(adSlot)}");
        ActiveAdEngine?.ShowRewardedAd(adSlot, surfaceName);
    }

    public void DestroyRewardedAd(string adSlot)
    {
        // The engine is read once into a local, so the null check and the call below concern the
        // same instance. Without an engine, neither the log nor the breadcrumb is written.
        var adEngine = ActiveAdEngine;
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Destroying Rewarded Ad of '{0}' AdSlot.", adSlot);
        BreadcrumbRecorder.Log("Destroy Rewarded Ad");
        adEngine.DestroyRewardedAd(adSlot);
    }

    public bool RewardedAdExists(string adSlot) => ActiveAdEngine?.IsRewardedAdExists(adSlot) == true;

    /// <summary>
    /// Comparing with true turns both a missing engine and a missing ad into false.
    /// </summary>
    public bool IsRewardedAdAvailable(string adSlot) => ActiveAdEngine?.GetRewardedAd(adSlot)?.Available == true;

    /// <summary>
    /// Null when there is no active engine or the slot has no branded icon, so callers need a
    /// fallback image or none at all.
    /// </summary>
    public string? GetRewardedAdOfferImageUrl(string adSlot) => ActiveAdEngine?.GetRewardedAdBrandedHudIcon(adSlot)?.url;

    /// <summary>
    /// Splits a combination of flags into one engine call per flag and sums them up in a single
    /// breadcrumb. With DidPrompt and DidSurface set and the surface "shop", the engine gets two
    /// calls and the breadcrumb lists "DidPrompt: shop" and "DidSurface: shop". In Phase 2 it
    /// returns silently, since there is no failure event for these reports.
    /// </summary>
    public void Notify(string adSlot, RewardedAdNotificationType flags, string? surfaceName)
    {
        if (SunsetActivation.IsPhase2)
        {
            return;
        }

        var reportedSteps = new List<string>();
        // Walks the declared members in the order of their numeric values, so that order, and not
        // the order in which the caller combined the flags, decides the sequence of engine calls.
        foreach (var flag in Enum.GetValues<RewardedAdNotificationType>())
        {
            if (flags.HasFlag(flag))
            {
                _logger.Debug("Notifying Rewarded Ad of '{0}' AdSlot with Flag={1}, SurfaceName={2}.", adSlot, flag, surfaceName);
                NotifyEngine(adSlot, flag, surfaceName);
                reportedSteps.Add($"{flag}: {surfaceName}");
            }
        }

        // If no flag matched, nothing was reported and no empty breadcrumb is left behind.
        if (reportedSteps.Count > 0)
        {
            BreadcrumbRecorder.Log($"Rewarded Ad Surface Reporting: {string.Join(", ", reportedSteps)}");
        }
    }

    /// <summary>
    /// The cast yields null for a missing sender or one of another type. DestroyFinishedRewardedAd
    /// then does nothing, and the event is still raised with a null slot.
    /// </summary>
    private static string? GetRewardedSlot(object? sender) => (sender as RewardedAd)?.SlotName;

    /// <summary>
    /// Expects a single flag, as Notify passes it; a combination would match no case. There is no
    /// default branch, so a new member of the enum would be logged by Notify but would not reach
    /// the engine until it gets a case here.
    /// </summary>
    private void NotifyEngine(string adSlot, RewardedAdNotificationType notification, string? surfaceName)
    {
        switch (notification)
        {
            case RewardedAdNotificationType.DidPrompt:
                ActiveAdEngine?.DidPromptRewardedAd(adSlot, surfaceName);
                break;
            case RewardedAdNotificationType.DidPromptAccept:
                ActiveAdEngine?.DidPromptAcceptRewardedAd(adSlot, surfaceName);
                break;
            case RewardedAdNotificationType.DidSurface:
                ActiveAdEngine?.DidSurfaceRewardedAd(adSlot, surfaceName);
                break;
            case RewardedAdNotificationType.DidSurfaceClick:
                ActiveAdEngine?.DidSurfaceClickRewardedAd(adSlot, surfaceName);
                break;
            case RewardedAdNotificationType.DidNotOfferAd:
                // This call takes no surface name, although Notify still writes the name to the
                // log and the breadcrumb.
                ActiveAdEngine?.DidNotOfferAdRewardedAd(adSlot);
                break;
        }
    }

    /// <summary>
    /// Destroys an ad that has ended. Must be called before listeners are notified, so that they can load the next ad into the slot.
    /// </summary>
    private void DestroyFinishedRewardedAd(string? slot)
    {
        // The slot name is the only handle for destroying the ad, so an unknown slot leaves the ad
        // untouched.
        if (slot != null)
        {
            _logger.Debug("Destroying the Rewarded ad because end of lifecycle.");
            DestroyRewardedAd(slot);
        }
    }

    /// <summary>
    /// Formats the fields shared by the log texts of several handlers. A null value leaves its
    /// place empty, as in "SlotName=, SurfaceName=shop".
    /// </summary>
    private static string FormatDetails(string? slot, EngineArgs args) =>
        $"SlotName={slot}, SurfaceName={args.SurfaceName}, DidReceiveCredit={args.DidReceiveCredit}, ImpressionId={args.ImpressionId}";

    /// <summary>
    /// Copies the four values that listeners need. The slot is passed in separately, because the
    /// handlers take it from the sender and not from the arguments.
    /// </summary>
    private static RewardedAdEventArgs CreateEventArgs(string? slot, EngineArgs args) =>
        new(args.SurfaceName, slot, args.DidReceiveCredit, args.ImpressionId);

    private void HandleRewardedAdLoaded(object? sender, EngineArgs args)
    {
        var slot = GetRewardedSlot(sender);
        LogWithBreadcrumb(
            $"OnRewardedAdLoaded({FormatDetails(slot, args)})",
            $"Rewarded Ad Loaded, SlotName={slot}, SurfaceName={args.SurfaceName}, ImpressionId={args.ImpressionId}");
        OnRewardedAdLoaded?.Invoke(service, CreateEventArgs(slot, args));
    }

    private void HandleRewardedAdDismissed(object? sender, EngineArgs args)
    {
        var slot = GetRewardedSlot(sender);
        LogWithBreadcrumb(
            $"OnRewardedAdDismissed(SlotName={slot}, SurfaceName={args.SurfaceName}, idReceiveCredit={args.DidReceiveCredit}, ImpressionId={args.ImpressionId})",
            $"Rewarded Ad Dismissed with Result, {FormatDetails(slot, args)}");
        // The arguments for listeners are built from the local slot and the engine's arguments,
        // not from the ad, so destroying the ad first takes nothing away from them.
        DestroyFinishedRewardedAd(slot);
        OnRewardedAdDismissed?.Invoke(service, CreateEventArgs(slot, args));
    }

    private void HandleRewardedAdDisplayed(object? sender, EngineArgs args)
    {
        var slot = GetRewardedSlot(sender);
        LogWithBreadcrumb(
            $"OnRewardedAdDisplayed({FormatDetails(slot, args)})",
            $"Rewarded Ad Displayed, SlotName={slot}, SurfaceName={args.SurfaceName}, ImpressionId={args.ImpressionId}");
        OnRewardedAdDisplayed?.Invoke(service, CreateEventArgs(slot, args));
        // Comes last, so a listener that throws would prevent the impression from being tracked.
        GetAdUtility()?.TrackAdImpression(AdsConsts.Analytics.InfoRewardedAd);
    }

    private void HandleRewardedAdFailedToDisplay(object? sender, EngineArgs args)
    {
        var slot = GetRewardedSlot(sender);
        LogWithBreadcrumb(
            $"OnRewardedAdFailedToDisplay({FormatDetails(slot, args)})",
            $"Rewarded Ad Failed to Display, SlotName={slot}, SurfaceName={args.SurfaceName}");
        DestroyFinishedRewardedAd(slot);
        // Failure has its own argument type but carries the same four values as CreateEventArgs,
        // including whether credit was received.
        OnRewardedAdFailedToDisplay?.Invoke(service, new(args.SurfaceName, slot, args.DidReceiveCredit, args.ImpressionId));
        GetAdUtility()?.TrackAdFailedToDisplay(AdsConsts.Analytics.InfoRewardedAd);
    }

    /// <summary>
    /// Listeners receive only the slot, and the log texts are limited to it as well. Destroying the
    /// failed ad first leaves the slot free for a listener that wants to precache again.
    /// </summary>
    private void HandleRewardedAdFailedToLoad(object? sender, EngineArgs args)
    {
        var slot = GetRewardedSlot(sender);
        LogWithBreadcrumb($"OnRewardedAdFailedToLoad(SlotName={slot})", $"Rewarded Ad Failed to Load, SlotName={slot}");
        DestroyFinishedRewardedAd(slot);
        OnRewardedAdFailedToLoad?.Invoke(service, new(slot));
    }

    private void HandleRewardedAdClicked(object? sender, EngineArgs args)
    {
        var slot = GetRewardedSlot(sender);
        LogWithBreadcrumb(
            $"OnRewardedAdClicked({FormatDetails(slot, args)})",
            $"Rewarded Ad Clicked, SlotName={slot}, SurfaceName={args.SurfaceName}, ImpressionId={args.ImpressionId}");
        OnRewardedAdClicked?.Invoke(service, CreateEventArgs(slot, args));
        GetAdUtility()?.TrackAdClick(AdsConsts.Analytics.InfoRewardedAd);
    }

    /// <summary>
    /// Ends the ad's life in the same way as a failed load, and additionally passes on the engine's
    /// stage.
    /// </summary>
    private void HandleRewardedAdFailedMemoryThreshold(object? sender, EngineArgs args)
    {
        var slot = GetRewardedSlot(sender);
        var details = $"SlotName={slot}, SurfaceName={args.SurfaceName}, Stage={args.Stage}";
        LogWithBreadcrumb($"OnRewardedAdFailedMemoryThreshold({details})", $"Rewarded Ad Failed Memory Threshold, {details}");
        DestroyFinishedRewardedAd(slot);
        OnRewardedAdFailedMemoryThreshold?.Invoke(service, new(args.SurfaceName, slot, args.Stage));
    }

    private void HandleCreditValidationSuccess(CreditSuccessEventArgs args)
    {
        // The validity signature is replaced by a mask in the log text, while the event below
        // passes the real value to listeners. Keep it masked in any text added here.
        LogWithBreadcrumb(
            $"OnCreditValidationSuccess(SlotName={args.SlotName}, SurfaceName={args.SurfaceName}, RewardType={args.RewardType}, "
            + $"RewardValue={args.RewardValue}, RewardValidity={args.RewardValidity}, RewardValiditySignature={SecretMask.Mask})",
            $"Rewarded Credit Success, SurfaceName={args.SurfaceName}");
        OnCreditValidationSuccess?.Invoke(
            service, new(args.SlotName, args.SurfaceName, args.RewardType, args.RewardValue, args.RewardValidity, args.RewardValiditySignature));
    }

    /// <summary>
    /// Only the log text contains the error code and message; the breadcrumb is limited to the
    /// surface name. Listeners get both error values, and the ad itself is not destroyed here.
    /// </summary>
    private void HandleCreditValidationFailure(CreditFailureEventArgs args)
    {
        LogWithBreadcrumb(
            $"OnCreditValidationFailure(SlotName={args.SlotName}, SurfaceName={args.SurfaceName}, ErrorCode={args.ErrorCode}, ErrorMessage={args.ErrorMessage})",
            $"Rewarded Credit Failed, SurfaceName={args.SurfaceName}");
        OnCreditValidationFailure?.Invoke(service, new(args.SlotName, args.SurfaceName, args.ErrorCode, args.ErrorMessage));
    }
}
