using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Finds keys that nobody reads. A misspelt one would leave the default in force, without a word.</summary>
internal static class KeyCheck
{
    /// <summary>Checks the balance of all variants, also of those that are not played, and with what a new player begins.</summary>
    public static void Run(FaultList faults)
    {
        var index = ConfigFactory.ReadVariants();
        foreach (var folder in index.variants.Values.Select(static variant => variant.folder).Prepend(index.defaultFolder).Distinct())
        {
            foreach (var (kind, record) in ConfigFactory.Kinds)
            {
                Run(faults, $"{folder}/{kind}", record, Resources.ReadText(ConfigFactory.GetDataPath(folder, kind)));
            }
        }

        Run(faults, "player", typeof(PlayerData), Resources.ReadText("Data/player"));
    }

    public static void RunLessons(FaultList faults) => Run(faults, "tutorial", typeof(TutorialData[]), TutorialFactory.ReadText());

    private static void Run(FaultList faults, string file, Type record, string? text)
    {
        try
        {
            foreach (var (name, line) in text == null ? [] : RecordJson.FindUnknown(record, text))
            {
                faults.At($"{file}.json, line {line}").Demand(false, $"nobody reads '{name}', so what it should set has its default");
            }
        }
        catch (FormatException e)
        {
            faults.At($"{file}.json").Demand(false, e.Message);
        }
    }
}
