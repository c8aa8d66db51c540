namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>A reason that players can choose for a report.</summary>
public readonly record struct ReportReason(string id, string text, string userText);

/// <summary>The names of the report categories in one language, keyed by category ID.</summary>
public record ReportCategory(string? Locale, Dictionary<string, string> Categories);

/// <summary>Identifies the player and the app in requests to the moderation backend.</summary>
public record ReportData(string UserId, string SdkVersion, string? QuenzaAppId);
