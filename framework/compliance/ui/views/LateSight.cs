using System.Collections;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Shows what is in its object after a moment, so that what is over quickly does not flicker.</summary>
internal sealed class LateSight : Component
{
    private const float Seconds = 0.3f;

    protected override void OnEnabled() => StartRoutine(Appear());

    private IEnumerator Appear()
    {
        yield return Wait.RealSeconds(Seconds);
        Object.GetChild(0).SetActive(true);
    }
}
