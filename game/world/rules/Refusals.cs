using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Tells the player why something cannot be done. The state stays as it is.</summary>
public static class Refusals
{
    private const float PopupHeight = 500;

    public static void NotEnoughGold()
    {
        EngineConsole.Log("Don't have enough currency.");
        Show("Info", "not enough gold!");
    }

    public static void NoEmptySpace()
    {
        const string Reason = "Cannot place new item on to grid. There is no empty space.";
        EngineConsole.Log(Reason);
        Show("Info", Reason);
    }

    /// <summary>Opens a popup with a text and one button that closes it.</summary>
    public static void Show(string title, string text) =>
        UiUtils.ShowCustomPopup(title, text, "", null, "okay", Main.GetInstance().menuManager.Pop, PopupHeight, true);
}
