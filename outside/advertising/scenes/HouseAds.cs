using Nexo;

namespace Outside.Advertising;

/// <summary>Lists and creates the house ads.</summary>
internal static class HouseAds
{
    private const string LastTitleKey = "practice_ads_last";

    private static readonly (string Title, Func<HouseAd> Create)[] All =
    [
        (BakeryAd.Name, static () => new BakeryAd()),
        (FairAd.Name, static () => new FairAd()),
        (SeedStandAd.Name, static () => new SeedStandAd()),
        (JuiceAd.Name, static () => new JuiceAd()),
        (RaceAd.Name, static () => new RaceAd()),
        (BalloonAd.Name, static () => new BalloonAd()),
    ];

    public static IEnumerable<string> Titles => All.Select(static ad => ad.Title);

    /// <summary>
    /// Creates the ad with the given title. If the title is empty or unknown, creates a random ad that differs from the previous one, even
    /// after a restart.
    /// </summary>
    public static HouseAd Create(string title)
    {
        var ads = Array.FindAll(All, ad => ad.Title == title);
        if (ads.Length == 0)
        {
            var lastTitle = Preferences.GetText(LastTitleKey);
            ads = Array.FindAll(All, ad => ad.Title != lastTitle);
        }

        var chosen = ads[Random.Shared.Next(ads.Length)];
        Preferences.SetText(LastTitleKey, chosen.Title);
        return chosen.Create();
    }
}
