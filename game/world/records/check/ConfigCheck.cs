using System.Diagnostics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Finds entries of the data files with which the game would go wrong, so that a designer is told before a player is.</summary>
public static class ConfigCheck
{
    /// <summary>What is wrong in the balance of the running game, each with its file and its id.</summary>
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

    /// <summary>What is wrong in the lessons.</summary>
    public static List<string> FindFaults(TutorialData[] lessons)
    {
        var faults = new FaultList();
        LessonCheck.Run(lessons, faults);
        KeyCheck.RunLessons(faults);
        return faults.All;
    }

    /// <summary>Tells developers what is wrong; players are spared the time.</summary>
    [Conditional("DEBUG")]
    public static void Report(ConfigData config) => FindFaults(config).ForEach(EngineConsole.LogError);

    [Conditional("DEBUG")]
    public static void Report(TutorialData[] lessons) => FindFaults(lessons).ForEach(EngineConsole.LogError);
}
