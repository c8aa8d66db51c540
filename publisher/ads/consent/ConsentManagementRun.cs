namespace Quenza.Ads;

/// <summary>
/// Runs the steps that determine the player's consent. Calls onComplete exactly once, even if a step throws an exception.
/// </summary>
internal sealed class ConsentManagementRun(Action onComplete)
{
    private bool _isComplete;

    public void Complete()
    {
        if (_isComplete)
        {
            return;
        }

        _isComplete = true;
        onComplete();
    }

    public void RunStep(Action step)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            AdLogger.Error($"Consent management has failed: {e}");
            Complete();
        }
    }
}
