using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Finds unknown keys in the data files. The game would ignore a misspelt key without an error, and use the default value.
/// </summary>
internal static class KeyCheck
{
    /// <summary>Checks the balance data, including all A/B test variants, and the initial data of the player.</summary>
    public static void Run(FaultList errors)
    {
        var index = ConfigFactory.ReadVariants();
        var folders = index.variants.Values.Select(static variant => variant.folder).Prepend(index.defaultFolder).Distinct();
        foreach (var folder in folders)
        {
            foreach (var (kind, record) in ConfigFactory.Kinds)
            {
                Run(errors, $"{folder}/{kind}", record, Resources.Text(ConfigFactory.GetDataPath(folder, kind)));
            }
        }

        Run(errors, "player", typeof(PlayerData), Resources.Text("Data/player"));
    }

    public static void RunLessons(FaultList errors) => Run(errors, "tutorial", typeof(TutorialData[]), TutorialFactory.ReadText());

    private static void Run(FaultList errors, string file, Type record, string? text)
    {
        if (text == null)
        {
            return;
        }

        try
        {
            foreach (var (name, line) in RecordJson.FindUnknown(record, text))
            {
                errors.At($"{file}.json, line {line}").Demand(false, $"unknown key '{name}' is ignored");
            }
        }
        catch (FormatException e)
        {
            errors.At($"{file}.json").Demand(false, e.Message);
        }
    }
}
