using Nexo;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Core.Common;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The clock by which notices are shown; debug tools can replace it.</summary>
public static class ComplianceDebugUtils
{
    static ComplianceDebugUtils() => ProcessState.OnReset(static () => dateTimeProvider = null);

    public static IDateTimeProvider? dateTimeProvider { get; set; }

    public static DateTime GetDebuggableDateTimeUtc(Logger logger) => CoreDebugUtils.Read(dateTimeProvider, logger);
}
