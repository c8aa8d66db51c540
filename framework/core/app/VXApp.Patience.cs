using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;

namespace Vrelworks.Framework.Core.App;

/// <content>Timeouts for server responses.</content>
public static partial class VXApp
{
    private const float PatienceWithAnswers = 3;
    private const float PatienceWithoutAnswers = 10;

    private static Routine? _budget;
    private static float _waited;

    /// <summary>Whether the start is waiting for the player to answer a dialog.</summary>
    public static bool IsWaitingForPlayer => _complianceService?.IsWaitingForPlayer == true;

    /// <summary>Returns a task that completes when servers have had enough time to respond.</summary>
    /// <remarks>
    /// All calls during the start share one timeout, and each later call has its own. Time during which the game is paused or the player is
    /// answering a dialog does not count.
    /// </remarks>
    /// <param name="hasAnswers">Whether the game can continue with responses from an earlier run, which shortens the timeout.</param>
    public static Task WhenServersHadTime(bool hasAnswers)
    {
        var completion = new TaskCompletionSource();
        var timeout = hasAnswers ? PatienceWithAnswers : PatienceWithoutAnswers;
        var alreadyWaited = _waited;
        SceneAttachment.AttachCoroutine(CompleteAfterTimeout());
        return completion.Task;

        IEnumerator CompleteAfterTimeout()
        {
            for (var waited = alreadyWaited; waited < timeout; waited += WaitedInFrame())
            {
                yield return null;
            }

            completion.SetResult();
        }
    }

    private static float WaitedInFrame() => IsWaitingForPlayer ? 0 : Time.UnscaledDeltaTime;

    private static void BeginBudget()
    {
        SceneAttachment.KillCoroutine(_budget);
        _waited = 0;
        _budget = SceneAttachment.AttachCoroutine(Count());

        static IEnumerator Count()
        {
            while (!Initialized)
            {
                yield return null;
                _waited += WaitedInFrame();
            }

            _waited = 0;
        }
    }
}
