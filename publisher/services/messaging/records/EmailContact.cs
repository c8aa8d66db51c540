using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>A player's e-mail address and language.</summary>
public class EmailContact(Qid id, string email, string locale)
{
    public Qid Id { get; } = id;

    public string Email { get; } = email;

    public string Locale { get; } = locale;
}

/// <summary>The verification status of the player's e-mail address.</summary>
public class GetEmailVerificationStatusResponse(bool verified, string email, bool verificationInProgress, string? newEmail)
{
    public bool Verified { get; } = verified;

    public string Email { get; } = email;

    public bool VerificationInProgress { get; } = verificationInProgress;

    /// <summary>The new address that will replace the current one after verification, or null if there is none.</summary>
    public string? NewEmail { get; } = newEmail;
}

/// <summary>The status of each campaign, keyed by campaign ID.</summary>
public class GetCampaignStatusResponse(IReadOnlyDictionary<string, int>? campaignsStatus)
{
    public IReadOnlyDictionary<string, int>? campaignsStatus { get; } = campaignsStatus;
}
