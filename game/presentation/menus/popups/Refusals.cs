using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows dialogs that explain why an action is not possible. Does not change the game's state.</summary>
public static class Refusals
{
    private const string Title = "Info";
    private const string EmptyPurse = "ui/guide-broke";
    private const string Sorry = "ui/guide-sorry";

    public static void NotEnoughGold()
    {
        EngineConsole.Log("Don't have enough currency.");
        Popup.Tell(new Notice(Title, "not enough gold!") { Speaker = EmptyPurse, Words = "I have looked twice. There was a moth." });
    }

    public static void NotEnoughResources() =>
        Popup.Tell(new Notice(Title, "not enough resources") { Speaker = Sorry, Words = "Not enough! Counting louder did not help." });

    public static void ActiveBuildings() =>
        Popup.Tell("Can't merge active buildings!", "Cannot merge buildings while they are crafting! Please try again later.");

    /// <param name="size">
    /// The size of the item in fields. The free fields must be adjacent, so there may be enough of them but in the wrong places.
    /// </param>
    public static void NoEmptySpace(IntVector2 size)
    {
        const string Reason = "Cannot place new item on to grid. There is no empty space.";
        EngineConsole.Log(Reason);
        var words = size == IntVector2.one ? "All taken! Merge two plants, or sell one." : "It wants this much room in one piece.";
        Popup.Tell(new Notice(Title, Reason) { Fields = size, Speaker = Sorry, Words = words });
    }
}
