namespace Vrelworks.Framework.Services.Compliance;

/// <summary>What the player has said to a consent; stored as its number.</summary>
public enum ConsentStatus
{
    NoResponse = 0,
    Accept = 1,
    Deny = 2,
}
