using System.Text.Json;
using Nexo;

namespace Outside.Consent;

/// <summary>What the practice platform says, in the language of the device if it knows it.</summary>
internal sealed record ConsentTexts
{
    private const string Fallback = "en";

    /// <summary>Two letters.</summary>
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

    public static ConsentTexts Read() => JsonSerializer.Deserialize<ConsentTexts>((Device.CanDisplayLanguage ? Find(Code) : null) ?? Find(Fallback)!)!;

    public string Of(ConsentPurpose purpose) => purpose switch
    {
        ConsentPurpose.Essential => Essential,
        ConsentPurpose.Statistics => Statistics,
        _ => Advertising,
    };

    private static string Code => Device.Language != "zh" ? Device.Language
        : Device.Culture.Name.Contains("Hant", StringComparison.Ordinal) || Device.Country is "TW" or "HK" or "MO" ? "zh-TW" : "zh-CN";

    private static string? Find(string language) => Resources.ReadText($"texts/consent/{language}");
}
