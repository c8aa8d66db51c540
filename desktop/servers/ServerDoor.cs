using System.Text.Json;
using Backend;
using Nexo;
using Vrelworks.Framework.Core.Infra;

namespace Orchado;

/// <summary>
/// Sends each request where the data file "servers" says for its host and path: "embedded" is the world inside this program, "unchanged" the
/// network, and an address a server that plays the world.
/// </summary>
internal sealed class ServerDoor : HttpMessageHandler
{
    /// <summary>Names a server that takes the place of the embedded world.</summary>
    public const string Variable = "ORCHADO_SERVERS";

    private readonly string _table;
    private readonly Uri? _server;
    private readonly string _dataFolder;
    private readonly Func<HttpMessageHandler> _network;
    private readonly Lazy<(string Address, HttpMessageInvoker Way)[]> _rows;
    private World? _world;

    /// <summary>Costs next to nothing: the first request reads the table and makes what it needs, on its own thread.</summary>
    public ServerDoor(string table, string? server, string dataFolder, Func<HttpMessageHandler> network)
    {
        (_table, _dataFolder, _network) = (table, dataFolder, network);
        _server = string.IsNullOrEmpty(server) ? null : AddressOf(server) ?? throw new PlainException(
            $"{Variable} is '{server}', which is no address of a server. Write it like this: http://127.0.0.1:4700");
        _rows = new Lazy<(string, HttpMessageInvoker)[]>(Read);
    }

    private static WorldSettings Settings => new()
    {
        Clock = Clock.Source,
        AppIds = [Secrets.Get("publisher-app-id")],
        Secret = Secrets.Get,
        Experiments = Resources.Text("Data/experiments") ?? "{}",
        Products = Resources.Text("Data/StandaloneCatalogProduction")!,
        Pages = static language => Resources.Text($"texts/pages/{language}"),
        HasControls = true,
    };

    /// <summary>Leads all that this program sends through a new door. While no server needs the network of this machine, it counts as online.</summary>
    public static ServerDoor Open(string dataFolder)
    {
        var table = Resources.Text("Data/servers") ?? throw new InvalidOperationException("The data file 'servers' is missing.");
        var door = new ServerDoor(table, System.Environment.GetEnvironmentVariable(Variable), dataFolder, static () => WebDoor.Network);
        WebDoor.Handler = door;
        Reachability.Replacement = table.Contains("\"unchanged\"", StringComparison.Ordinal) ? null : NetworkKind.LocalNetwork;
        return door;
    }

    /// <summary>A page for players as it lies in this program, for when its server is silent.</summary>
    public static async Task<string?> ReadOwnPage(Uri address, string language)
    {
        using var world = new World(Settings);
        using var reader = new HttpClient(world.CreateHandler());
        reader.DefaultRequestHeaders.TryAddWithoutValidation("Accept-Language", language);
        using var page = await reader.GetAsync(address);
        return page is { IsSuccessStatusCode: true, Content.Headers.ContentType.MediaType: "text/plain" } ? await page.Content.ReadAsStringAsync() : null;
    }

    /// <summary>Has the embedded world make itself ready on another thread before the first request comes.</summary>
    public void Prepare()
    {
        if (_server == null && _table.Contains("\"embedded\"", StringComparison.Ordinal))
        {
            _ = Task.Run(static () => World.Rehearse(Settings));
        }
    }

    /// <summary>Whether what is asked there goes to a server out in the network, unchanged.</summary>
    public bool IsReal(Uri address)
    {
        using var rows = JsonDocument.Parse(_table);
        return rows.RootElement.EnumerateObject().Where(row => IsFor(row.Name, address)).MaxBy(static row => row.Name.Length).Value is
            { ValueKind: JsonValueKind.String } way && way.GetString() == "unchanged";
    }

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        if (Reachability.IsCut)
        {
            throw new HttpRequestException(HttpRequestError.NameResolutionError, "The network has been taken away.");
        }

        var way = Array.Find(_rows.Value, row => IsFor(row.Address, request.RequestUri!)).Way
            ?? throw new HttpRequestException(HttpRequestError.NameResolutionError, $"The data file 'servers' has no row for {request.RequestUri!.Host}.");
        return way.SendAsync(request, cancellationToken);
    }

    protected override void Dispose(bool disposing)
    {
        _world?.Dispose();
        base.Dispose(disposing);
    }

    /// <summary>A row such as "quenza.example/session" is for all hosts below its host and all paths below its path.</summary>
    private static bool IsFor(string row, Uri address) =>
        row == "*" || ($".{address.Host}{address.AbsolutePath}/".IndexOf($".{row}/", StringComparison.Ordinal) is >= 0 and var at && at < address.Host.Length);

    private static Uri? AddressOf(string? text) => Uri.TryCreate(text, UriKind.Absolute, out var address) && address.Scheme is "http" or "https" ? address : null;

    /// <summary>The rows with the longest first, since the most exact one decides.</summary>
    private (string Address, HttpMessageInvoker Way)[] Read()
    {
        try
        {
            using var rows = JsonDocument.Parse(_table);
            return
            [
                .. rows.RootElement.EnumerateObject()
                    .Select(row => (row.Name, new HttpMessageInvoker(WayTo(row.Value.GetString()), disposeHandler: false)))
                    .OrderByDescending(static row => row.Name.Length),
            ];
        }
        catch (Exception e)
        {
            // Whoever sends sees only that there is no connection.
            EngineConsole.LogException(e);
            throw;
        }
    }

    private HttpMessageHandler WayTo(string? name) => name switch
    {
        "embedded" when _server == null => (_world ??= CreateWorld()).CreateHandler(),
        "embedded" => new ServerHandler(_server, _network()),
        "unchanged" => _network(),
        _ => new ServerHandler(
            AddressOf(name) ?? throw new InvalidDataException($"The data file 'servers' says '{name}', which is neither 'embedded' nor 'unchanged' nor an address."),
            _network()),
    };

    private World CreateWorld() => new(Settings with { File = Path.Combine(_dataFolder, "world.db") });

}
