namespace Outside.Social;

/// <summary>A request from player to player.</summary>
/// <param name="To">Who gets it; without any the player chooses.</param>
/// <param name="Filters">Who may be chosen, such as "app_non_users".</param>
/// <param name="Excluded">Who may not.</param>
/// <param name="Most">How many may be chosen.</param>
/// <param name="Data">For the program that gets it.</param>
public sealed record SocialRequest(
    string? Message,
    IReadOnlyList<string>? To = null,
    IReadOnlyList<object>? Filters = null,
    IReadOnlyList<string>? Excluded = null,
    int? Most = null,
    string? Data = null,
    string? Title = null);

/// <summary>How sending a request has ended.</summary>
/// <param name="To">Who has got it.</param>
public sealed record SocialRequestAnswer(bool IsCancelled = false, string? Error = null, IReadOnlyList<string>? To = null);
