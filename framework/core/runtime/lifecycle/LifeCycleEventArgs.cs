/*
 * Carries the new state to event handlers, so that one handler can serve both directions, such as
 * pause and resume.
 */
namespace Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;

public class PauseStateChangeEventArgs(bool isPaused) : EventArgs
{
    public bool IsPaused => isPaused;
}

public class FocusStateChangeEventArgs(bool isFocussed) : EventArgs
{
    public bool IsFocussed => isFocussed;
}

public class InternetAvailabilityChangeEventArgs(bool isOnline) : EventArgs
{
    public bool IsOnline => isOnline;
}
