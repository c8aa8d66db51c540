/*
 * Carries debug metadata, answers override queries and supplies a replaceable current time. The
 * override queries report that nothing is overridden, and removing an override does nothing. Time
 * is the working part: GetDebuggableDateTimeUtc passes the static provider to Read, which uses it
 * if it is set and the shared clock otherwise. The provider is static state, so it stays in force
 * until it is replaced or the state is reset.
 */
using System.Diagnostics.CodeAnalysis;
using System.Reflection;
using Nexo;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Debugging.Attributes
{
    /// <summary>Marks a property whose value debug tools can override, and describes how they present it.</summary>
    [AttributeUsage(AttributeTargets.Property)]
    public class Debuggable(
        object? overrideValue = null,
        string? label = null,
        object[]? variants = null,
        Type? ownerService = null,
        string? labelPrefix = null,
        bool once = false) : Attribute
    {
        public string? Label => label;

        public object? OverrideValue => overrideValue;

        public object[]? Variants => variants;

        public Type? OwnerService => ownerService;

        public string? LabelPrefix => labelPrefix;

        public bool Once => once;

        public string GetPersistencySuffix(PropertyInfo property) => property.Name;
    }
}

namespace Vrelworks.Framework.Core.Debugging
{
    /// <summary>Finds properties whose value a debug tool has overridden. There are none, because this program has no such tool.</summary>
    public static class DebuggableUtils
    {
        public static bool HasOverride<TOwner>(string propertyName) => false;

        public static void RemoveOverride<TOwner>(string propertyName)
        {
        }

        public static bool TryCreateDebugWith<TData, TDebugData>(TData baseData, [NotNullWhen(true)] out TDebugData? debugData)
        {
            // The NotNullWhen attribute ties a non-null result to true, so default is allowed here
            // and callers must check the return value first.
            debugData = default;
            return false;
        }
    }
}

namespace Vrelworks.Framework.Services.Core.Common
{
    public static class CoreDebugUtils
    {
        /// <summary>
        /// The reset clears the provider, so a time source set earlier does not carry over and the
        /// shared clock applies again.
        /// </summary>
        static CoreDebugUtils() => StaticState.OnReset(static () => dateTimeProvider = null);

        public static IDateTimeProvider? dateTimeProvider { get; set; }

        public static DateTime GetDebuggableDateTimeUtc(Logger logger) => Read(dateTimeProvider, logger);

        internal static DateTime Read(IDateTimeProvider? provider, Logger logger)
        {
            if (provider == null)
            {
                return Clock.UtcNow;
            }

            logger.Debug($"Getting Date Time from DebuggableDateTimeProvider: {provider.UtcNow:yyyy-MM-dd HH:mm:ss}");
            return provider.UtcNow;
        }
    }
}
