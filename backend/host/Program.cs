/*
 * Runs a backend as a console program: parses the options, loads the data files from the program's
 * folder and serves until the process is asked to stop. Invalid arguments end it with exit code 1
 * before any file is read.
 */
using System.Text.Json;
using Backend;
using Backend.Host;

if (new StartOptions().WithArguments(args) is not { } options)
{
    Console.Error.WriteLine("Usage: dotnet run --project backend/host -- [--port 4700] [--data FILE] [--developer]");
    return 1;
}

var pageFolder = Path.Combine(AppContext.BaseDirectory, "assets/texts/pages");
// Maps "en" to ".../en.txt", for example. Two files that differ only in extension would make this
// throw.
var pages = Directory.GetFiles(pageFolder).ToDictionary(static file => Path.GetFileNameWithoutExtension(file));
var secrets = JsonSerializer.Deserialize<Dictionary<string, string>>(ReadDataFile("secrets"))!;
using var backend = new BackendState(new BackendSettings
{
    File = options.File,
    AppIds = [GetSecret("publisher-app-id")],
    GetSecret = GetSecret,
    Experiments = ReadDataFile("experiments"),
    Products = ReadDataFile("StandaloneCatalogProduction"),
    FindPageTexts = language => pages.TryGetValue(language, out var file) ? File.ReadAllText(file) : null,
    HasDeveloperAccess = options.HasDeveloperAccess,
});
// Declared after the backend, so it is disposed first, while the backend its requests use still
// exists.
await using var server = await BackendServer.Start(backend, options.Port);
Console.WriteLine($"The backend is running at {server.Address} (HTTP/1.1) and {server.Http2Address} (HTTP/2).");
Console.WriteLine($"To use it in a game, set ORCHADO_SERVERS={server.Address.GetLeftPart(UriPartial.Authority)}");
await server.WaitForShutdown();
return 0;

string ReadDataFile(string name) => File.ReadAllText(Path.Combine(AppContext.BaseDirectory, $"assets/data/{name}.json"));

// Secrets can be overridden with the same environment variables as in the game.
string GetSecret(string name)
{
    // For example, "publisher-app-id" becomes "ORCHADO_PUBLISHER_APP_ID".
    var variable = $"ORCHADO_{name.ToUpperInvariant().Replace('-', '_')}";
    // Throws if neither source has the name.
    return Environment.GetEnvironmentVariable(variable) ?? secrets[name];
}
