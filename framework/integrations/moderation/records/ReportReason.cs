namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>Why a player may report somebody.</summary>
public readonly record struct ReportReason(string id, string text, string userText);

/// <summary>The kinds of reports in one language, by their ids.</summary>
public record ReportCategory(string? Locale, Dictionary<string, string> Categories);

/// <summary>Who reports, by which program.</summary>
public record ReportData(string UserId, string SdkVersion, string? QuenzaAppId);
