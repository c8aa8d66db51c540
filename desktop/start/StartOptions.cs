using Nexo;

namespace Orchado;

/// <summary>What the player asked for at the start: a data folder of his own, a link to open.</summary>
/// <param name="IsDeveloper">Lets the developers' key open the debug console.</param>
/// <param name="Answer">What the player only wants to know, in place of playing.</param>
internal sealed record StartOptions(string DataFolder, Uri? Link, bool IsDeveloper, string? Answer)
{
    public const string FolderVariable = "ORCHADO_DATA";

    private const string Help = $"""
        Orchado [--data FOLDER] [--developer] [LINK]

        --data FOLDER: plays the farm in this folder, not that in {FolderVariable} or in the system's usual one.
        --developer: opens a console at F12, and prints all that is logged.
        --version: tells the version.
        LINK: begins with orchado: or https: and leads to a place in the game.
        """;

    /// <summary>Reads the command line; the option wins over the environment, and that over the system's usual folder.</summary>
    public static StartOptions Read(string[] arguments)
    {
        var folder = Environment.GetEnvironmentVariable(FolderVariable);
        Uri? link = null;
        var isDeveloper = false;
        string? answer = null;
        for (var i = 0; i < arguments.Length; i++)
        {
            if (arguments[i] == "--data")
            {
                folder = arguments.ElementAtOrDefault(++i);
                if (string.IsNullOrWhiteSpace(folder) || folder.StartsWith('-'))
                {
                    throw new PlainException("Write the folder behind --data, for instance: --data my-farm") { IsTyped = true };
                }
            }
            else if (arguments[i] == "--developer")
            {
                isDeveloper = true;
            }
            else if (arguments[i] is "--help" or "--version")
            {
                answer ??= arguments[i] == "--help" ? Help : $"{Application.ProductName} {Application.Version}";
            }
            else if (arguments[i].StartsWith('-'))
            {
                throw new PlainException($"Orchado has no option '{arguments[i]}'. This lists them all: Orchado --help") { IsTyped = true };
            }
            else
            {
                link = DeepLinks.Read(arguments[i])
                    ?? throw new PlainException($"Orchado does not understand '{arguments[i]}'. It takes --data FOLDER and a link that begins with orchado: or https:")
                    {
                        // With a colon it may be a link, and who has clicked on one looks at no terminal.
                        IsTyped = !arguments[i].Contains(':'),
                    };
            }
        }

        var dataFolder = Path.TrimEndingDirectorySeparator(Path.GetFullPath(string.IsNullOrWhiteSpace(folder) ? UsualFolder() : folder));
        return new StartOptions(dataFolder, link, isDeveloper, answer);
    }

    private static string UsualFolder() => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Orchado");
}
