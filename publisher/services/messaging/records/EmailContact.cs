using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>Where a player gets his e-mail.</summary>
public class EmailContact(Qid id, string email, string locale)
{
    public Qid Id { get; } = id;

    public string Email { get; } = email;

    public string Locale { get; } = locale;
}

/// <summary>Whether a player has shown that an address is his.</summary>
public class GetEmailVerificationStatusResponse(bool verified, string email, bool verificationInProgress, string? newEmail)
{
    public bool Verified { get; } = verified;

    public string Email { get; } = email;

    public bool VerificationInProgress { get; } = verificationInProgress;

    /// <summary>The address that takes the place of the present one once it is verified.</summary>
    public string? NewEmail { get; } = newEmail;
}

/// <summary>How campaigns stand, by their ids.</summary>
public class GetCampaignStatusResponse(IReadOnlyDictionary<string, int>? campaignsStatus)
{
    public IReadOnlyDictionary<string, int>? campaignsStatus { get; } = campaignsStatus;
}
