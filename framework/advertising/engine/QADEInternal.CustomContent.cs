/*
 * Loads advertisements that the game draws itself and reports the results and clicks as events of
 * the advertising service. PrecacheCustomContent starts a loader for a slot, and the engine's
 * answer reaches HandleCustomContentLoaded, which wraps each content for the game, or
 * HandleCustomContentFailedToLoad. SubscribeCustomContentEvents has to run before loading, or
 * those answers are missed. There is no step for showing, because displays and clicks are reported
 * on the content objects.
 */
using Quenza.Ads;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Advertising;

/// <content>Custom content: advertisements that the game draws itself.</content>
internal sealed partial class QADEInternal
{
    public event EventHandler<CustomContentFailedToLoadEventArgs>? OnCustomContentFailedToLoad;

    public event EventHandler<CustomContentLoadEventArgs>? OnCustomContentLoaded;

    public event EventHandler<CustomContentFailedHandleClickEventArgs>? OnCustomContentFailedHandleClick;

    public event EventHandler<CustomContentHandleClickEventArgs>? OnCustomContentHandleClick;

    public void SubscribeCustomContentEvents()
    {
        // Without an active engine nothing is attached, and a later engine is not picked up until
        // this method is called again.
        var adEngine = GetActiveAdEngineOrLog("Cannot subscribe CustomContent Events due to Sunet.");
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Subscribing CustomContent Events.");
        adEngine.OnCustomContentLoaded.AddListener(HandleCustomContentLoaded);
        adEngine.OnCustomContentFailedToLoad.AddListener(HandleCustomContentFailedToLoad);
        adEngine.OnCustomContentHandledClick.AddListener(HandleCustomContentHandledClick);
        adEngine.OnCustomContentFailedHandleClick.AddListener(HandleCustomContentFailedHandleClick);
    }

    public void UnsubscribeCustomContentEvents()
    {
        var adEngine = ActiveAdEngine;
        if (adEngine == null)
        {
            return;
        }

        _logger.Debug("Unsubscribing CustomContent Events.");
        // Must name the same four handlers as SubscribeCustomContentEvents, or a forgotten one
        // stays attached to the engine.
        adEngine.OnCustomContentLoaded.RemoveListener(HandleCustomContentLoaded);
        adEngine.OnCustomContentFailedToLoad.RemoveListener(HandleCustomContentFailedToLoad);
        adEngine.OnCustomContentHandledClick.RemoveListener(HandleCustomContentHandledClick);
        adEngine.OnCustomContentFailedHandleClick.RemoveListener(HandleCustomContentFailedHandleClick);
    }

    public void PrecacheCustomContent(string adSlot)
    {
        // Reports the failure during this call, before it returns, so subscribers must be attached
        // beforehand. The engine is not asked.
        if (SunsetActivation.IsPhase2)
        {
            OnCustomContentFailedToLoad?.Invoke(service, new CustomContentFailedToLoadEventArgs("Sunset", adSlot));
            return;
        }

        _logger.Debug("Precaching CustomContent of '{0}' AdSlot.", adSlot);
        // Only starts the loading. The content arrives later through the engine's events.
        ActiveAdEngine?.LoadCustomContentLoader(adSlot);
    }

    public void DestroyCustomContent(string adSlot)
    {
        // Reads the engine once into a local, so that the null check and the call see the same
        // object.
        var adEngine = ActiveAdEngine;
        if (adEngine != null)
        {
            _logger.Debug("Destroying CustomContent of '{0}' AdSlot.", adSlot);
            adEngine.DestroyCustomContentLoader(adSlot);
        }
    }

    /// <summary>
    /// Gives false if there is no engine, since null is not equal to true.
    /// </summary>
    public bool CustomContentExists(string adSlot) => ActiveAdEngine?.IsCustomContentExists(adSlot) == true;

    private void HandleCustomContentLoaded(object? sender, CustomContentLoader.ContentLoadedEventArgs args)
    {
        // ToArray creates the wrappers once. A lazy Select would build new ones at each
        // enumeration, and the game could then hold different wrappers for the same content. A
        // missing list stays null and is logged as 0.
        var contents = args.customContents?.Select(static content => new CustomContent(new QADECustomContentInternal(content))).ToArray();
        _logger.Debug("OnCustomContentLoaded(AdSlot={0}, CustomContentCount={1})", args.adSlotName, contents?.Length ?? 0);
        OnCustomContentLoaded?.Invoke(service, new CustomContentLoadEventArgs(contents, args.adSlotName));
    }

    private void HandleCustomContentFailedToLoad(object? sender, CustomContentLoader.ContentLoadedEventArgs args)
    {
        _logger.Debug("OnCustomContentFailedToLoad(AdSlot={0}, ErrorMessage={1})", args.adSlotName, args.errorMessage);
        // Raises the same event as the sunset case in PrecacheCustomContent, but with the engine's
        // own message, so subscribers can handle both in one place.
        OnCustomContentFailedToLoad?.Invoke(service, new CustomContentFailedToLoadEventArgs(args.errorMessage, args.adSlotName));
    }

    private void HandleCustomContentHandledClick(object? sender, CustomContentLoader.ClickEventArgs args)
    {
        _logger.Debug("OnCustomContentHandleClick(AdSlot={0}, LineItemId={1}), UrlString={2}", args.adSlotName, args.lineItemId, args.urlString);
        // Passes the slot, line item and URL on, so that a subscriber can tell which of several
        // loaded contents was clicked.
        OnCustomContentHandleClick?.Invoke(service, new CustomContentHandleClickEventArgs(args.adSlotName, args.lineItemId, args.urlString));
    }

    private void HandleCustomContentFailedHandleClick(object? sender, CustomContentLoader.ClickEventArgs args)
    {
        _logger.Debug(
            "OnCustomContentHandleClick(AdSlot={0}, LineItemId={1}), UrlString={2}, ErrorMessage={3}",
            args.adSlotName,
            args.lineItemId,
            args.urlString,
            args.errorMessage);
        // Carries the same click details as the success event, plus the error message as first
        // argument.
        OnCustomContentFailedHandleClick?.Invoke(
            service, new CustomContentFailedHandleClickEventArgs(args.errorMessage, args.adSlotName, args.lineItemId, args.urlString));
    }
}
