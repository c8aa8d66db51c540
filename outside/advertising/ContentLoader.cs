using System.Text.Json;
using Nexo;

namespace Outside.Advertising;

/// <summary>
/// Loads the data of offers, which are ads that the game displays itself. In the simulation, the farm's neighbours make the offers.
/// </summary>
internal sealed class ContentLoader : AdObject
{
    private const string OfferUrl = "https://www.quenza.example/legal/ads";

    private static readonly (string AdvertiserId, string Title, string Text)[] Offers =
    [
        ("bruno", "Bruno's bakery", "Warm bread, every morning."),
        ("priya", "Priya's seed stand", "Seeds for every corner."),
        ("mia", "The fair of the valley", "See you on Sunday!"),
    ];

    private string _slot = "";

    /// <summary>Whether the program no longer needs the loader. Results that are still pending are then discarded.</summary>
    public bool IsReleased { get; set; }

    /// <param name="onLoaded">Called with the name of each loaded offer.</param>
    public void Load(string slot, Action<string> onLoaded)
    {
        _slot = slot;
        var settings = AdPlugin.Ads.Settings;
        if (settings.Load == AdOutcome.NoResponse)
        {
            return;
        }

        AdPlugin.RunLater(settings.LoadSeconds, () =>
        {
            if (IsReleased)
            {
                return;
            }

            if (settings.Load != AdOutcome.Succeeded || !Reachability.IsOnline)
            {
                AdPlugin.SendMessage("OnCustomContentFailedToLoad", JoinFields('|', slot, "No content is available."));
                return;
            }

            var fields = new List<string> { slot };
            foreach (var (advertiserId, title, text) in Offers)
            {
                var offerName = $"{slot}-{advertiserId}";
                var payload = JsonSerializer.SerializeToUtf8Bytes(
                    new { title, text, picture = $"customers/{advertiserId}", url = OfferUrl });
                fields.Add($"{offerName}:{slot}:{Convert.ToBase64String(payload)}");
                onLoaded(offerName);
            }

            AdPlugin.SendMessage("OnCustomContentLoaded", JoinFields('|', [.. fields]));
        });
    }

    /// <summary>Tells the program whether the web page of an offer could be opened, after the player has tapped the offer.</summary>
    public void SendClickResult(string offerName, string url, string? error) => AdPlugin.RunLater(seconds: 0, () =>
    {
        if (error == null)
        {
            AdPlugin.SendMessage("OnHandledClick", JoinFields('|', _slot, offerName, url));
        }
        else
        {
            AdPlugin.SendMessage("OnFailedHandleClick", JoinFields('|', _slot, offerName, url, error));
        }
    });
}
