using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows dialogs that explain why an action is not possible. Does not change the game's state.</summary>
public static class ErrorPopups
{
    private const string Title = "Info";
    private const string BrokeGuideSprite = "ui/guide-broke";
    private const string SorryGuideSprite = "ui/guide-sorry";

    public static void ShowNotEnoughGold()
    {
        EngineConsole.Log("Don't have enough currency.");
        Popup.ShowMessage(new Notice(Title, "not enough gold!")
        {
            SpeakerSprite = BrokeGuideSprite,
            SpeakerText = "I have looked twice. There was a moth.",
        });
    }

    public static void ShowNotEnoughResources() =>
        Popup.ShowMessage(new Notice(Title, "not enough resources")
        {
            SpeakerSprite = SorryGuideSprite,
            SpeakerText = "Not enough! Counting louder did not help.",
        });

    public static void ShowActiveBuildings() =>
        Popup.ShowMessage("Can't merge active buildings!", "Cannot merge buildings while they are crafting! Please try again later.");

    /// <param name="size">
    /// The size of the item in tiles. The free tiles must be adjacent, so there may be enough of them but in the wrong places.
    /// </param>
    public static void ShowNoEmptySpace(IntVector2 size)
    {
        const string Reason = "Cannot place new item on to grid. There is no empty space.";
        EngineConsole.Log(Reason);
        var speakerText = size == IntVector2.one ? "All taken! Merge two plants, or sell one." : "It needs this much space in one piece.";
        Popup.ShowMessage(new Notice(Title, Reason) { RequiredArea = size, SpeakerSprite = SorryGuideSprite, SpeakerText = speakerText });
    }
}
