namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The service that stores the guilds.</summary>
public enum QTrackGuildSource
{
    GuildsService = 0,
    Nakama = 1,
}

public enum QTrackGuildEnvironment
{
    Dev = 0,
    Stage = 1,
    Prod2 = 2,
}

/// <summary>Converts the enums of guild records to and from strings. Unknown strings and values become the first value.</summary>
public static class QTrackGuildEnumsHelper
{
    private static readonly string[] GuildSourceTexts = ["guilds_service", "nakama"];
    private static readonly string[] EnvironmentTexts = ["dev", "stage", "prod2"];

    public static QTrackGuildSource ParseGuildSource(string? text) => (QTrackGuildSource)Math.Max(0, Array.IndexOf(GuildSourceTexts, text));

    public static QTrackGuildEnvironment ParseGuildEnvironment(string? text) =>
        (QTrackGuildEnvironment)Math.Max(0, Array.IndexOf(EnvironmentTexts, text));

    internal static string ConvertGuildSource(QTrackGuildSource value) =>
        GuildSourceTexts.ElementAtOrDefault((int)value) ?? GuildSourceTexts[0];

    internal static string ConvertGuildEnvironment(QTrackGuildEnvironment value) =>
        EnvironmentTexts.ElementAtOrDefault((int)value) ?? EnvironmentTexts[0];
}
