using System.Numerics;
using System.Runtime.CompilerServices;
using Quenza.Core.QLogger;

namespace Quenza.Core.Platform;

public partial class DeviceInfoCacheDecorator
{
    private const string NoValueProblem = "returned no value.";
    private const float MissingTemperature = -1000;

    /// <summary>Whether later reads get the fallback without asking again.</summary>
    private enum FallbackCaching
    {
        Never,
        AfterFailure,
        Always,
    }

    /// <summary>Asks the wrapped provider each time.</summary>
    /// <param name="check">What is wrong with an answer, or none.</param>
    private T ReadValue<T>(
        Func<DeviceInfoBase, T> ask,
        T fallback,
        Func<T, string?>? check = null,
        LogLevel complaintLevel = LogLevel.Error,
        [CallerMemberName] string member = "")
    {
        try
        {
            var value = ask(BaseInstance);
            if (check?.Invoke(value) is { } complaint)
            {
                Log<DeviceInfoCacheDecorator>.LogLevel(complaintLevel, "{0}.{1} " + complaint, [_name, member]);
                return fallback;
            }

            if (member != nameof(DeviceName))
            {
                Log<DeviceInfoCacheDecorator>.Trace("{0}.{2} returned {1}.", _name, value, member);
            }

            return value;
        }
        catch (Exception e)
        {
            Log<DeviceInfoCacheDecorator>.Error(e, "{0}.{1} failed.", _name, member);
            return fallback;
        }
    }

    /// <summary>Asks the wrapped provider and remembers its answer. Callers come here only when nothing of use is remembered.</summary>
    private T ReadAndCache<T>(
        ref T? memory,
        Func<DeviceInfoBase, T> ask,
        T fallback,
        Func<T, string?>? check = null,
        FallbackCaching final = FallbackCaching.Never,
        [CallerMemberName] string member = "")
    {
        try
        {
            var value = ask(BaseInstance);
            Log<DeviceInfoCacheDecorator>.Trace("{0}.{2} {1} cached.", _name, value, member);
            if (check?.Invoke(value) is not { } complaint)
            {
                memory = value;
                return value;
            }

            Log<DeviceInfoCacheDecorator>.Error("{0}.{1} " + complaint, _name, member);
            memory = final == FallbackCaching.Always ? fallback : memory;
        }
        catch (Exception e)
        {
            Log<DeviceInfoCacheDecorator>.Error(e, "{0}.{1} failed.", _name, member);
            memory = final != FallbackCaching.Never ? fallback : memory;
        }

        return fallback;
    }

    private string ReadAndCacheText(ref string? cachedValue, Func<DeviceInfoBase, string> getValue, [CallerMemberName] string member = "") =>
        ReadAndCache(ref cachedValue, getValue, Unknown, CheckNotEmpty, FallbackCaching.Always, member);

    private static string? CheckNotNull(object? value) => value == null ? "returned null." : null;

    private static string? CheckNotEmpty(string? value) => string.IsNullOrEmpty(value) ? "returned null or empty value." : null;

    private static string? CheckNotNegative<T>(T value)
        where T : INumber<T> => T.IsNegative(value) ? "returned negative value." : null;
}
