namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Shows an advertisement and reports how it ended.</summary>
public interface IGuardFailedToDisplay
{
    bool IsAvailable();

    void Show(string? surfaceName);

    void ShowIfAvailableOrPrecache(string? surfaceName);
}

/// <summary>
/// Shows a full-screen ad, and runs a callback when the ad is dismissed, fails to display or is not available.
/// </summary>
/// <remarks>
/// Listens to all ads of its kind, so the next ad that ends triggers the callback. An ad that fails because memory is low does not trigger
/// it.
/// </remarks>
/// <param name="onFinalize">
/// Receives true if an ad was shown until it was dismissed, and the arguments of the event that ended the ad.
/// </param>
public abstract class GuardFailedToDisplayAbstract<TApi, TDismissedArgs, TFailedArgs>(
    TApi api, Action<bool, TDismissedArgs?, TFailedArgs?> onFinalize) : IGuardFailedToDisplay
    where TApi : IAdTypeApiCacheable, IAdTypeApiEvent<TDismissedArgs, TFailedArgs>, IAdTypeApiDismissibleEvent<TDismissedArgs>
    where TDismissedArgs : class
    where TFailedArgs : class
{
    private readonly Action<bool, TDismissedArgs?, TFailedArgs?> _onFinalize = onFinalize ?? throw new ArgumentNullException(nameof(onFinalize));

    protected TApi Api => api;

    public bool IsAvailable() => api.IsAvailable();

    public void Show(string? surfaceName)
    {
        if (IsAvailable())
        {
            SubscribeAndShow(surfaceName);
        }
        else
        {
            ReportNotAvailable();
        }
    }

    public void ShowIfAvailableOrPrecache(string? surfaceName)
    {
        if (IsAvailable())
        {
            SubscribeAndShow(surfaceName);
        }
        else
        {
            api.Precache();
            ReportNotAvailable();
        }
    }

    protected abstract void ShowInternal(string? surfaceName);

    private void HandleFailedToDisplay(object? sender, TFailedArgs payload)
    {
        UnsubscribeEvents();
        _onFinalize(false, null, payload);
    }

    private void HandleDismissed(object? sender, TDismissedArgs payload)
    {
        UnsubscribeEvents();
        _onFinalize(true, payload, null);
    }

    private void ReportNotAvailable() => _onFinalize(false, null, null);

    private void SubscribeAndShow(string? surfaceName)
    {
        SubscribeEvents();
        ShowInternal(surfaceName);
    }

    private void SubscribeEvents()
    {
        api.OnDismissed += HandleDismissed;
        api.OnFailedToDisplay += HandleFailedToDisplay;
    }

    private void UnsubscribeEvents()
    {
        api.OnDismissed -= HandleDismissed;
        api.OnFailedToDisplay -= HandleFailedToDisplay;
    }
}

public class GuardFailedToDisplayInterstitialAd(
    IAdTypeApiInterstitialAd api, Action<bool, InterstitialAdEventArgs?, InterstitialAdFailedToDisplayEventArgs?> onFinalize)
    : GuardFailedToDisplayAbstract<IAdTypeApiInterstitialAd, InterstitialAdEventArgs, InterstitialAdFailedToDisplayEventArgs>(api, onFinalize)
{
    protected override void ShowInternal(string? surfaceName) => Api.Show(surfaceName);
}

public class GuardFailedToDisplayPrestitialAd(
    IAdTypeApiPrestitialAd api, Action<bool, PrestitialAdEventArgs?, PrestitialAdFailedToDisplayEventArgs?> onFinalize)
    : GuardFailedToDisplayAbstract<IAdTypeApiPrestitialAd, PrestitialAdEventArgs, PrestitialAdFailedToDisplayEventArgs>(api, onFinalize)
{
    protected override void ShowInternal(string? surfaceName) => Api.Show();
}

public class GuardFailedToDisplayRewardedAd(
    IAdTypeApiRewardedAd api, Action<bool, RewardedAdEventArgs?, RewardedAdFailedToDisplayEventArgs?> onFinalize)
    : GuardFailedToDisplayAbstract<IAdTypeApiRewardedAd, RewardedAdEventArgs, RewardedAdFailedToDisplayEventArgs>(api, onFinalize)
{
    protected override void ShowInternal(string? surfaceName) => Api.Show(surfaceName);
}
