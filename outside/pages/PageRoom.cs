using System.Globalization;
using System.Text;
using Kit;
using Nexo;
using Outside.Simulation;

namespace Outside.Pages;

/// <summary>Loads web pages, displays them inside a scene object and follows their links. In plain text pages, lines that start with "#" are headings.</summary>
internal sealed class PageRoom(SceneObject place, float highest)
{
    public const float Width = 880;
    private const int TitleSize = 50;
    private const int HeadlineSize = 40;

    /// <summary>How long to wait for the server before the program's own copy of the page is shown, if there is one.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(4);

    /// <summary>How long a page is displayed before an automatic redirect.</summary>
    private static readonly TimeSpan TimeToRead = TimeSpan.FromSeconds(2);
    private int _visits;

    public event Action<Uri>? Started;

    /// <summary>Raised when a page has loaded, with its HTTP status and URL. Pages with an error status count as well.</summary>
    public event Action<int, Uri>? Finished;

    public event Action<Uri>? Failed;

    /// <summary>Handles a link that leads out of the browser. Returns false if the link should be opened as a page.</summary>
    public Func<Uri, bool> Leaves { get; init; } = static _ => false;

    /// <summary>Returns the program's own copy of a page in the given language, or null if there is none.</summary>
    public Func<Uri, string, Task<string?>>? ReadOwn { get; init; }

    public bool ShowsWaiting { get; set; } = true;

    public void Open(Uri address) => Guard.FireAndForget(Load(HttpMethod.Get, address));

    /// <summary>Stops loading. Responses that are still pending are ignored.</summary>
    public void Stop() => _visits++;

    private static string Format(string page)
    {
        var text = new StringBuilder();
        foreach (var line in page.Split('\n'))
        {
            var heading = line.TrimStart('#');
            var level = line.Length - heading.Length;
            if (level == 0)
            {
                text.Append(line).Append('\n');
                continue;
            }

            var size = level == 1 ? TitleSize : HeadlineSize;
            text.Append(CultureInfo.InvariantCulture, $"<size={size}><b>{heading.Trim()}</b></size>\n");
        }

        return text.ToString().TrimEnd();
    }

    private async Task Load(HttpMethod method, Uri address)
    {
        _visits++;
        var visit = _visits;
        await Task.Yield();
        if (IsOver(visit))
        {
            return;
        }

        place.Refill(ShowsWaiting ? Ui.Wait() : null);
        Started?.Invoke(address);
        if (IsOver(visit))
        {
            return;
        }

        var response = await Visit(method, address);
        if (IsOver(visit))
        {
            return;
        }

        if (response?.Store is { } storePage)
        {
            place.Refill(StoreSheet.Build(storePage, highest, Follow));
            Finished?.Invoke(response.Status, address);
            await LeadOn(storePage, visit);
        }
        else if (response is { Status: < 400 })
        {
            place.Refill(Ui.Reading(Format(response.Text), highest));
            Finished?.Invoke(response.Status, address);
        }
        else
        {
            place.Refill(
                Ui.Text("The page does not open. Are you connected to the internet?", Styles.Body).Wrap(760),
                Ui.Answers(Ui.Button("Try again", Styles.Green).OnClick(() => Guard.FireAndForget(Load(method, address)))));
            Failed?.Invoke(address);
        }
    }

    private async Task<PageAnswer?> Visit(HttpMethod method, Uri address)
    {
        var language = Device.HasLetters ? Device.Culture.Name : "en";
        var request = SimulationClient.Visit(method, address.AbsoluteUri, language);
        if (method != HttpMethod.Get || ReadOwn == null)
        {
            return await request;
        }

        await Task.WhenAny(request, Task.Delay(Patience, Clock.Source));
        if (request.IsCompleted && await request is { Status: < 400, Store: null } response)
        {
            return response;
        }

        var ownCopy = await ReadOwn(address, language);
        return ownCopy == null ? await request : new PageAnswer(200, ownCopy, Store: null);
    }

    private async Task LeadOn(StorePage page, int visit)
    {
        if (page.Next == null)
        {
            return;
        }

        await Task.Delay(TimeToRead, Clock.Source);
        if (!IsOver(visit))
        {
            Follow(new StoreLink("", page.Next));
        }
    }

    private bool IsOver(int visit) => visit != _visits || !place.Exists();

    private void Follow(StoreLink link)
    {
        var address = new Uri(link.Address);
        if (!Leaves(address))
        {
            Guard.FireAndForget(Load(link.Pays ? HttpMethod.Post : HttpMethod.Get, address));
        }
    }
}
