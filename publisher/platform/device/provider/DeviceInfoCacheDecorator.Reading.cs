using System.Numerics;
using System.Runtime.CompilerServices;
using Quenza.Core.QLogger;

namespace Quenza.Core.Platform;

public partial class DeviceInfoCacheDecorator
{
    private const string NoValue = "returned no value.";
    private const float NoTemperature = -1000;

    /// <summary>Whether later reads get the fallback without asking again.</summary>
    private enum Final
    {
        Never,
        AfterFailure,
        Always,
    }

    /// <summary>Asks the wrapped provider each time.</summary>
    /// <param name="check">What is wrong with an answer, or none.</param>
    private T Ask<T>(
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
    private T Keep<T>(
        ref T? memory,
        Func<DeviceInfoBase, T> ask,
        T fallback,
        Func<T, string?>? check = null,
        Final final = Final.Never,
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
            memory = final == Final.Always ? fallback : memory;
        }
        catch (Exception e)
        {
            Log<DeviceInfoCacheDecorator>.Error(e, "{0}.{1} failed.", _name, member);
            memory = final != Final.Never ? fallback : memory;
        }

        return fallback;
    }

    private string KeepText(ref string? memory, Func<DeviceInfoBase, string> ask, [CallerMemberName] string member = "") =>
        Keep(ref memory, ask, Unknown, AbsentOrEmpty, Final.Always, member);

    private static string? Absent(object? value) => value == null ? "returned null." : null;

    private static string? AbsentOrEmpty(string? value) => string.IsNullOrEmpty(value) ? "returned null or empty value." : null;

    private static string? Negative<T>(T value)
        where T : INumber<T> => T.IsNegative(value) ? "returned negative value." : null;
}
