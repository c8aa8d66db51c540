using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Finds unknown keys in the data files. The game would ignore a misspelt key without an error, and use the default value.
/// </summary>
internal static class UnknownKeyCheck
{
    /// <summary>
    /// Adds an error for each unknown key in the balance data, in its A/B test variants, and in the initial data of the player.
    /// </summary>
    public static void Run(DataErrorList errors)
    {
        var variantIndex = ConfigFactory.ReadVariants();
        var folders = variantIndex.variants.Values.Select(static variant => variant.folder).Prepend(variantIndex.defaultFolder).Distinct();
        foreach (var folder in folders)
        {
            foreach (var (fileName, dataType) in ConfigFactory.DataTypes)
            {
                CheckFile(errors, $"{folder}/{fileName}", dataType, Resources.ReadText(ConfigFactory.GetDataPath(folder, fileName)));
            }
        }

        CheckFile(errors, "player", typeof(PlayerData), Resources.ReadText("Data/player"));
    }

    public static void RunLessons(DataErrorList errors) => CheckFile(errors, "tutorial", typeof(TutorialData[]), TutorialFactory.ReadJson());

    private static void CheckFile(DataErrorList errors, string filePath, Type recordType, string? json)
    {
        if (json == null)
        {
            return;
        }

        try
        {
            foreach (var (name, line) in RecordJson.FindUnknown(recordType, json))
            {
                errors.ForEntry($"{filePath}.json, line {line}").AddError($"unknown key '{name}' is ignored");
            }
        }
        catch (FormatException e)
        {
            errors.ForEntry($"{filePath}.json").AddError(e.Message);
        }
    }
}
