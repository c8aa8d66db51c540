/*
 * Extends Logger with a debug and an error method that forward to its own methods.
 */
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Analytics.Events;

/// <summary>Logging methods of the event SDK.</summary>
public static class DebugUtils
{
    public static void DebugExtended(this Logger logger, string message) => logger.Debug(message);

    public static void ErrorExtended(this Logger logger, string message, Exception? exception = null)
    {
        // Picks the overload without an exception, so that null is never passed on.
        if (exception == null)
        {
            logger.Error(message);
        }
        else
        {
            logger.Error(message, exception);
        }
    }
}
