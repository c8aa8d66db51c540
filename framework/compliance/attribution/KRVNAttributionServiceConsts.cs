namespace Vrelworks.Framework.Services.Compliance;

public enum KRVNAttributionStatus
{
    NotAttributed = 0,
    Attributed = 1,
}

/// <summary>The version of the attribution system that an installation started with.</summary>
public enum KRVNAttributionSystemVersion
{
    Version1 = 1,
    Version2 = 2,
}

/// <summary>The component that reports conversion values to the platform's ad-network attribution.</summary>
public enum IOS14SKANManagedByProvider
{
    VX_CUSTOM = 1,
    ADJUST = 2,
}

/// <summary>Constants of the attribution service: persistence keys, setting names and default values.</summary>
public static class KRVNAttributionServiceConsts
{
    public const string SdkVersion = "4.4.1";
    public const string PersistencyAppAttributionData = "krvn-attribution-app-data";

    /// <summary>The date assumed for installations that are older than the attribution system: 1 January 2016, in Unix seconds.</summary>
    public const long DefaultAttributionTimestamp = 1451606400;
    public const KRVNAttributionSystemVersion CurrentAttributionSystemVersion = KRVNAttributionSystemVersion.Version2;

    public static class Context
    {
        public const string Name = "ctx/core-attribution";
        public const string KeySKANAttributionWindowTimeLimit = "skan-attr-window-time-limit";
        public const string KeySKANCustomEventMap = "skan-custom-event-map";
        public const string IOS14SKANManagedBy = "core-attribution/ios14skanmanagedby";
    }
}
