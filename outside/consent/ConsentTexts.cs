using System.Text.Json;
using Nexo;

namespace Outside.Consent;

/// <summary>
/// The texts of the simulated consent platform, in the device's language if available. The member names are keys of the text files.
/// </summary>
internal sealed record ConsentTexts
{
    private const string FallbackLanguage = "en";

    /// <summary>The two-letter code of the language.</summary>
    public required string Language { get; init; }

    public required string Practice { get; init; }

    public required string QuestionTitle { get; init; }

    public required string Question { get; init; }

    public required string ChoiceTitle { get; init; }

    public required string Essential { get; init; }

    public required string Statistics { get; init; }

    public required string Advertising { get; init; }

    public required string AcceptAll { get; init; }

    public required string DenyAll { get; init; }

    public required string Choose { get; init; }

    public required string Save { get; init; }

    public static ConsentTexts Load()
    {
        var text = Device.CanDisplayLanguage ? FindText(LanguageCode) : null;
        return JsonSerializer.Deserialize<ConsentTexts>(text ?? FindText(FallbackLanguage)!)!;
    }

    public string GetPurposeName(ConsentPurpose purpose) => purpose switch
    {
        ConsentPurpose.Essential => Essential,
        ConsentPurpose.Statistics => Statistics,
        _ => Advertising,
    };

    /// <summary>
    /// The language code in the names of the text files. For Chinese, it depends on whether the player uses simplified or traditional
    /// characters.
    /// </summary>
    private static string LanguageCode
    {
        get
        {
            if (Device.Language != "zh")
            {
                return Device.Language;
            }

            return Device.IsTraditionalChinese ? "zh-TW" : "zh-CN";
        }
    }

    private static string? FindText(string language) => Resources.ReadText($"texts/consent/{language}");
}
