using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Tells the player why something cannot be done. The state stays as it is.</summary>
public static class Refusals
{
    private const string Title = "Info";

    public static void NotEnoughGold()
    {
        EngineConsole.Log("Don't have enough currency.");
        Popup.Tell(Title, "not enough gold!");
    }

    public static void NotEnoughResources() => Popup.Tell(Title, "not enough resources");

    /// <param name="size">How many fields the thing takes: they must lie side by side, which free ones often do not.</param>
    public static void NoEmptySpace(IntVector2 size)
    {
        const string Reason = "Cannot place new item on to grid. There is no empty space.";
        EngineConsole.Log(Reason);
        Popup.Tell(new Notice(Title, Reason) { Fields = size });
    }
}
