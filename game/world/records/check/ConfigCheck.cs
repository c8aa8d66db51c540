using System.Diagnostics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Finds errors in the data files that would cause problems in the game, so that designers notice them before players do.
/// </summary>
public static class ConfigCheck
{
    /// <summary>Returns the errors in the balance data. Each text names the file and the entry.</summary>
    public static List<string> FindFaults(ConfigData config)
    {
        var errors = new FaultList();
        CropCheck.Run(config, errors);
        MakerCheck.Run(config, errors);
        RestCheck.Run(config, errors);
        OrderCheck.Run(config, errors);
        KeyCheck.Run(errors);
        return errors.All;
    }

    /// <summary>Returns the errors in the lessons of the tutorial.</summary>
    public static List<string> FindFaults(TutorialData[] lessons)
    {
        var errors = new FaultList();
        LessonCheck.Run(lessons, errors);
        KeyCheck.RunLessons(errors);
        return errors.All;
    }

    /// <summary>Logs the errors in the balance data. Only debug builds run this check, because it takes time.</summary>
    [Conditional("DEBUG")]
    public static void Report(ConfigData config) => FindFaults(config).ForEach(EngineConsole.LogError);

    /// <summary>Logs the errors in the lessons. Only debug builds run this check, because it takes time.</summary>
    [Conditional("DEBUG")]
    public static void Report(TutorialData[] lessons) => FindFaults(lessons).ForEach(EngineConsole.LogError);
}
