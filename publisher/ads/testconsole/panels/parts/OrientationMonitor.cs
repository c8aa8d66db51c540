using System.Collections;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Calls a method whenever the device is rotated.</summary>
internal sealed class OrientationMonitor(Component owner, Action onRotated)
{
    private const float Interval = 0.1f;
    private Coroutine? _monitoring;

    public void Start()
    {
        Stop();
        _monitoring = owner.StartCoroutine(MonitorOrientation());
    }

    public void Stop() => _monitoring?.Stop();

    private IEnumerator MonitorOrientation()
    {
        var lastOrientation = Screen.Orientation;
        while (true)
        {
            yield return Wait.RealSeconds(Interval);
            if (Screen.Orientation != lastOrientation)
            {
                lastOrientation = Screen.Orientation;
                onRotated();
            }
        }
    }
}
