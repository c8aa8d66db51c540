using System.Text.Json.Nodes;

namespace Backend;

/// <summary>The device on which a player receives push notifications.</summary>
internal sealed record Device(int ClientId, string Platform, string ProductId, string Token, string Locale);

/// <summary>A player's e-mail address, and the new address that will replace it once the player has confirmed the change.</summary>
internal sealed record EmailContact(string Email, string Locale, bool IsVerified = false, string? NewEmail = null);

/// <summary>Whether a player has opted out of marketing e-mail, for all apps together and for individual apps.</summary>
internal sealed record EmailPreferences(int Everywhere, Dictionary<string, AppEmailPreferences> Apps);

internal sealed record AppEmailPreferences(int OptOut, JsonObject? Categories = null);

/// <summary>A message in the game's inbox. The owner is the ID of the player who receives it, or empty if all players do.</summary>
internal sealed record InboxMessage(int Id, string Channel, string Owner, JsonObject Message);

internal sealed record InboxReadStatus(int Count, string Lastread);

/// <summary>A notification that was sent to a player.</summary>
internal sealed record Notification(string Channel, JsonObject Message, DateTimeOffset Sent);
