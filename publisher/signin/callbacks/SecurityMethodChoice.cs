namespace Quenza.Authentication;

/// <summary>The method with which a player passes a security challenge.</summary>
public enum SecurityMethodChoice
{
    Facebook = 0,
    EmailAuth = 1,
    EmailPassword = 2,
    Captcha = 3,
}
