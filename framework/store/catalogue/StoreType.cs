namespace Vrelworks.Framework.Services.IAP;

public enum StoreType
{
    QuenzaStore = 0,
    DirectPayAndroid = 1,
}

public static class StoreTypeExtensions
{
    /// <summary>Returns the name that the studio's servers use for the store.</summary>
    public static string ToStoreString(this StoreType storeType) => storeType switch
    {
        StoreType.QuenzaStore => "QUENZA_STORE",
        StoreType.DirectPayAndroid => "DIRECT_PAY_ANDROID",
        _ => throw new ArgumentException($"Unhandled store type: {storeType}", nameof(storeType)),
    };
}
