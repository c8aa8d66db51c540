namespace Vrelworks.Framework.Services.IAP.Standalone;

public static class StripeStore
{
    /// <summary>The name under which the card store is registered.</summary>
    public const string Name = "StripeStore";
}
