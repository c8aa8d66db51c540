using System.Text.Json.Nodes;

namespace Backend;

/// <summary>Where a player gets push notifications.</summary>
internal sealed record Device(int ClientId, string Platform, string ProductId, string Token, string Locale);

/// <summary>Where a player gets e-mail. A second address takes the place of the first once it is verified.</summary>
internal sealed record EmailContact(string Email, string Locale, bool IsVerified = false, string? NewEmail = null);

/// <summary>Whether a player refuses marketing e-mail: everywhere, and in single apps.</summary>
internal sealed record EmailChoice(int Everywhere, Dictionary<string, AppChoice> Apps);

internal sealed record AppChoice(int OptOut, JsonObject? Categories = null);

/// <summary>A message that a game shows to one player, or to all when it has no owner.</summary>
internal sealed record InboxMessage(int Id, string Channel, string Owner, JsonObject Message);

internal sealed record ReadStatus(int Count, string Lastread);

/// <summary>A notification on its way to a device.</summary>
internal sealed record Notification(string Channel, JsonObject Message, DateTimeOffset Sent);
