/*
 * Gives the rest of the SDK access to the optional in-game module, which is found by type name at
 * run time. InitQuenzaInGameManagerIfEnabled must run first: it sets the control state that the
 * QuenzaInGameManager property checks on each access. The other members go through that property
 * and do nothing, or return a fallback, while it is null.
 */
using Quenza.Ads.Engine.QuenzaInGame;
using Quenza.Core.Util;

namespace Quenza.Ads;

/// <content>In-game ads. They are drawn by an optional module, without which these members have no effect.</content>
public sealed partial class QADEManager
{
    /// <summary>
    /// Used for a lookup by reflection, so renaming or moving the type breaks the lookup without a
    /// compile error.
    /// </summary>
    private const string QuenzaInGameManagerTypeName = "Quenza.Ads.QuenzaInGame.QuenzaInGameManager";

    private QIGControlState _qigControlState;
    private IQuenzaInGameManager? _quenzaInGameManager;

    /// <summary>The module that draws in-game ads, or null if the module is missing or has not been enabled by the ad plug-in.</summary>
    public IQuenzaInGameManager? QuenzaInGameManager
    {
        get
        {
            // The state is checked before the cached instance, so a manager that was already
            // created is also withheld once the state is Disabled.
            if (_qigControlState == QIGControlState.NotSet)
            {
                AdLogger.Info("QuenzaInGameManager is not ready to instantiate because QIGControlState is NotSet");
                return null;
            }

            if (_qigControlState == QIGControlState.Disabled)
            {
                AdLogger.Info("QuenzaInGameManager will not instantiate because QIGControlState is Disabled");
                return null;
            }

            // A successful lookup is kept in the field and not repeated. While the module is
            // missing, each access searches again and logs again.
            if (_quenzaInGameManager == null && !ReflectionHelper.TryResolve(QuenzaInGameManagerTypeName, out _quenzaInGameManager))
            {
                AdLogger.Info("The in-game module is not present. QuenzaInGameManager will not be created.");
            }

            return _quenzaInGameManager;
        }
    }

    /// <summary>
    /// Also reports Disabled before initialization and when the module is missing, so the value
    /// alone does not tell these cases apart.
    /// </summary>
    public QIGInitStatus QIGInitStatus => QuenzaInGameManager?.InitStatus ?? QIGInitStatus.Disabled;

    /// <param name="mediator">The SDK that mediates the ads of this session. Without a mediator, in-game ads are disabled.</param>
    public void InitQuenzaInGameManagerIfEnabled(SDK? mediator)
    {
        var isEnabled = NativeInterface.IsQuenzaInGameEnabled();
        // A null mediator, SDK.unknown and SDK.none all count as no mediator.
        var hasMediator = mediator is not (null or SDK.unknown or SDK.none);
        if (!isEnabled || !hasMediator)
        {
            // If both conditions fail, only the missing mediator is logged.
            var reason = hasMediator ? "QIG is disabled." : $"Mediator kill switch is enabled for mediator {mediator}.";
            _qigControlState = QIGControlState.Disabled;
            AdLogger.Info($"QuenzaInGameManager disabled: {reason}");
            return;
        }

        // The state must be set before the next line, because the property returns null until it
        // is Enabled and Init would be skipped.
        _qigControlState = QIGControlState.Enabled;
        QuenzaInGameManager?.Init();
    }

    public string GetQigProviderVersion() => QuenzaInGameManager?.GetProviderVersion() ?? "N/A";

    /// <summary>
    /// A call made while the manager is null is dropped, not queued, so the ad must be requested
    /// again after initialization.
    /// </summary>
    public void CreateQIGAd(string? adSlot, string? surfaceName, IQuenzaInGameAdDelegate? quenzaInGameAdDelegate) =>
        QuenzaInGameManager?.CreateAd(adSlot, surfaceName, quenzaInGameAdDelegate);

    public void PrecacheQIGAd(string? adSlot, string? surfaceName) => QuenzaInGameManager?.SelectAds(adSlot, surfaceName);

    public void SetQIGAdContainer(string? adSlot, string? surfaceName, IQuenzaInGameAdContainer? quenzaInGameAdContainer) =>
        QuenzaInGameManager?.SetAdContainer(adSlot, surfaceName, quenzaInGameAdContainer);

    public void ShowQIGAd(string? adSlot, string? surfaceName) => QuenzaInGameManager?.ShowAd(adSlot, surfaceName);

    public void HideQIGAd(string? adSlot, string? surfaceName) => QuenzaInGameManager?.HideAd(adSlot, surfaceName);

    public void DestroyQIGAd(string? adSlot, string? surfaceName) => QuenzaInGameManager?.DestroyAd(adSlot, surfaceName);
}
