using System.Collections;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Shows the content of its scene object after a short delay, so that short operations do not cause flickering.</summary>
internal sealed class DelayedContent : Component
{
    private const float DelayInSeconds = 0.3f;

    protected override void OnEnabled() => StartCoroutine(ShowContentAfterDelay());

    private IEnumerator ShowContentAfterDelay()
    {
        yield return Wait.RealSeconds(DelayInSeconds);
        Object.GetChild(0).SetActive(true);
    }
}
