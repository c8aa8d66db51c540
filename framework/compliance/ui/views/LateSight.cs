using System.Collections;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Shows the content of its scene object after a short delay, so that short operations do not cause flickering.</summary>
internal sealed class LateSight : Component
{
    private const float Seconds = 0.3f;

    protected override void OnEnabled() => StartRoutine(Appear());

    private IEnumerator Appear()
    {
        yield return Wait.RealSeconds(Seconds);
        Object.Child(0).SetActive(true);
    }
}
