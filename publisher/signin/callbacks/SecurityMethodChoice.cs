namespace Quenza.Authentication;

/// <summary>The method that a player chooses to pass a security challenge.</summary>
public enum SecurityMethodChoice
{
    Facebook = 0,
    EmailAuth = 1,
    EmailPassword = 2,
    Captcha = 3,
}
