using System.Text;
using Kit;
using Nexo;
using Outside.Simulation;

namespace Outside.Pages;

/// <summary>
/// Shows pages in a place, where one leads to the next. In a page that is only text, lines that begin with "#" are headlines.
/// </summary>
internal sealed class PageRoom(SceneObject place, float highest)
{
    public const float Width = 880;
    private const int TitleSize = 50;
    private const int HeadlineSize = 40;

    /// <summary>How long a server may be silent before the program shows its own page, if it has one.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(4);

    /// <summary>How long a page can be read before it leads on by itself.</summary>
    private static readonly TimeSpan TimeToRead = TimeSpan.FromSeconds(2);
    private int _visits;

    public event Action<Uri>? Started;

    /// <summary>Told the HTTP status of a page that is there, also of one that says no.</summary>
    public event Action<int, Uri>? Finished;

    public event Action<Uri>? Failed;

    /// <summary>Takes a link that leads away from here.</summary>
    public Func<Uri, bool> Leaves { get; init; } = static _ => false;

    /// <summary>Finds a page, in a language, that the program has too.</summary>
    public Func<Uri, string, Task<string?>>? ReadOwn { get; init; }

    public bool ShowsWaiting { get; set; } = true;

    public void Open(Uri address) => Guard.FireAndForget(Load(HttpMethod.Get, address));

    /// <summary>What still comes is not shown any more.</summary>
    public void Stop() => _visits++;

    private static string Format(string page)
    {
        var text = new StringBuilder();
        foreach (var line in page.Split('\n'))
        {
            var headline = line.TrimStart('#');
            var size = line.Length - headline.Length == 1 ? TitleSize : HeadlineSize;
            text.Append(headline.Length < line.Length ? $"<size={size}><b>{headline.Trim()}</b></size>" : line).Append('\n');
        }

        return text.ToString().TrimEnd();
    }

    private async Task Load(HttpMethod method, Uri address)
    {
        var visit = ++_visits;
        await Task.Yield();
        if (IsOver(visit))
        {
            return;
        }

        place.ReplaceChildren(ShowsWaiting ? Ui.WaitingAnimation() : null);
        Started?.Invoke(address);
        if (IsOver(visit))
        {
            return;
        }

        var answer = await Visit(method, address);
        if (IsOver(visit))
        {
            return;
        }

        if (answer?.Store is { } page)
        {
            place.ReplaceChildren(StoreSheet.Build(page, highest, Follow));
            Finished?.Invoke(answer.Status, address);
            await LeadOn(page, visit);
        }
        else if (answer is { Status: < 400 })
        {
            place.ReplaceChildren(Ui.ScrollingText(Format(answer.Text), highest));
            Finished?.Invoke(answer.Status, address);
        }
        else
        {
            place.ReplaceChildren(
                Ui.Text("The page does not open. Are you connected to the internet?", Styles.Body).Wrap(760),
                Ui.DialogButtons(Ui.Button("Try again", Styles.Green).OnClick(() => Guard.FireAndForget(Load(method, address)))));
            Failed?.Invoke(address);
        }
    }

    private async Task<PageAnswer?> Visit(HttpMethod method, Uri address)
    {
        var language = Device.CanDisplayLanguage ? Device.Culture.Name : "en";
        var asked = SimulationClient.Visit(method, address.AbsoluteUri, language);
        if (method != HttpMethod.Get || ReadOwn == null)
        {
            return await asked;
        }

        await Task.WhenAny(asked, Task.Delay(Patience, Clock.Source));
        return asked.IsCompleted && await asked is { Status: < 400, Store: null } answer ? answer
            : await ReadOwn(address, language) is { } own ? new PageAnswer(200, own, null)
            : await asked;
    }

    private async Task LeadOn(StorePage page, int visit)
    {
        if (page.Next != null)
        {
            await Task.Delay(TimeToRead, Clock.Source);
            if (!IsOver(visit))
            {
                Follow(new StoreLink("", page.Next));
            }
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
