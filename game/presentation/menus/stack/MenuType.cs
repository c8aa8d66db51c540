/*
 * Names the key under which MenuManager registers and opens each menu; it also checks Main and
 * InGame to decide where closing menus stops.
 */
namespace MenuSystem;

/// <summary>Identifies the game's menus.</summary>
public enum MenuType
{
    Main = 0,
    InGame = 1,
    ItemInfo = 2,
    Settings = 3,
    LevelUp = 4,
    Credits = 5,
    CustomPopup = 6,
    Building = 7,
    ItemDiscovered = 8,
    DecorationInfo = 9,
    Shop = 10,
    Storage = 11,
    ScreenshotShare = 12,
    AnimalInfo = 13,
    RewardedBoost = 14,
    StarterPack = 15,
    DailyChallenge = 16,
    BoosterPack = 17,
    PurchaseInformation = 18,
}
