namespace Nexo;

/// <summary>Retries file operations while another program has the file open. Can be called from any thread.</summary>
/// <remarks>
/// Virus scanners, backup programs and synchronisation clients often open a file briefly, especially just after it was written. On
/// Windows, this can prevent other programs from using the file.
/// </remarks>
public static class LockedFile
{
    internal static readonly TimeSpan DefaultTimeout = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan RetryDelay = TimeSpan.FromMilliseconds(20);

    static LockedFile() => StaticState.OnReset(static () => Wait = Thread.Sleep);

    /// <summary>Called to wait between two attempts. Tests replace this action.</summary>
    public static Action<TimeSpan> Wait { get; set; } = Thread.Sleep;

    public static bool IsInUse(Exception error) => error is IOException && IsInUse(error.HResult);

    /// <summary>Returns whether an error code means that another program has a file open or locked.</summary>
    public static bool IsInUse(int errorCode)
    {
        const int WindowsSharingViolation = unchecked((int)0x80070020);
        const int WindowsLockViolation = unchecked((int)0x80070021);
        const int LinuxWouldBlock = 11;
        const int MacWouldBlock = 35;
        return errorCode is WindowsSharingViolation or WindowsLockViolation or LinuxWouldBlock or MacWouldBlock;
    }

    /// <summary>
    /// Runs a file operation, and retries for about a second if another program is using the file. If it still fails, throws the last
    /// exception.
    /// </summary>
    public static void RetryWhileLocked(Action operation) => RetryWhileLocked(operation, DefaultTimeout);

    /// <inheritdoc cref="RetryWhileLocked(Action)"/>
    public static T RetryWhileLocked<T>(Func<T> operation) => RetryWhileLocked(operation, DefaultTimeout);

    internal static void RetryWhileLocked(Action operation, TimeSpan timeout) => RetryWhileLocked(
        () =>
        {
            operation();
            return true;
        },
        timeout);

    internal static T RetryWhileLocked<T>(Func<T> operation, TimeSpan timeout)
    {
        for (var remainingTime = timeout; ; remainingTime -= RetryDelay)
        {
            try
            {
                return operation();
            }
            catch (Exception e) when (remainingTime > TimeSpan.Zero && IsTemporary(e))
            {
                Wait(RetryDelay);
            }
        }
    }

    /// <summary>Returns whether the file operation may succeed if it is retried.</summary>
    /// <remarks>
    /// Windows reports "access denied" instead of "in use" if an operation would replace an open file, or if the deletion of the file has
    /// not finished.
    /// </remarks>
    private static bool IsTemporary(Exception error) =>
        IsInUse(error) || (error is UnauthorizedAccessException && OperatingSystem.IsWindows());
}
