using Vrelworks.Framework.Core.Context;

namespace Vrelworks.Orchado;

/// <summary>Provides the balance data of the running game.</summary>
public static class ConfigUtils
{
    private const string ContextName = "config_context";
    private const string DataKey = "config_data";
    private static readonly CachedContextObject<ConfigData> Config = new(ContextName, DataKey, LoadConfig);

    /// <summary>The balance data. It is loaded on first access.</summary>
    public static ConfigData config => Config.Value;

    /// <summary>
    /// Loads the tutorial lessons, and marks those that the player has completed. Must be called after the menus have been created, because
    /// lessons refer to positions of UI elements.
    /// </summary>
    public static void InitTutorialData()
    {
        config.tutorials = TutorialFactory.Create();
        foreach (var (id, isCompleted) in PlayerUtils.game.player.tutorialData ?? [])
        {
            var lesson = Array.Find(config.tutorials, lesson => lesson.id == id);
            if (lesson != null)
            {
                lesson.isCompleted = isCompleted;
            }
        }
    }

    private static ConfigData LoadConfig()
    {
        var loaded = ConfigFactory.Create(GameServices.GetDB().GetString("data_ab", null));
        ContextBuilder.Create().BeginContext(ContextName).PutData(DataKey, loaded);
        return loaded;
    }
}
