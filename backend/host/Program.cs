using System.Text.Json;
using Backend;
using Backend.Host;

if (new StartOptions().Read(args) is not { } options)
{
    Console.Error.WriteLine("Write: dotnet run --project backend/host -- [--port 4700] [--data FILE] [--developer]");
    return 1;
}

var pages = Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "assets/texts/pages")).ToDictionary(static file => Path.GetFileNameWithoutExtension(file));
var secrets = JsonSerializer.Deserialize<Dictionary<string, string>>(Data("secrets"))!;
using var world = new BackendState(new BackendSettings
{
    File = options.File,
    AppIds = [Secret("publisher-app-id")],
    Secret = Secret,
    Experiments = Data("experiments"),
    Products = Data("StandaloneCatalogProduction"),
    Pages = language => pages.TryGetValue(language, out var file) ? File.ReadAllText(file) : null,
    HasControls = options.HasControls,
});
await using var server = await BackendServer.Start(world, options.Port);
Console.WriteLine($"The world answers at {server.Address} and, by HTTP/2, at {server.SecondAddress}");
Console.WriteLine($"Play with it: ORCHADO_SERVERS={server.Address.GetLeftPart(UriPartial.Authority)}");
await server.WaitForEnd();
return 0;

string Data(string name) => File.ReadAllText(Path.Combine(AppContext.BaseDirectory, $"assets/data/{name}.json"));

// The same environment variables as in the game replace them.
string Secret(string name) => Environment.GetEnvironmentVariable($"ORCHADO_{name.ToUpperInvariant().Replace('-', '_')}") ?? secrets[name];
