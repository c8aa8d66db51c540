namespace Outside.Social;

/// <summary>A request from the player to friends on the social network.</summary>
/// <param name="To">The IDs of the recipients. If null or empty, the player chooses them.</param>
/// <param name="Filters">Who can be chosen, such as "app_non_users".</param>
/// <param name="ExcludedIds">The IDs of people who cannot be chosen.</param>
/// <param name="MaximumRecipients">The maximum number of recipients, or null for no limit.</param>
/// <param name="Data">Data for the program that receives the request.</param>
public sealed record SocialRequest(
    string? Message,
    IReadOnlyList<string>? To = null,
    IReadOnlyList<object>? Filters = null,
    IReadOnlyList<string>? ExcludedIds = null,
    int? MaximumRecipients = null,
    string? Data = null,
    string? Title = null);

/// <summary>Describes whether a request to friends was sent, and to whom.</summary>
/// <param name="To">The IDs of the people who have received the request.</param>
public sealed record SocialRequestResult(bool IsCancelled = false, string? Error = null, IReadOnlyList<string>? To = null);
