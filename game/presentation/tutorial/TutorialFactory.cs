using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Loads the tutorial lessons.</summary>
public static class TutorialFactory
{
    private const string Path = "Data/tutorial";

    /// <summary>Returns all lessons, with the current positions of the UI elements that they point at.</summary>
    public static TutorialData[] Create() => ConfigFactory.Parse<TutorialData[]>(Path, ReadJson());

    /// <summary>Returns the lessons as JSON, with the names of UI elements replaced by their positions.</summary>
    internal static string ReadJson()
    {
        var json = Resources.ReadText(Path) ?? throw new FileNotFoundException($"The data file '{Path}' is missing.");
        var parsed = TutorialJsonParser.Parse(UiUtils.uiContext, json);
        return TutorialJsonParser.ReplaceUnknown(parsed);
    }
}
