namespace Outside.Advertising;

/// <summary>Provides the data that a program needs to draw ads inside its own scene.</summary>
internal sealed class InGameAd(string unit) : AdObject
{
    /// <summary>Whether the program has released the ad. Results that are still pending are then dropped.</summary>
    public bool IsReleased { get; set; }

    public void Load()
    {
        var manners = AdPlugin.Ads.Manners;
        if (manners.Load != AdOutcome.Silent)
        {
            AdPlugin.Later(manners.LoadSeconds, () => Tell(manners.Load == AdOutcome.Good));
        }
    }

    private void Tell(bool isGood)
    {
        if (IsReleased)
        {
            return;
        }

        var objectHashCode = Code;
        if (!isGood)
        {
            AdPlugin.Send("OnQIGAdFailed", new { objectHashCode });
            return;
        }

        AdPlugin.Send("OnQIGAdAvailable", new
        {
            objectHashCode,
            qigAdDetails = new
            {
                adUnitId = unit,
                videoSupportEnabled = false,
                aspectRatios = new[] { new { width = 1, height = 1 } },
                rotationInterval = 30,
            },
        });
    }
}
