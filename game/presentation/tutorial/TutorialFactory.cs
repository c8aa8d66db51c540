using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Loads the lessons.</summary>
public static class TutorialFactory
{
    private const string Path = "Data/tutorial";

    /// <summary>All lessons, with the places at which they point as the interface lies now.</summary>
    public static TutorialData[] Create()
    {
        var text = Resources.Text(Path) ?? throw new FileNotFoundException($"The data file '{Path}' is missing.");
        var placed = TutorialJsonParser.ReplaceUnknown(TutorialJsonParser.Parse(UiUtils.uiContext, text));
        return RecordJson.Read<TutorialData[]>(placed) ?? [];
    }
}
