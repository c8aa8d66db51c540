using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Turns the state of the game into the values that the menus show.</summary>
public static partial class UiUtils
{
    /// <summary>Refreshes all that is shown permanently.</summary>
    public static void UpdateContext()
    {
    }

    public static void UpdateStorage()
    {
    }

    public static void UpdateLevelUpInfoPanel()
    {
    }

    public static void UpdateDailyChallengeButton()
    {
    }

    /// <summary>A button without an action is not shown.</summary>
    public static void ShowCustomPopup(
        string title,
        string text,
        string button1Text,
        Action? option1,
        string button2Text,
        Action? option2,
        float popupHeight,
        bool showCloseButton)
    {
    }

    public static void ShowItemDiscoveredPopup(string name, Sprite? image)
    {
    }

    public static class Player
    {
        public static void UpdateGold()
        {
        }

        public static void UpdateXp()
        {
        }
    }
}
