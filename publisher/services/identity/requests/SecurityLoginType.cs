namespace Quenza.Qdk.Services.Identity;

/// <summary>The method that a player uses to pass a security challenge.</summary>
public enum SecurityLoginType
{
    QuenzaEmailAuth = 0,
    QuenzaEmailPassword = 1,
    Facebook = 2,
    Captcha = 3,
    QuenzaEmailToken = 4,
}
