using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Where a player gets his e-mail, in his language unless another one is given.</summary>
public class QMessagingChannelEmail(string? email, string? locale = null)
{
    public string? Email => email;

    public string Locale { get; } = locale ?? ApplicationInfo.CurrentLocale;

    /// <summary>Whether he wants none; left open unless it is set.</summary>
    public bool? OptOut { get; set; }

    public QMessagingChannelEmailRequestData CreateRequest() => new(Email, Locale) { OptOut = OptOut is { } optOut ? optOut ? 1 : 0 : null };
}
