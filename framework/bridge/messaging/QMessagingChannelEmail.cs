using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The player's e-mail address and the language of their e-mails, which is the game's language by default.</summary>
public class QMessagingChannelEmail(string? email, string? locale = null)
{
    public string? Email => email;

    public string Locale { get; } = locale ?? ApplicationInfo.CurrentLocale;

    /// <summary>Whether the player has opted out of e-mails, or null if they have not decided.</summary>
    public bool? OptOut { get; set; }

    public QMessagingChannelEmailRequestData CreateRequest()
    {
        var request = new QMessagingChannelEmailRequestData(Email, Locale);
        if (OptOut != null)
        {
            request.OptOut = OptOut.Value ? 1 : 0;
        }

        return request;
    }
}
