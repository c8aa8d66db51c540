using System.Globalization;
using System.Text.Json;
using Backend;
using Backend.Host;

// dotnet run --project backend/host -- [--port 4700] [--data FILE] [--developer]
var port = int.Parse(ValueOf("--port") ?? "4700", CultureInfo.InvariantCulture);
var pages = Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "assets/texts/pages")).ToDictionary(static file => Path.GetFileNameWithoutExtension(file));
var secrets = JsonSerializer.Deserialize<Dictionary<string, string>>(Data("secrets"))!;
using var world = new World(new WorldSettings
{
    File = ValueOf("--data"),
    AppIds = [Secret("publisher-app-id")],
    Secret = Secret,
    Experiments = Data("experiments"),
    Products = Data("StandaloneCatalogProduction"),
    Pages = language => pages.TryGetValue(language, out var file) ? File.ReadAllText(file) : null,
    HasControls = args.Contains("--developer"),
});
await using var server = await WorldServer.Start(world, port);
Console.WriteLine($"The world answers at {server.Address} and, by HTTP/2, at {server.SecondAddress}");
Console.WriteLine($"Play with it: ORCHADO_SERVERS={server.Address.GetLeftPart(UriPartial.Authority)}");
await server.WaitForEnd();

string Data(string name) => File.ReadAllText(Path.Combine(AppContext.BaseDirectory, $"assets/data/{name}.json"));

string? ValueOf(string name) => Array.IndexOf(args, name) switch
{
    < 0 => null,
    var at when at + 1 < args.Length && !args[at + 1].StartsWith('-') => args[at + 1],
    _ => throw new ArgumentException($"Write a value behind {name}."),
};

// The same environment variables as in the game replace them.
string Secret(string name) => Environment.GetEnvironmentVariable($"ORCHADO_{name.ToUpperInvariant().Replace('-', '_')}") ?? secrets[name];
