namespace Quenza.Ads;

/// <summary>A single run of consent management. It completes exactly once, even if one of its steps throws an exception.</summary>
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
