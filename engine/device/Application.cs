using System.Reflection;

namespace Nexo;

/// <summary>What the running program is, where it keeps its files, and how it reaches other programs.</summary>
public static class Application
{
    public const string PackageId = "com.quenza.orchadoa";

    /// <summary>
    /// Has to rise, once for each release, when this one stores what earlier ones would lose: a new plant or level, a new member of a record,
    /// a new kind of entry. They say so then in place of playing, and leave all data as it is.
    /// </summary>
    public const int DataVersion = 1;

    private const int LongestLink = 8 << 10;

    private static readonly Assembly Program = typeof(Application).Assembly;

    public static string ProductName { get; } = Program.GetCustomAttribute<AssemblyProductAttribute>()!.Product;

    /// <summary>Such as "1.4.2".</summary>
    public static string Version { get; } = Program.GetName().Version!.ToString(3);

    /// <summary>The version as one number that grows with each release: 10402 for "1.4.2".</summary>
    public static int VersionCode { get; } = CodeOf(Program.GetName().Version!);

    /// <summary>Where the program keeps what must last; exists, without a trailing separator.</summary>
    public static string DataFolder => GameLoop.Host.DataFolder;

    /// <summary>Opens a web page or begins an e-mail in the player's own program for it. False without one, and for any other link.</summary>
    public static bool OpenLink(string link)
    {
        if (link.Length > LongestLink || !Uri.TryCreate(link, UriKind.Absolute, out var target) || target.Scheme is not ("https" or "http" or "mailto"))
        {
            EngineConsole.LogWarning("A link was not opened, because it is neither a web address nor an e-mail.");
            return false;
        }

        return GameLoop.Host.OpenLink(target);
    }

    /// <summary>Puts the program away, as the home key of a phone does.</summary>
    public static void SendToBackground() => GameLoop.Host.Minimize();

    private static int CodeOf(Version version) => (version.Major * 10_000) + (version.Minor * 100) + version.Build;
}
