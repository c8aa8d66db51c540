using System.Text.Json;

namespace Backend;

/// <summary>The pages of publisher and studio that players can read, in their own language where there is one, else in English.</summary>
internal sealed class PageService : SimulatorService
{
    private const string English = "en";

    public PageService(BackendState world)
        : base(world)
    {
        foreach (var (path, page) in (ReadOnlySpan<(string, string)>)
            [
                ("legal/terms-of-service", "terms"),
                ("legal/en-US", "terms"),
                ("privacy/policy", "privacy"),
                ("privacy/en-US", "privacy"),
                ("legal/ads", "ads"),
                ("support", "support"),
            ])
        {
            On("GET", path, call => Response.Text(Find(page, LanguageOf(call.Request.Header("Accept-Language") ?? English))));
        }
    }

    /// <summary>Chinese is written in two ways.</summary>
    private static string LanguageOf(string wanted)
    {
        var language = wanted.Split(',', ';')[0].Trim();
        return !language.StartsWith("zh", StringComparison.Ordinal) ? language.Split('-')[0]
            : language.Contains("Hant", StringComparison.Ordinal) || language[^2..] is "TW" or "HK" or "MO" ? "zh-TW"
            : "zh-CN";
    }

    private string Find(string page, string language) =>
        (World.Pages(language) ?? World.Pages(English)) is { } pages
        && JsonSerializer.Deserialize<Dictionary<string, string>>(pages)!.GetValueOrDefault(page) is { } text
            ? text
            : throw ServiceException.Unknown(page);
}
