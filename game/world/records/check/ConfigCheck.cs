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
        var faults = new FaultList();
        CropCheck.Run(config, faults);
        MakerCheck.Run(config, faults);
        RestCheck.Run(config, faults);
        OrderCheck.Run(config, faults);
        KeyCheck.Run(faults);
        return faults.All;
    }

    /// <summary>Returns the errors in the lessons of the tutorial.</summary>
    public static List<string> FindFaults(TutorialData[] lessons)
    {
        var faults = new FaultList();
        LessonCheck.Run(lessons, faults);
        KeyCheck.RunLessons(faults);
        return faults.All;
    }

    /// <summary>Logs the errors in the balance data. Only debug builds run this check, because it takes time.</summary>
    [Conditional("DEBUG")]
    public static void Report(ConfigData config) => FindFaults(config).ForEach(EngineConsole.LogError);

    /// <summary>Logs the errors in the lessons. Only debug builds run this check, because it takes time.</summary>
    [Conditional("DEBUG")]
    public static void Report(TutorialData[] lessons) => FindFaults(lessons).ForEach(EngineConsole.LogError);
}
