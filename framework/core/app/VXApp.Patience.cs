using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;

namespace Vrelworks.Framework.Core.App;

/// <summary>How long the game waits for servers before it goes on without them.</summary>
public static partial class VXApp
{
    private const float PatienceWithAnswers = 3;
    private const float PatienceWithoutAnswers = 10;

    private static Routine? _budget;
    private static float _waited;

    /// <summary>Whether a question lies before the player, for whose answer everything waits.</summary>
    public static bool IsWaitingForPlayer => _complianceService?.IsWaitingForPlayer == true;

    /// <summary>
    /// Ends when servers have had time enough to answer. All waits of a start share one budget, later ones have it for themselves. A pause does
    /// not count, nor does the time in which the player is asked something.
    /// </summary>
    /// <param name="hasAnswers">Whether the game can go on with those of an earlier time.</param>
    public static Task WhenServersHadTime(bool hasAnswers)
    {
        var end = new TaskCompletionSource();
        SceneAttachment.AttachCoroutine(Wait(_waited, hasAnswers ? PatienceWithAnswers : PatienceWithoutAnswers, end));
        return end.Task;

        static IEnumerator Wait(float waited, float limit, TaskCompletionSource end)
        {
            for (; waited < limit; waited += WaitedInFrame())
            {
                yield return null;
            }

            end.SetResult();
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
