using System.Numerics;
using System.Runtime.CompilerServices;
using Quenza.Core.QLogger;

namespace Quenza.Core.Platform;

public partial class DeviceInfoCacheDecorator
{
    private const string NoValueProblem = "returned no value.";
    private const float MissingTemperature = -1000;

    /// <summary>
    /// Specifies when to cache the fallback for a value that is unavailable. While the fallback is cached, the provider is not called
    /// again.
    /// </summary>
    private enum FallbackCaching
    {
        Never,
        AfterFailure,
        Always,
    }

    /// <summary>Reads a value from the wrapped provider. Returns the fallback if reading fails or the value is invalid.</summary>
    /// <param name="findProblem">Returns why a value is invalid, or null if the value is valid.</param>
    private T ReadValue<T>(
        Func<DeviceInfoBase, T> getValue,
        T fallback,
        Func<T, string?>? findProblem = null,
        LogLevel problemLevel = LogLevel.Error,
        [CallerMemberName] string memberName = "")
    {
        try
        {
            var value = getValue(BaseInstance);
            var problem = findProblem?.Invoke(value);
            if (problem != null)
            {
                Log<DeviceInfoCacheDecorator>.LogLevel(problemLevel, "{0}.{1} " + problem, [_providerName, memberName]);
                return fallback;
            }

            // The device name is not logged, because it can contain the owner's name.
            if (memberName != nameof(DeviceName))
            {
                Log<DeviceInfoCacheDecorator>.Trace("{0}.{2} returned {1}.", _providerName, value, memberName);
            }

            return value;
        }
        catch (Exception e)
        {
            Log<DeviceInfoCacheDecorator>.Error(e, "{0}.{1} failed.", _providerName, memberName);
            return fallback;
        }
    }

    /// <summary>Reads a value from the wrapped provider and caches it. Must only be called if there is no valid cached value.</summary>
    /// <param name="findProblem">Returns why a value is invalid, or null if the value is valid.</param>
    private T ReadAndCache<T>(
        ref T? cachedValue,
        Func<DeviceInfoBase, T> getValue,
        T fallback,
        Func<T, string?>? findProblem = null,
        FallbackCaching fallbackCaching = FallbackCaching.Never,
        [CallerMemberName] string memberName = "")
    {
        try
        {
            var value = getValue(BaseInstance);
            Log<DeviceInfoCacheDecorator>.Trace("{0}.{2} {1} cached.", _providerName, value, memberName);
            var problem = findProblem?.Invoke(value);
            if (problem == null)
            {
                cachedValue = value;
                return value;
            }

            Log<DeviceInfoCacheDecorator>.Error("{0}.{1} " + problem, _providerName, memberName);
            if (fallbackCaching == FallbackCaching.Always)
            {
                cachedValue = fallback;
            }
        }
        catch (Exception e)
        {
            Log<DeviceInfoCacheDecorator>.Error(e, "{0}.{1} failed.", _providerName, memberName);
            if (fallbackCaching != FallbackCaching.Never)
            {
                cachedValue = fallback;
            }
        }

        return fallback;
    }

    private string ReadAndCacheText(
        ref string? cachedValue, Func<DeviceInfoBase, string> getValue, [CallerMemberName] string memberName = "") =>
        ReadAndCache(ref cachedValue, getValue, Unknown, CheckNotEmpty, FallbackCaching.Always, memberName);

    private static string? CheckNotNull(object? value) => value == null ? "returned null." : null;

    private static string? CheckNotEmpty(string? value) => string.IsNullOrEmpty(value) ? "returned null or empty value." : null;

    private static string? CheckNotNegative<T>(T value)
        where T : INumber<T> => T.IsNegative(value) ? "returned negative value." : null;
}
