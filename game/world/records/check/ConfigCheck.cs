using System.Diagnostics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Finds errors in the data files that would cause problems in the game, so that designers notice them before players do.
/// </summary>
public static class ConfigCheck
{
    /// <summary>Returns the errors in the balance data. Each message names the file and the entry.</summary>
    public static List<string> FindErrors(ConfigData config)
    {
        var errors = new DataErrorList();
        CropCheck.Run(config, errors);
        ShopItemCheck.Run(config, errors);
        MiscellaneousCheck.Run(config, errors);
        PlayerCheck.Run(config, errors);
        OrderCheck.Run(config, errors);
        UnknownKeyCheck.Run(errors);
        return errors.All;
    }

    /// <summary>Returns the errors in the tutorial lessons.</summary>
    public static List<string> FindErrors(TutorialData[] lessons)
    {
        var errors = new DataErrorList();
        LessonCheck.Run(lessons, errors);
        UnknownKeyCheck.RunLessons(errors);
        return errors.All;
    }

    /// <summary>Logs the errors in the balance data. Only debug builds run this check, because it takes time.</summary>
    [Conditional("DEBUG")]
    public static void LogErrors(ConfigData config) => FindErrors(config).ForEach(EngineConsole.LogError);

    /// <summary>Logs the errors in the lessons. Only debug builds run this check, because it takes time.</summary>
    [Conditional("DEBUG")]
    public static void LogErrors(TutorialData[] lessons) => FindErrors(lessons).ForEach(EngineConsole.LogError);
}
