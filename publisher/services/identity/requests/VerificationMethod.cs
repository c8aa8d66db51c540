namespace Quenza.Qdk.Services.Identity;

/// <summary>Specifies what the service sends to verify an e-mail address.</summary>
public enum VerificationMethod
{
    Code = 0,
    Link = 1,
}
