using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.AudioService;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Orchado;

/// <summary>The way from the game's code to every service.</summary>
public static class GameServices
{
    public static IPersistencyService GetDB() => ServiceLocator.Instance.GetService<IPersistencyService>();

    public static IMusicAudio GetAudioService() => ServiceLocator.Instance.GetService<IMusicAudio>();

    public static AdManager GetAdManager() => ServiceLocator.Instance.GetService<AdManager>();

    public static OrderProvider GetOrders() => ServiceLocator.Instance.GetService<OrderProvider>();

    public static DailyChallengeProvider GetDailyChallenge() => ServiceLocator.Instance.GetService<DailyChallengeProvider>();

    /// <summary>Plays a sound effect once as it was recorded.</summary>
    public static void PlayEffect(string effect) => ((IAudio)GetAudioService()).PlayEffect(effect, 1, 1, false);
}
