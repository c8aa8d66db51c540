/*
 * Shows a rewarded video if one is loaded and passes the outcome to onFinalize. A dismissal gives
 * true with its arguments and a display failure gives false with its own, while a missing video
 * gives false with two nulls and starts loading one for later.
 */
namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Tells the end of a video once, whether it was shown or not.</summary>
internal sealed class GuardFailedToDisplayRewardedAd(
    IAdTypeApiRewardedAd api, Action<bool, RewardedAdEventArgs?, RewardedAdFailedToDisplayEventArgs?> onFinalize) : IGuardFailedToDisplay
{
    public bool IsAvailable() => api.IsAvailable();

    public void ShowIfAvailableOrPrecache(string? surfaceName)
    {
        if (IsAvailable())
        {
            // Subscribes before Show, so that a failure raised during that call is still received.
            api.OnDismissed += HandleDismissed;
            api.OnFailedToDisplay += HandleFailedToDisplay;
            api.Show(surfaceName);
        }
        else
        {
            api.Precache();
            onFinalize(false, null, null);
        }
    }

    private void HandleDismissed(object? sender, RewardedAdEventArgs args)
    {
        // Detaches both handlers before the callback, so that the callback can start another video
        // without this one's handlers reacting to it.
        Unsubscribe();
        onFinalize(true, args, null);
    }

    private void HandleFailedToDisplay(object? sender, RewardedAdFailedToDisplayEventArgs args)
    {
        Unsubscribe();
        onFinalize(false, null, args);
    }

    private void Unsubscribe()
    {
        api.OnDismissed -= HandleDismissed;
        api.OnFailedToDisplay -= HandleFailedToDisplay;
    }
}
