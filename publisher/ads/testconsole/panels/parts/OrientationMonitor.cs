using System.Collections;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Calls a method whenever the device is rotated.</summary>
internal sealed class OrientationMonitor(Component owner, Action onTurned)
{
    private const float Interval = 0.1f;
    private Routine? _watch;

    public void Start()
    {
        Stop();
        _watch = owner.StartRoutine(Watch());
    }

    public void Stop() => _watch?.Stop();

    private IEnumerator Watch()
    {
        var orientation = Screen.Orientation;
        while (true)
        {
            yield return Wait.RealSeconds(Interval);
            if (Screen.Orientation != orientation)
            {
                orientation = Screen.Orientation;
                onTurned();
            }
        }
    }
}
