using Nexo;

namespace Orchado;

/// <summary>What the player asked for at the start: a data folder of his own, a link to open.</summary>
/// <param name="IsDeveloper">Lets the developers' key open the debug console.</param>
internal sealed record StartOptions(string DataFolder, Uri? Link, bool IsDeveloper)
{
    public const string FolderVariable = "ORCHADO_DATA";

    /// <summary>Reads the command line; the option wins over the environment, and that over the system's usual folder.</summary>
    public static StartOptions Read(string[] arguments)
    {
        var folder = Environment.GetEnvironmentVariable(FolderVariable);
        Uri? link = null;
        var isDeveloper = false;
        for (var i = 0; i < arguments.Length; i++)
        {
            if (arguments[i] == "--data")
            {
                folder = ++i < arguments.Length ? arguments[i] : throw new PlainException("Write the folder behind --data, for instance: --data my-farm");
            }
            else if (arguments[i] == "--developer")
            {
                isDeveloper = true;
            }
            else
            {
                link = DeepLinks.Read(arguments[i])
                    ?? throw new PlainException($"Orchado does not understand '{arguments[i]}'. It takes --data FOLDER and a link that begins with orchado: or https:");
            }
        }

        return new StartOptions(Path.TrimEndingDirectorySeparator(Path.GetFullPath(string.IsNullOrWhiteSpace(folder) ? UsualFolder() : folder)), link, isDeveloper);
    }

    private static string UsualFolder() => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Orchado");
}
