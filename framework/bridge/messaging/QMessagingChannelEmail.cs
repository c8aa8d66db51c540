using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The player's e-mail address and the language of their e-mails, which is the game's language by default.</summary>
public class QMessagingChannelEmail(string? email, string? locale = null)
{
    public string? Email => email;

    public string Locale { get; } = locale ?? ApplicationInfo.CurrentLocale;

    /// <summary>Whether the player has opted out of e-mails, or null if they have not decided.</summary>
    public bool? OptOut { get; set; }

    public QMessagingChannelEmailRequestData CreateRequest() => new(Email, Locale) { OptOut = OptOut is { } optOut ? optOut ? 1 : 0 : null };
}
