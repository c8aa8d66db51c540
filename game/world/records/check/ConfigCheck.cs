namespace Vrelworks.Orchado;

/// <summary>
/// Finds errors in the data files that would cause problems in the game, so that designers notice them before players do.
/// </summary>
public static class ConfigCheck
{
    /// <summary>Returns the errors in the balance data of the running game and in the lessons. This takes about 0.1 seconds.</summary>
    public static List<string> FindErrors()
    {
        try
        {
            // The lessons are read again, because a lesson that has started contains the positions of its targets in the current window.
            return [.. FindErrors(ConfigUtils.config), .. FindErrors(TutorialFactory.Create())];
        }
        catch (Exception e) when (e is FormatException or FileNotFoundException)
        {
            return [e.Message];
        }
    }

    /// <summary>Returns the errors in the balance data. Each message names the file and the entry.</summary>
    public static List<string> FindErrors(ConfigData config)
    {
        var errors = new DataErrorList();
        UnknownKeyCheck.Run(errors);
        CropCheck.Run(config, errors);
        ShopItemCheck.Run(config, errors);
        MiscellaneousCheck.Run(config, errors);
        PlayerCheck.Run(config, errors);
        OrderCheck.Run(config, errors);
        return errors.All;
    }

    /// <summary>Returns the errors in the tutorial lessons.</summary>
    public static List<string> FindErrors(TutorialData[] lessons)
    {
        var errors = new DataErrorList();
        UnknownKeyCheck.RunLessons(errors);
        LessonCheck.Run(lessons, errors);
        return errors.All;
    }
}
