using Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Checks at intervals whether the consent platform has provided a TCF string, which contains the player's consent in a standard format.
/// </summary>
/// <remarks>The interval is at least one second.</remarks>
public sealed class TCFStringRetryTask(ICMPBase cmp, Action<bool> onComplete, int maxRetryCount = CMPServiceConsts.MaxTCFStringRetryCount)
    : FrameControlledTaskRunnableAbstract
{
    private readonly int _maxAttemptCount = Math.Max(1, maxRetryCount);
    private int _attemptCount;
    private bool _isChecking;
    private bool _isFound;

    public override string Subject => nameof(TCFStringRetryTask);

    public override FrameControlledTaskOptions Options => FrameControlledTaskOptions.TimeBasedExecution;

    public override long[] GetIteratorThresholdList() => [1];

    public override FrameControlledTaskExecutionState Run()
    {
        if (_isChecking)
        {
            return FrameControlledTaskExecutionState.InProgress;
        }

        if (_isFound)
        {
            return FrameControlledTaskExecutionState.Done;
        }

        _attemptCount++;
        _isChecking = true;
        var isLastAttempt = _attemptCount == _maxAttemptCount;
        cmp.CheckTCFStringExists(isFound => HandleResult(isFound, isLastAttempt), allowRetryOnce: false);

        // The result of the last attempt is reported to the caller even though the task has ended.
        return isLastAttempt ? FrameControlledTaskExecutionState.Done : FrameControlledTaskExecutionState.Recurring;
    }

    private void HandleResult(bool isFound, bool isLastAttempt)
    {
        _isChecking = false;
        _isFound = isFound;
        if (isFound || isLastAttempt)
        {
            onComplete(isFound);
        }
    }
}
