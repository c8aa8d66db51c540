namespace Vrelworks.Framework.Services.Compliance;

public enum KRVNAttributionStatus
{
    NotAttributed = 0,
    Attributed = 1,
}

/// <summary>Which generation of the attribution an installation began with.</summary>
public enum KRVNAttributionSystemVersion
{
    Version1 = 1,
    Version2 = 2,
}

/// <summary>Who speaks to the platform's ad-network attribution.</summary>
public enum IOS14SKANManagedByProvider
{
    VX_CUSTOM = 1,
    ADJUST = 2,
}

/// <summary>The names that the attribution shares with its settings and with what it keeps.</summary>
public static class KRVNAttributionServiceConsts
{
    public const string SdkVersion = "4.4.1";
    public const string PersistencyAppAttributionData = "krvn-attribution-app-data";

    /// <summary>Stands for installations that are older than the attribution: the first day of 2016.</summary>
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
