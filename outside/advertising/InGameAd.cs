namespace Outside.Advertising;

/// <summary>An ad that the program itself draws inside its scene. The plug-in only provides the data.</summary>
internal sealed class InGameAd(string adUnitId) : AdObject
{
    /// <summary>Whether the program has released the ad. Results that arrive after that are discarded.</summary>
    public bool IsReleased { get; set; }

    public void Load()
    {
        var settings = AdPlugin.Ads.Settings;
        if (settings.Load != AdOutcome.NoResponse)
        {
            AdPlugin.RunLater(settings.LoadSeconds, () => SendResult(isLoaded: settings.Load == AdOutcome.Succeeded));
        }
    }

    private void SendResult(bool isLoaded)
    {
        if (IsReleased)
        {
            return;
        }

        var objectHashCode = ObjectHashCode;
        if (!isLoaded)
        {
            AdPlugin.SendMessage("OnQIGAdFailed", new { objectHashCode });
            return;
        }

        AdPlugin.SendMessage("OnQIGAdAvailable", new
        {
            objectHashCode,
            qigAdDetails = new
            {
                adUnitId = adUnitId,
                videoSupportEnabled = false,
                aspectRatios = new[] { new { width = 1, height = 1 } },
                rotationInterval = 30,
            },
        });
    }
}
