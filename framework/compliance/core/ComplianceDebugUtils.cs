using Nexo;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Core.Common;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Provides the current time for notices. Debug tools can replace it.</summary>
public static class ComplianceDebugUtils
{
    static ComplianceDebugUtils() => StaticState.OnReset(static () => dateTimeProvider = null);

    public static IDateTimeProvider? dateTimeProvider { get; set; }

    public static DateTime GetDebuggableDateTimeUtc(Logger logger) => CoreDebugUtils.Read(dateTimeProvider, logger);
}
