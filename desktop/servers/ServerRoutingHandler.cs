using System.Text.Json;
using Backend;
using Nexo;
using Vrelworks.Framework.Core.Infra;

namespace Orchado;

/// <summary>Routes each HTTP request to the server that is configured for its host and path in the data file "servers".</summary>
/// <remarks>
/// The file contains "embedded" for the backend inside this program, "unchanged" for the real network, or the URL of a server that runs the
/// backend.
/// </remarks>
internal sealed class ServerRoutingHandler : HttpMessageHandler
{
    /// <summary>The environment variable with the URL of a server that replaces the embedded backend.</summary>
    public const string ServerVariable = "ORCHADO_SERVERS";

    private readonly string _routeTable;
    private readonly Uri? _replacementServer;
    private readonly string _dataFolder;
    private readonly Func<HttpMessageHandler> _createNetworkHandler;
    private readonly Lazy<(string Pattern, HttpMessageInvoker Invoker)[]> _routes;
    private BackendState? _embeddedBackend;

    /// <summary>Creates the handler. The route table is parsed during the first request, on the thread of that request.</summary>
    /// <param name="routeTable">The JSON content of the data file "servers".</param>
    /// <param name="replacementServer">
    /// The URL of a server that replaces the embedded backend. Null or an empty string uses the embedded backend.
    /// </param>
    /// <param name="createNetworkHandler">Creates the handlers for the real network.</param>
    public ServerRoutingHandler(
        string routeTable, string? replacementServer, string dataFolder, Func<HttpMessageHandler> createNetworkHandler)
    {
        _routeTable = routeTable;
        _dataFolder = dataFolder;
        _createNetworkHandler = createNetworkHandler;
        _routes = new Lazy<(string, HttpMessageInvoker)[]>(ParseRoutes);
        if (!string.IsNullOrEmpty(replacementServer))
        {
            _replacementServer = ParseServerUrl(replacementServer) ?? throw new UserFacingException(
                $"{ServerVariable} is '{replacementServer}', which is not the URL of a server. Use a URL such as http://127.0.0.1:4700");
        }
    }

    private static BackendSettings CurrentBackendSettings => new()
    {
        Clock = Clock.Source,
        AppIds = [Secrets.Get("publisher-app-id")],
        GetSecret = Secrets.Get,
        Experiments = Resources.ReadText("Data/experiments") ?? "{}",
        Products = Resources.ReadText("Data/StandaloneCatalogProduction")!,
        FindPageTexts = static language => Resources.ReadText($"texts/pages/{language}"),
        HasDeveloperAccess = true,
    };

    /// <summary>
    /// Creates a routing handler and uses it for all web requests. If no route leads to the real network, the game always counts as online.
    /// </summary>
    public static ServerRoutingHandler Install(string dataFolder)
    {
        var routeTable = Resources.ReadText("Data/servers") ?? throw new InvalidOperationException("The data file 'servers' is missing.");
        var replacementServer = System.Environment.GetEnvironmentVariable(ServerVariable);
        var handler = new ServerRoutingHandler(routeTable, replacementServer, dataFolder, static () => SharedHttp.Network);
        SharedHttp.Handler = handler;

        // Routes with the target "unchanged" lead to the real network.
        var usesRealNetwork = routeTable.Contains("\"unchanged\"", StringComparison.Ordinal);
        Reachability.SimulatedConnection = usesRealNetwork ? null : NetworkKind.LocalNetwork;
        return handler;
    }

    /// <summary>
    /// Returns the program's own copy of a web page, or null if it has none. Used if the page's server is slow or returns an error.
    /// </summary>
    public static async Task<string?> ReadEmbeddedPage(Uri url, string language)
    {
        using var backend = new BackendState(CurrentBackendSettings);
        using var client = new HttpClient(backend.CreateHandler());
        client.DefaultRequestHeaders.TryAddWithoutValidation("Accept-Language", language);
        using var response = await client.GetAsync(url);
        // The embedded backend serves its pages as plain text, and its other responses as JSON.
        var isPage = response is { IsSuccessStatusCode: true, Content.Headers.ContentType.MediaType: "text/plain" };
        return isPage ? await response.Content.ReadAsStringAsync() : null;
    }

    /// <summary>Warms up the embedded backend on another thread, so that the first request is fast.</summary>
    public void WarmUp()
    {
        if (_replacementServer == null && _routeTable.Contains("\"embedded\"", StringComparison.Ordinal))
        {
            _ = Task.Run(static () => BackendState.WarmUp(CurrentBackendSettings));
        }
    }

    /// <summary>Returns whether requests to the URL go to the real network.</summary>
    public bool UsesRealNetwork(Uri url)
    {
        using var parsedTable = JsonDocument.Parse(_routeTable);
        var matchingRows = parsedTable.RootElement.EnumerateObject().Where(row => Matches(row.Name, url));

        // If no pattern matches, the target is undefined.
        var target = matchingRows.OrderByDescending(static row => row.Name.Length).FirstOrDefault().Value;
        return target.ValueKind == JsonValueKind.String && target.GetString() == "unchanged";
    }

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        if (Reachability.IsForcedOffline)
        {
            throw new HttpRequestException(HttpRequestError.NameResolutionError, "The network is disconnected.");
        }

        var url = request.RequestUri!;
        var route = Array.Find(_routes.Value, route => Matches(route.Pattern, url));

        // If no pattern matches, the search returns a route without an invoker.
        if (route.Invoker == null)
        {
            throw new HttpRequestException(HttpRequestError.NameResolutionError, $"The data file 'servers' has no row for {url.Host}.");
        }

        return route.Invoker.SendAsync(request, cancellationToken);
    }

    protected override void Dispose(bool disposing)
    {
        _embeddedBackend?.Dispose();
        base.Dispose(disposing);
    }

    /// <summary>
    /// Returns whether a pattern such as "quenza.example/session" applies to a URL. It also applies to subdomains of the host and to paths
    /// below the path.
    /// </summary>
    private static bool Matches(string pattern, Uri url)
    {
        if (pattern == "*")
        {
            return true;
        }

        // The delimiters ensure that only whole parts of the host and the path match.
        var delimitedUrl = $".{url.Host}{url.AbsolutePath}/";
        var matchIndex = delimitedUrl.IndexOf($".{pattern}/", StringComparison.Ordinal);

        // A pattern begins with a host, so it must not match within the path.
        return matchIndex >= 0 && matchIndex < url.Host.Length;
    }

    private static Uri? ParseServerUrl(string? text)
    {
        var isWebUrl = Uri.TryCreate(text, UriKind.Absolute, out var url) && url.Scheme is "http" or "https";
        return isWebUrl ? url : null;
    }

    /// <summary>Parses the route table. The longest patterns come first, because the most specific pattern applies.</summary>
    private (string Pattern, HttpMessageInvoker Invoker)[] ParseRoutes()
    {
        try
        {
            using var table = JsonDocument.Parse(_routeTable);
            return
            [
                .. table.RootElement.EnumerateObject()
                    .Select(row => (row.Name, new HttpMessageInvoker(CreateHandler(row.Value.GetString()), disposeHandler: false)))
                    .OrderByDescending(static row => row.Name.Length),
            ];
        }
        catch (Exception e)
        {
            // Callers see only a failed connection, so the cause is logged here.
            EngineConsole.LogException(e);
            throw;
        }
    }

    /// <param name="target">"embedded", "unchanged" or the URL of a server.</param>
    private HttpMessageHandler CreateHandler(string? target)
    {
        if (target == "unchanged")
        {
            return _createNetworkHandler();
        }

        // If the environment variable in ServerVariable is set, its server replaces the embedded backend.
        if (target == "embedded")
        {
            return _replacementServer == null
                ? CreateEmbeddedHandler()
                : new RemoteBackendHandler(_replacementServer, _createNetworkHandler());
        }

        var server = ParseServerUrl(target) ?? throw new InvalidDataException(
            $"The data file 'servers' contains '{target}', which is neither 'embedded' nor 'unchanged' nor a URL.");
        return new RemoteBackendHandler(server, _createNetworkHandler());
    }

    private HttpMessageHandler CreateEmbeddedHandler()
    {
        _embeddedBackend ??= new BackendState(CurrentBackendSettings with { File = Path.Combine(_dataFolder, "world.db") });
        return _embeddedBackend.CreateHandler();
    }
}
