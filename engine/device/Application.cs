using System.Reflection;

namespace Nexo;

/// <summary>Information about the running program, and access to web links and the data folder.</summary>
public static class Application
{
    public const string PackageId = "com.quenza.orchadoa";

    /// <summary>The version of the stored data.</summary>
    /// <remarks>
    /// Increase this number once per release if the release stores data that earlier releases would lose, such as a new plant, level,
    /// record member or kind of entry. Earlier releases then show an error instead of the game and leave all data unchanged.
    /// </remarks>
    public const int DataVersion = 1;

    private const int MaxLinkLength = 8 << 10;

    private static readonly Assembly ProgramAssembly = typeof(Application).Assembly;

    public static string ProductName { get; } = ProgramAssembly.GetCustomAttribute<AssemblyProductAttribute>()!.Product;

    /// <summary>The version number, such as "1.4.2".</summary>
    public static string Version { get; } = ProgramAssembly.GetName().Version!.ToString(3);

    /// <summary>The version as a number that increases with each release, such as 10402 for "1.4.2".</summary>
    public static int VersionCode { get; } = GetVersionCode(ProgramAssembly.GetName().Version!);

    /// <summary>The path of the folder for persistent data, without a trailing separator. The folder exists.</summary>
    public static string DataFolder => GameLoop.Host.DataFolder;

    /// <summary>
    /// Opens a web page or a new e-mail in the player's default program. Returns false for any other link or if no program can open the
    /// link.
    /// </summary>
    public static bool OpenLink(string link)
    {
        if (link.Length > MaxLinkLength
            || !Uri.TryCreate(link, UriKind.Absolute, out var uri)
            || uri.Scheme is not ("https" or "http" or "mailto"))
        {
            EngineConsole.LogWarning("Cannot open a link because it is too long, or neither a web address nor an e-mail address.");
            return false;
        }

        return GameLoop.Host.OpenLink(uri);
    }

    /// <summary>Minimises the program, like the home button of a phone.</summary>
    public static void SendToBackground() => GameLoop.Host.Minimize();

    private static int GetVersionCode(Version version) => (version.Major * 10_000) + (version.Minor * 100) + version.Build;
}
