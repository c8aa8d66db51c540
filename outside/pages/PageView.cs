using System.Globalization;
using System.Text;
using Kit;
using Nexo;
using Outside.Simulation;

namespace Outside.Pages;

/// <summary>
/// Loads web pages, displays them inside a scene object and follows their links. In plain text pages, lines that start with "#" are
/// headings.
/// </summary>
internal sealed class PageView(SceneObject container, float maximumHeight)
{
    public const float Width = 880;
    private const int TitleSize = 50;
    private const int HeadlineSize = 40;

    /// <summary>
    /// How long to wait for a server before showing the copy of the page that is included in the program, if there is one.
    /// </summary>
    private static readonly TimeSpan LocalCopyDelay = TimeSpan.FromSeconds(4);

    /// <summary>How long a page is displayed before an automatic redirect.</summary>
    private static readonly TimeSpan RedirectDelay = TimeSpan.FromSeconds(2);
    private int _visitNumber;

    public event Action<Uri>? LoadingStarted;

    /// <summary>Raised when a page has loaded, with its HTTP status and URL. Store pages with an error status count as well.</summary>
    public event Action<int, Uri>? LoadingFinished;

    public event Action<Uri>? LoadingFailed;

    /// <summary>
    /// A function that handles links that leave the browser, such as links to the game. It returns false for links to normal pages, which
    /// the browser then opens.
    /// </summary>
    public Func<Uri, bool> TryOpenExternally { get; init; } = static _ => false;

    /// <summary>
    /// A function that returns the program's own copy of a page in the given language, or null if there is none. The copy is shown if the
    /// server is slow, or returns an error or a store page.
    /// </summary>
    public Func<Uri, string, Task<string?>>? ReadLocalCopy { get; init; }

    public bool ShowsSpinner { get; set; } = true;

    public void Open(Uri url) => SafeInvoker.FireAndForget(Load(HttpMethod.Get, url));

    /// <summary>Stops loading. Responses that are still pending are ignored.</summary>
    public void Stop() => _visitNumber++;

    /// <summary>Formats a plain text page as rich text, in which headings are large and bold.</summary>
    private static string ConvertToRichText(string plainText)
    {
        var richText = new StringBuilder();
        foreach (var line in plainText.Split('\n'))
        {
            var heading = line.TrimStart('#');
            var headingLevel = line.Length - heading.Length;
            if (headingLevel == 0)
            {
                richText.Append(line).Append('\n');
                continue;
            }

            var size = headingLevel == 1 ? TitleSize : HeadlineSize;
            richText.Append(CultureInfo.InvariantCulture, $"<size={size}><b>{heading.Trim()}</b></size>\n");
        }

        return richText.ToString().TrimEnd();
    }

    private async Task Load(HttpMethod method, Uri url)
    {
        _visitNumber++;
        var visitNumber = _visitNumber;

        // The events must not be raised inside the caller's own call.
        await Task.Yield();
        if (IsOutdated(visitNumber))
        {
            return;
        }

        container.ReplaceChildren(ShowsSpinner ? Ui.WaitingAnimation() : null);
        LoadingStarted?.Invoke(url);

        // The handler of the event may have stopped loading or opened another page.
        if (IsOutdated(visitNumber))
        {
            return;
        }

        var response = await FetchPage(method, url);
        if (IsOutdated(visitNumber))
        {
            return;
        }

        if (response?.StorePage is { } storePage)
        {
            container.ReplaceChildren(StorePageView.Build(storePage, maximumHeight, FollowLink));
            LoadingFinished?.Invoke(response.Status, url);
            await FollowRedirect(storePage, visitNumber);
        }
        else if (response is { Status: < 400 })
        {
            container.ReplaceChildren(Ui.ScrollableText(ConvertToRichText(response.Text), maximumHeight));
            LoadingFinished?.Invoke(response.Status, url);
        }
        else
        {
            container.ReplaceChildren(
                Ui.Text("The page cannot be opened. Are you connected to the internet?", Styles.Body).Wrap(760),
                Ui.DialogButtons(Ui.Button("Try again", Styles.Green).OnClick(() => SafeInvoker.FireAndForget(Load(method, url)))));
            LoadingFailed?.Invoke(url);
        }
    }

    private async Task<PageResponse?> FetchPage(HttpMethod method, Uri url)
    {
        var language = Device.CanDisplayLanguage ? Device.Culture.Name : "en";
        var responseTask = SimulatedServerClient.FetchPage(method, url.AbsoluteUri, language);
        if (method != HttpMethod.Get || ReadLocalCopy == null)
        {
            return await responseTask;
        }

        // If the server is slow, or returns an error or a store page, the program's own copy of the page is shown instead.
        await Task.WhenAny(responseTask, Task.Delay(LocalCopyDelay, Clock.Source));
        if (responseTask.IsCompleted && await responseTask is { Status: < 400, StorePage: null } response)
        {
            return response;
        }

        var localCopy = await ReadLocalCopy(url, language);
        return localCopy == null ? await responseTask : new PageResponse(200, localCopy, StorePage: null);
    }

    private async Task FollowRedirect(StorePage page, int visitNumber)
    {
        if (page.Next == null)
        {
            return;
        }

        await Task.Delay(RedirectDelay, Clock.Source);
        if (!IsOutdated(visitNumber))
        {
            FollowLink(new StoreLink(Text: "", page.Next));
        }
    }

    private bool IsOutdated(int visitNumber) => visitNumber != _visitNumber || !container.Exists();

    private void FollowLink(StoreLink link)
    {
        var url = new Uri(link.Address);
        if (!TryOpenExternally(url))
        {
            SafeInvoker.FireAndForget(Load(link.Pays ? HttpMethod.Post : HttpMethod.Get, url));
        }
    }
}
