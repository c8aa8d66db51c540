namespace Quenza.Qdk.Services.Identity;

/// <summary>How a password was created. The service uses these exact names.</summary>
public enum PasswordType
{
    KBX_AUTOGEN = 0,
    KBX_DEVICE = 1,
    KBX_CUSTOM = 2,
    TALLY_TEMP = 3,
    TALLY_USER = 4,
}
