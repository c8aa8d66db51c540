using System.Text.Json;

namespace Backend;

/// <summary>The web pages of the publisher and the studio, in the player's language if available, and otherwise in English.</summary>
internal sealed class PageService : SimulatorService
{
    private const string English = "en";

    private static readonly Dictionary<string, string> PagesByPath = new()
    {
        ["legal/terms-of-service"] = "terms",
        ["legal/en-US"] = "terms",
        ["privacy/policy"] = "privacy",
        ["privacy/en-US"] = "privacy",
        ["legal/ads"] = "ads",
        ["support"] = "support",
    };

    public PageService(BackendState state)
        : base(state)
    {
        foreach (var (path, page) in PagesByPath)
        {
            AddOperation("GET", path, request =>
            {
                var language = GetTextLanguage(request.HttpRequest.GetHeader("Accept-Language") ?? English);
                return Response.Text(GetText(page, language));
            });
        }
    }

    /// <summary>Returns the language code of the texts to display for an Accept-Language header.</summary>
    /// <remarks>
    /// Only the first language counts. For Chinese, its script determines whether the texts use simplified or traditional characters. If
    /// the header contains no script, the region determines it.
    /// </remarks>
    private static string GetTextLanguage(string acceptedLanguages)
    {
        var language = acceptedLanguages.Split(',', ';')[0].Trim();
        if (!language.StartsWith("zh", StringComparison.Ordinal))
        {
            return language.Split('-')[0];
        }

        if (language.Contains("Hans", StringComparison.Ordinal))
        {
            return "zh-CN";
        }

        var isTraditional = language.Contains("Hant", StringComparison.Ordinal) || language[^2..] is "TW" or "HK" or "MO";
        return isTraditional ? "zh-TW" : "zh-CN";
    }

    private string GetText(string page, string language) =>
        FindText(page, language) ?? FindText(page, English) ?? throw ServiceException.NotFound(page);

    private string? FindText(string page, string language)
    {
        var json = State.FindPageTexts(language);
        var texts = json == null ? null : JsonSerializer.Deserialize<Dictionary<string, string>>(json);
        return texts?.GetValueOrDefault(page);
    }
}
