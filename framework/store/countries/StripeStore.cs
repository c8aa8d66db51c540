namespace Vrelworks.Framework.Services.IAP.Standalone;

public static class StripeStore
{
    /// <summary>Under which the store that takes cards is known.</summary>
    public const string Name = "StripeStore";
}
