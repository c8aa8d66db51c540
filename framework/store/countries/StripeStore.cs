namespace Vrelworks.Framework.Services.IAP.Standalone;

public static class StripeStore
{
    /// <summary>The name that identifies the card store when it is registered with the shop.</summary>
    public const string Name = "StripeStore";
}
