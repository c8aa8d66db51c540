using System.Text.Json;
using Nexo;

namespace Outside.Advertising;

/// <summary>Brings what neighbours offer as data, which the game draws itself.</summary>
internal sealed class ContentLoader : AdObject
{
    private const string Page = "https://www.quenza.example/legal/ads";

    private static readonly (string Neighbour, string Title, string Text)[] Offers =
    [
        ("bruno", "Bruno's bakery", "Warm bread, every morning."),
        ("priya", "Priya's seed stand", "Seeds for every corner."),
        ("mia", "The fair of the valley", "See you on Sunday!"),
    ];

    private string _slot = "";

    /// <summary>Whether anybody still waits for it.</summary>
    public bool IsReleased { get; set; }

    /// <param name="onLoaded">Told the names of what has come.</param>
    public void Load(string slot, Action<string> onLoaded)
    {
        _slot = slot;
        var manners = AdPlugin.Ads.Manners;
        if (manners.Load == AdOutcome.Silent)
        {
            return;
        }

        AdPlugin.Later(manners.LoadSeconds, () =>
        {
            if (IsReleased)
            {
                return;
            }

            if (manners.Load != AdOutcome.Good || !Reachability.IsOnline)
            {
                AdPlugin.Send("OnCustomContentFailedToLoad", Fields('|', slot, "No neighbour has anything to offer."));
                return;
            }

            var items = new List<string> { slot };
            foreach (var (neighbour, title, text) in Offers)
            {
                var name = $"{slot}-{neighbour}";
                var payload = JsonSerializer.SerializeToUtf8Bytes(new { title, text, picture = $"customers/{neighbour}", url = Page });
                items.Add($"{name}:{slot}:{Convert.ToBase64String(payload)}");
                onLoaded(name);
            }

            AdPlugin.Send("OnCustomContentLoaded", Fields('|', [.. items]));
        });
    }

    /// <summary>Tells what became of a click that the plug-in was to handle.</summary>
    public void TellClick(string item, string url, string? error) => AdPlugin.Later(0, () =>
    {
        if (error == null)
        {
            AdPlugin.Send("OnHandledClick", Fields('|', _slot, item, url));
        }
        else
        {
            AdPlugin.Send("OnFailedHandleClick", Fields('|', _slot, item, url, error));
        }
    });
}
