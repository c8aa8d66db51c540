using System.Collections;
using Nexo;

namespace Quenza.Ads;

/// <summary>Starts coroutines on the <see cref="QADEManager"/>, or without a scene object if no manager exists.</summary>
internal static class AdCoroutines
{
    public static void Start(IEnumerator coroutine)
    {
        var manager = QADEManager.Instance;
        if (manager != null)
        {
            // The coroutine stops when the manager is destroyed.
            manager.StartCoroutine(coroutine);
        }
        else
        {
            Coroutines.Start(coroutine);
        }
    }
}
