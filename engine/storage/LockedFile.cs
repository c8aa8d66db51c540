namespace Nexo;

/// <summary>
/// Waits for files that other programs have open. Virus scanners, backups and synchronising folders do so for moments, most of all just after a
/// file was written, and Windows lets nobody else at it meanwhile. Any thread.
/// </summary>
public static class LockedFile
{
    internal static readonly TimeSpan Moment = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan Rest = TimeSpan.FromMilliseconds(20);

    static LockedFile() => ProcessState.OnReset(static () => Wait = Thread.Sleep);

    /// <summary>Passes the time between two tries; tests do something else meanwhile.</summary>
    public static Action<TimeSpan> Wait { get; set; } = Thread.Sleep;

    public static bool IsInUse(Exception error) => error is IOException && IsInUse(error.HResult);

    /// <summary>Whether a system's code says that another program has a file open or locked.</summary>
    public static bool IsInUse(int code)
    {
        const int WindowsSharingViolation = unchecked((int)0x80070020);
        const int WindowsLockViolation = unchecked((int)0x80070021);
        const int LinuxWouldBlock = 11;
        const int MacWouldBlock = 35;
        return code is WindowsSharingViolation or WindowsLockViolation or LinuxWouldBlock or MacWouldBlock;
    }

    /// <summary>Tries for about a second. What fails then throws what it threw last.</summary>
    public static void RetryWhileLocked(Action work) => RetryWhileLocked(work, Moment);

    /// <inheritdoc cref="RetryWhileLocked(Action)"/>
    public static T RetryWhileLocked<T>(Func<T> work) => RetryWhileLocked(work, Moment);

    internal static void RetryWhileLocked(Action work, TimeSpan patience) => RetryWhileLocked(
        () =>
        {
            work();
            return true;
        },
        patience);

    internal static T RetryWhileLocked<T>(Func<T> work, TimeSpan patience)
    {
        for (var left = patience; ; left -= Rest)
        {
            try
            {
                return work();
            }
            catch (Exception e) when (left > TimeSpan.Zero && MayPass(e))
            {
                Wait(Rest);
            }
        }
    }

    /// <summary>Windows says "access denied", not "in use", to whoever replaces an open file or meets one that is just being removed.</summary>
    private static bool MayPass(Exception error) => IsInUse(error) || (error is UnauthorizedAccessException && OperatingSystem.IsWindows());
}
