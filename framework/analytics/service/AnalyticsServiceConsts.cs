/*
 * Defines the run modes of the attribution provider and the strings under which settings and the
 * saved provider choice are looked up. Lookups use the string values, so changing a value cuts off
 * existing settings or saved data, while renaming a constant does not.
 */
namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Determines whether the attribution provider runs on platforms where players must give permission to be tracked.</summary>
public enum ATTAttributionAdapterRunMode
{
    /// <summary>
    /// Runs the provider on all platforms once the age gate is passed, without checking the
    /// tracking permission in AddActiveAttributionAdapter.
    /// </summary>
    Normal = 0,
    /// <summary>
    /// On iOS, needs an authorized tracking permission. The editor gets a mock adapter instead, and
    /// other platforms run the provider.
    /// </summary>
    Off = 1,
    /// <summary>
    /// Like RunDisabled, keeps the provider from being added on iOS even with permission, but not
    /// on other platforms.
    /// </summary>
    RunOffline = 2,
    RunDisabled = 3,
}

public static class AnalyticsServiceConsts
{
    public const string SdkVersion = "4.17.0";
    public const string ServiceModuleName = "ANALYTICS-API";
    public const string EventIdMapping = "id_mapping";
    public const ATTAttributionAdapterRunMode ATTAttributionRunModeDefaultValue = ATTAttributionAdapterRunMode.Normal;

    public static class EventPersistencyCategory
    {
        public const string Attribution = "Attribution";
    }

    public static class Context
    {
        public const string Name = "AnalyticsService";
        public const string KeyEnvironment = "Environment";
        public const string KeyAttributionImplementationId = "AttributionImplementationId";
        public const string KeyATTAttributionRunMode = "ATTAttributionRunMode";
        /// <summary>
        /// Matters only if the requested provider has an earlier effectiveness date than the stored
        /// one. True then lets the requested one win.
        /// </summary>
        public const string KeyAttributionImplementationForceToUseOlderVersion = "AttributionImplementationForceToUseOlderVersion";
        public const string KeyApplicationId = "ApplicationId";
        public const string KeyApplicationVersion = "ApplicationVersion";
        public const string KeyPayloadExtras = "PayloadExtras";
        public const string KeyBufferType = "BufferType";
        /// <summary>
        /// The string has no "Max", unlike the constant's name.
        /// </summary>
        public const string KeyMaxBatchEventCountToSent = "BatchEventCountToSent";
        public const string KeyWorkerThreadFpsFrequency = "WorkerThreadFpsFrequency";
        public const string KeyMaxIterationForPendingEventsOnDestroy = "MaxIterationForPendingEventsOnDestroy";
        public const string KeyMaxBatchEventCooldownInSeconds = "MaxBatchEventCooldownInSeconds";
        public const string KeyRevokeEventPersistency = "RevokeEventPersistence";
        public const string KeyHttp2PingTimeout = "Http2PingTimeout";

        // Games set these keys, but only other attribution providers read them.
        public const string KeyUserUniqueId = "UserUniqueId";
        public const string KeyIDFA = "IDFA";
        public const string KeyAdjustAppToken = "AdjustAppToken";
        public const string KeyAdjustRevenueEventToken = "AdjustRevenueEventToken";
        public const string KeyAdjustAttributionEventToken = "AdjustAttributionEventToken";
        public const string KeyAdjustCustomEventTokenMap = "AdjustCustomEventTokenMap";
    }

    internal static class Internal
    {
        public const string DefaultTrackingAttributionImplementation = "AppsFlyer";
        /// <summary>
        /// Under a changed key, the next launch would find no stored provider and lock in the
        /// requested one.
        /// </summary>
        public const string DbKeyTrackingAttributionImplementationId = "TrackingAttributionImplId";
    }
}
