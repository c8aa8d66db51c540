using Nexo;

namespace Orchado;

/// <summary>The options that the program was started with.</summary>
/// <param name="IsDeveloper">Whether F12 opens the developer console.</param>
/// <param name="TextToPrint">The text to show instead of starting the game, such as the version, or null to start it.</param>
internal sealed record StartOptions(string DataFolder, Uri? Link, bool IsDeveloper, string? TextToPrint)
{
    public const string FolderVariable = "ORCHADO_DATA";

    private const string Help = $"""
        Orchado [--data FOLDER] [--developer] [LINK]

        --data FOLDER: plays the farm in this folder. Without this option, {FolderVariable} or the system's default folder is used.
        --developer: opens the developer console with F12 and prints all log messages.
        --version: prints the version.
        LINK: opens a part of the game. It begins with orchado: or https:
        """;

    /// <summary>
    /// Parses the command line. The data folder is taken from the option --data, the environment variable ORCHADO_DATA or the system's
    /// default, in that order.
    /// </summary>
    public static StartOptions Read(string[] arguments)
    {
        var folder = Environment.GetEnvironmentVariable(FolderVariable);
        Uri? link = null;
        var isDeveloper = false;
        string? textToPrint = null;
        for (var i = 0; i < arguments.Length; i++)
        {
            switch (arguments[i])
            {
                case "--data":
                    i++;
                    folder = ReadFolder(arguments.ElementAtOrDefault(i));
                    break;
                case "--developer":
                    isDeveloper = true;
                    break;
                case "--help":
                    textToPrint ??= Help;
                    break;
                case "--version":
                    textToPrint ??= $"{Application.ProductName} {Application.Version}";
                    break;
                default:
                    link = ReadLink(arguments[i]);
                    break;
            }
        }

        if (string.IsNullOrWhiteSpace(folder))
        {
            folder = GetDefaultFolder();
        }

        var dataFolder = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder));
        return new StartOptions(dataFolder, link, isDeveloper, textToPrint);
    }

    private static string ReadFolder(string? argument)
    {
        if (string.IsNullOrWhiteSpace(argument) || argument.StartsWith('-'))
        {
            throw new UserFacingException("The option --data needs a folder, for example: --data my-farm") { IsCommandLineError = true };
        }

        return argument;
    }

    private static Uri ReadLink(string argument)
    {
        if (argument.StartsWith('-'))
        {
            throw new UserFacingException($"Orchado has no option '{argument}'. To list all options, run: Orchado --help")
            {
                IsCommandLineError = true,
            };
        }

        if (DeepLinks.Parse(argument) is { } link)
        {
            return link;
        }

        throw new UserFacingException(
            $"Orchado cannot open '{argument}'. A link has to begin with orchado: or https:, and a folder needs the option --data.")
        {
            // Text with a colon may be a link that the player has clicked. They would not see an error in a terminal.
            IsCommandLineError = !argument.Contains(':'),
        };
    }

    private static string GetDefaultFolder() => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Orchado");
}
