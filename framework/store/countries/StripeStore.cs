namespace Vrelworks.Framework.Services.IAP.Standalone;

public static class StripeStore
{
    /// <summary>The name that identifies the store for card payments when it is registered with the shop.</summary>
    public const string Name = "StripeStore";
}
