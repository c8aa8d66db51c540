namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The player's decision about a consent. Stored as a number.</summary>
public enum ConsentStatus
{
    NoResponse = 0,
    Accept = 1,
    Deny = 2,
}

/// <summary>The extent of the player's consent. Stored as a number.</summary>
public enum ConsentDetail
{
    None = 0,
    AcceptedAll = 1,
    DeniedAll = 2,
    PartiallyAccepted = 3,
}

public class ConsentChangedEventArgs(ConsentStatus consent, ConsentDetail detail) : EventArgs
{
    public ConsentStatus Consent { get; set; } = consent;

    public ConsentDetail Detail { get; set; } = detail;
}

public static class ConsentStatusExtension
{
    public const ConsentStatus BeginValue = ConsentStatus.NoResponse;
    public const ConsentStatus EndValue = ConsentStatus.Deny;

    public static int ToInt(this ConsentStatus status) => (int)status;

    /// <summary>
    /// Converts a stored number to a <see cref="ConsentStatus"/>. If the number is invalid, returns false and
    /// <see cref="ConsentStatus.NoResponse"/>.
    /// </summary>
    public static bool TryToConsentStatus(this int value, out ConsentStatus status)
    {
        var isKnown = value is >= (int)BeginValue and <= (int)EndValue;
        status = isKnown ? (ConsentStatus)value : ConsentStatus.NoResponse;
        return isKnown;
    }
}

public static class ConsentDetailExtension
{
    public const ConsentDetail BeginValue = ConsentDetail.None;
    public const ConsentDetail EndValue = ConsentDetail.PartiallyAccepted;

    public static int ToInt(this ConsentDetail detail) => (int)detail;

    /// <summary>
    /// Converts a stored number to a <see cref="ConsentDetail"/>. If the number is invalid, returns false and
    /// <see cref="ConsentDetail.None"/>.
    /// </summary>
    public static bool TryToConsentDetail(this int value, out ConsentDetail detail)
    {
        var isKnown = value is >= (int)BeginValue and <= (int)EndValue;
        detail = isKnown ? (ConsentDetail)value : ConsentDetail.None;
        return isKnown;
    }

    /// <summary>Returns <see cref="ConsentStatus.Accept"/> only if the player has accepted everything.</summary>
    public static ConsentStatus ToConsentStatus(this ConsentDetail detail) => detail switch
    {
        ConsentDetail.None => ConsentStatus.NoResponse,
        ConsentDetail.AcceptedAll => ConsentStatus.Accept,
        _ => ConsentStatus.Deny,
    };

    public static string? ToAnalyticsEvent(this ConsentDetail detail) => detail switch
    {
        ConsentDetail.None => null,
        ConsentDetail.AcceptedAll => ComplianceServiceConsts.Analytics.AcceptedAll,
        ConsentDetail.DeniedAll => ComplianceServiceConsts.Analytics.DeniedAll,
        ConsentDetail.PartiallyAccepted => ComplianceServiceConsts.Analytics.PartiallyAccepted,
        _ => throw new ArgumentOutOfRangeException(
            nameof(detail), $"Unhandled ConsentDetail {detail} that cannot convert to analytics event."),
    };
}
