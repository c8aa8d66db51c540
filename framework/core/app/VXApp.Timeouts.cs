using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;

namespace Vrelworks.Framework.Core.App;

/// <content>Timeouts for server responses.</content>
public static partial class VXApp
{
    private const float TimeoutWithStoredResponses = 3;
    private const float TimeoutWithoutStoredResponses = 10;

    private static Nexo.Coroutine? _startupTimerCoroutine;
    private static float _startupWaitTime;

    /// <summary>Whether startup is waiting for the player to answer a dialog.</summary>
    public static bool IsWaitingForPlayer => _complianceService?.IsWaitingForPlayer == true;

    /// <summary>Returns a task that completes when startup should no longer wait for server responses.</summary>
    /// <remarks>
    /// All calls during startup share one timeout, and each later call has its own. Time during which the game is paused or the player is
    /// answering a dialog does not count.
    /// </remarks>
    /// <param name="hasStoredResponses">
    /// Whether the game can continue with responses from an earlier run, which shortens the timeout.
    /// </param>
    public static Task WaitForServerTimeout(bool hasStoredResponses)
    {
        var completion = new TaskCompletionSource();
        var timeout = hasStoredResponses ? TimeoutWithStoredResponses : TimeoutWithoutStoredResponses;
        var secondsWaitedBefore = _startupWaitTime;
        SceneAttachment.AttachCoroutine(CompleteAfterTimeout());
        return completion.Task;

        IEnumerator CompleteAfterTimeout()
        {
            for (var waitedSeconds = secondsWaitedBefore; waitedSeconds < timeout; waitedSeconds += GetCountedFrameTime())
            {
                yield return null;
            }

            completion.SetResult();
        }
    }

    private static float GetCountedFrameTime() => IsWaitingForPlayer ? 0 : Time.UnscaledDeltaTime;

    /// <summary>
    /// Starts measuring how long startup has been waiting, so that all calls to <see cref="WaitForServerTimeout"/> share one timeout.
    /// </summary>
    private static void StartStartupTimer()
    {
        SceneAttachment.KillCoroutine(_startupTimerCoroutine);
        _startupWaitTime = 0;
        _startupTimerCoroutine = SceneAttachment.AttachCoroutine(CountWaitTime());

        static IEnumerator CountWaitTime()
        {
            while (!Initialized)
            {
                yield return null;
                _startupWaitTime += GetCountedFrameTime();
            }

            _startupWaitTime = 0;
        }
    }
}
