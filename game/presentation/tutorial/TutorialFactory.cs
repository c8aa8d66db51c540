using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Loads the lessons.</summary>
public static class TutorialFactory
{
    private const string Path = "Data/tutorial";

    /// <summary>All lessons, with the places at which they point as the interface lies now.</summary>
    public static TutorialData[] Create() => RecordJson.Read<TutorialData[]>(ReadText()) ?? [];

    /// <summary>The lessons as JSON, with places in place of names.</summary>
    internal static string ReadText()
    {
        var text = Resources.ReadText(Path) ?? throw new FileNotFoundException($"The data file '{Path}' is missing.");
        return TutorialJsonParser.ReplaceUnknown(TutorialJsonParser.Parse(UiUtils.uiContext, text));
    }
}
