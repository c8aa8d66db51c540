namespace Quenza.Qdk.Services.Identity;

/// <summary>What the service sends to an e-mail address to find out whether it is the player's.</summary>
public enum VerificationMethod
{
    Code = 0,
    Link = 1,
}
